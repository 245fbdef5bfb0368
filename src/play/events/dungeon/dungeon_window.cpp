// The dungeons, and how it stands in the one where the player is.
#include "core/own_character.h"
#include "core/party.h"
#include "engine/base/text.h"
#include "engine/text/rich.h"
#include "hud/hud_actions.h"
#include "play/events/dungeon/dungeons.h"
#include "play/events/event_card.h"
#include "play/events/event_window.h"
#include "play/events/score_board.h"
#include "style/sizes.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"

namespace velkor {
namespace {

constexpr char KEY[] = "PVE";

class DungeonWindow final : public EventWindow {
public:
    explicit DungeonWindow(GameHost& g) : EventWindow(g, TICKS), _dungeons(g.part<Dungeons>()) {}

    std::string_view name() const override { return "pve"; }
    Heading heading() const override { return {"🏯 ดันเจี้ยน"}; }

    void opened() override {
        EventWindow::opened();
        _dungeons.ask_how_often();
    }

    void build_event(Column& body) override {
        Column& all = add_scroll_body(body);
        if (const Dungeons::Inside* inside = _dungeons.inside()) {
            add_inside(all, *inside);
        }
        for (const Dungeon& dungeon : DUNGEONS) {
            add_dungeon(all, dungeon);
        }
        add_text(all, format("ทางเข้าแบบเดิม: ประตู %s ในแผนที่ก็ใช้ได้เหมือน PC — สมาชิกทุกคนจะได้รับหน้าต่างยืนยัน", STAGE_DUNGEON),
                 Sizes::LEAST, UiKit::DIM);
    }

private:
    void add_inside(Column& to, const Dungeons::Inside& inside) {
        Column& card = add_event_card(to, {"อยู่ในดันเจี้ยน", EventColor::GOOD}, "ด่านที่ " + inside.stage);
        add_fact(card, "ผู้เล่นในด่าน", inside.present + "/" + inside.all);
        if (!inside.left.over()) {
            add_fact(card, "เวลาที่เหลือ", inside.left.text());
        }
        card.add(deeds.btn(
            "ออกจากดันเจี้ยน", "leave", [this] { return _dungeons.leave(); }, BoxKind::WARN, Sizes::TEXT, Sizes::BUTTON));
    }

    void add_dungeon(Column& to, const Dungeon& dungeon) {
        int64_t level = game.own_character.level();
        bool old_enough = level >= dungeon.level;
        std::string name(dungeon.name);
        Column& card = add_event_card(to, {"เปิดให้เข้า", UiKit::GOLD}, name, std::string(dungeon.about));
        add_fact(card, "เลเวล", format("%d+ (ของเรา %d)", dungeon.level, level),
                 old_enough ? UiKit::INK : EventColor::BAD);
        add_fact(card, "ปาร์ตี้", format("%d คนขึ้นไป · หัวหน้าปาร์ตี้เป็นผู้กดเข้า", dungeon.members));
        std::optional<int64_t> used = _dungeons.used(dungeon);
        add_fact(card, "รอบต่อวัน",
                 format("%d รอบ%s", dungeon.daily, used ? format(" (ใช้ไปแล้ว %d)", *used) : std::string()));
        add_needs(card,
                  {{"มีปาร์ตี้", game.party.joined()}, {"เป็นหัวหน้าปาร์ตี้", game.party.leads()}, {"เลเวลถึง", old_enough}});
        std::string words = "🏯 พาปาร์ตี้เข้า " + name;
        if (!game.party.leads() || !old_enough) {
            card.add(UiKit::btn(words, BoxKind::MAIN, Sizes::TEXT, Sizes::BUTTON)).set_disabled(true);
            return;
        }
        card.add(deeds.btn(
            words, "enter " + name, [this, &dungeon] { return _dungeons.lead_in(dungeon); }, BoxKind::MAIN, Sizes::TEXT,
            Sizes::BUTTON));
    }

    Dungeons& _dungeons;
};

const WindowEntry<DungeonWindow> ENTRY{KEY};

// ---- on the HUD

std::optional<std::string> write_scores(GameHost& game) {
    auto& dungeons = game.part<Dungeons>();
    const Dungeons::Inside* inside = dungeons.inside();
    if (!inside) {
        return {};
    }
    return format("%s  %s\nด่าน %s · ผู้เล่น %s/%s", board_title(format("🏯 %s", dungeons.here().name)),
                  inside->left.over() ? std::string() : inside->left.text(), escape_markup(inside->stage),
                  escape_markup(inside->present), escape_markup(inside->all));
}

const Scores SCORES{Scores::DUNGEON, "pve", "🏯 ด่าน", write_scores, open_dungeons};

}  // namespace

void open_dungeons(GameHost& game) { game.hud_actions.open(KEY); }

}  // namespace velkor
