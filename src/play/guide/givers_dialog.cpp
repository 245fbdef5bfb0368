// The villagers of this map who have quests for the player, with a way to each: "QUEST_GIVERS".
#include "core/own_character.h"
#include "core/quest_table.h"
#include "engine/base/text.h"
#include "play/guide/givers.h"
#include "play/guide/guide.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"

namespace velkor {
namespace {

void walk_to(GameHost& game, Id map, const Giver& giver) {
    game.winl.close();
    game.part<Guide>().lead_to({.label = giver.name,
                                .places = {{map, crow_places(map, giver.villager)}},
                                .near = 28,
                                .villager = giver.villager});
}

std::vector<std::string> lines_of(const QuestBusiness& business) {
    constexpr size_t MOST = 4;
    std::vector<std::string> lines;
    for (auto [quests, what] :
         {std::pair{&business.hand_in, "ส่ง: "}, {&business.begin, "ใหม่: "}, {&business.go_on, "ทำต่อ: "}}) {
        for (int64_t quest : *quests) {
            lines.push_back(what + quest_title(quest));
        }
    }
    lines.resize(std::min(lines.size(), MOST));
    return lines;
}

void add_giver(GameHost& game, Column& to, Id map, const Giver& giver) {
    constexpr float SIGN_WIDTH = 26;
    Color edge = mix(giver.color(), Color{0, 0, 0}, 0.7f);
    StyleBox box = UiKit::flat("#1b1b1b"_color, edge, 1, Sizes::ROUND);
    box.margins = {10, 8, 10, 8};
    auto& row = to.add<Panel>(box).add<Row>(8);
    auto& sign = row.add(UiKit::label(std::string(giver.sign()), 24, giver.color(), true));
    sign.set_least_size({SIGN_WIDTH, 0});
    auto& about = row.add<Column>(2);
    about.set_share(1);
    about.add(UiKit::label(giver.name + (giver.metres ? format("  · %d ม.", *giver.metres) : ""), Sizes::TEXT,
                           UiKit::INK, true));
    for (std::string& line : lines_of(giver.business)) {
        add_text(about, std::move(line), Sizes::NOTE, UiKit::DIM);
    }
    auto& button = row.add(UiKit::btn(
        "▶ เดินไป", [&game, map, giver] { walk_to(game, map, giver); }, BoxKind::MAIN, Sizes::SMALL, Sizes::BUTTON));
    button.name = "walk to " + giver.villager.key();
}

void open(GameHost& game) {
    Id map = game.own_character.map();
    game.winl.dialog({.name = "quest givers",
                      .title = "📍 เควสที่รับได้ · " + game.tables.map_name(map),
                      .build =
                          [&game, map](Column& body) {
                              const std::vector<Giver>& givers = game.part<Givers>().on_map(map);
                              if (givers.empty()) {
                                  add_nothing(body,
                                              "แผนที่นี้ไม่มี NPC ที่มีเควสให้ตัวละครนี้ตอนนี้ — ลองเมือง / โรงเรียน หรือเลเวลอัปก่อน");
                              }
                              for (const Giver& giver : givers) {
                                  add_giver(game, body, map, giver);
                              }
                          },
                      .buttons = {{"ปิด", {}, BoxKind::BTN}}});
}

const MenuEntry GIVERS{"QUEST_GIVERS", open};

}  // namespace
}  // namespace velkor
