// Cards that change who one is: hair, face, name and sex.
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "engine/ui/picture_box.h"
#include "engine/ui/text_field.h"
#include "items/item_picture.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/item_actions.h"
#include "windows/item_controls.h"
#include "windows/used_up.h"
#include "windows/win_layer.h"

#include <algorithm>
#include <memory>

namespace velkor {
namespace {

constexpr std::string_view PREFIX = "look:";

// `choice` is a style or a colour.
void change_looks(GameHost& game, const BagSpot& card, int choice, const std::string& name = "") {
    if (std::optional<BagCell> cell = card.cell()) {
        std::string kind(use_of(game, card.item()).kind.substr(PREFIX.size()));
        spend(game, card,
              {{"c", "lookCard"},
               {"kind", kind},
               {"x", cell->x},
               {"y", cell->y},
               {"a", choice},
               {"b", 0},
               {"name", name}},
              "lookFb");
    }
}

// ---- what chance decides, or nobody

Task<> ask_and_use(GameHost& game, BagSpot card, std::string question) {
    auto show = [id = card.item().id](Column& body) {
        constexpr float PICTURE = 60;
        body.add<ItemPicture>(ItemCell{id}, PICTURE);
    };
    if (co_await game.winl.sure(std::move(question), "ยืนยัน", show)) {
        change_looks(game, card, 0);
    }
}

const ItemUse BY_CHANCE[]{
    {"look:hair", [](GameHost& game, BagSpot card) { return ask_and_use(game, card, "ใช้การ์ดเปลี่ยนทรงผม?"); }},
    {"look:face", [](GameHost& game, BagSpot card) { return ask_and_use(game, card, "ใช้การ์ดเปลี่ยนหน้า?"); }},
    {"look:gender",
     [](GameHost& game, BagSpot card) { return ask_and_use(game, card, "เปลี่ยนเพศตัวละคร? (ทรงผม/หน้าจะเป็นแบบแรก)"); }}};

// ---- one of several

struct Choice {
    std::string label;
    int value;
    std::optional<Color> color = {};  // stands beside the words, as nobody knows a colour by its number
};

// In two columns, so that all are seen at once.
void choose(GameHost& game, const BagSpot& card, std::string title, std::vector<Choice> choices) {
    auto dialog = std::make_shared<Ref<Dialog>>();
    auto build = [&game, card, dialog, choices = std::move(choices)](Column& body) {
        constexpr int COLUMNS = 2;
        constexpr float SAMPLE = 44;
        auto& grid = body.add<Grid>(COLUMNS, 6);
        for (const Choice& choice : choices) {
            auto take = [&game, card, dialog, value = choice.value] {
                change_looks(game, card, value);
                (*dialog)->close();
            };
            auto& button = grid.add(UiKit::btn(choice.label, take, BoxKind::BTN, Sizes::TEXT, Sizes::BUTTON));
            button.set_share(1);
            if (choice.color) {
                auto& sample = button.add<ColorBox>(*choice.color);
                sample.set_least_size({SAMPLE, 0});
                sample.set_fit(Fit::START, Fit::FILL);
                sample.set_pointer_mode(PointerMode::IGNORE);
            }
        }
    };
    *dialog = &game.winl.dialog({.name = "looks", .title = std::move(title), .build = build, .width = 440});
}

void choose_style(GameHost& game, const BagSpot& card, std::string title, std::string_view style,
                  std::string_view quality) {
    constexpr int STYLES = 8;
    int64_t own = integer(game.own_character.me, quality, -1);
    std::vector<Choice> choices;
    choices.reserve(STYLES);
    for (int i = 0; i < STYLES; ++i) {
        choices.push_back({format("%s %d%s", style, i + 1, i == own ? " (ปัจจุบัน)" : ""), i});
    }
    choose(game, card, std::move(title), std::move(choices));
}

void choose_hair_color(GameHost& game, const BagSpot& card) {
    std::vector<Choice> choices;
    for (int color : {32767, 31744, 992, 31, 32736, 31775, 1023, 16912, 8456, 21140}) {
        choices.push_back({format("สีที่ %d", choices.size() + 1), color, Color::rgb15(uint32_t(color))});
    }
    choose(game, card, "เลือกสีผม", std::move(choices));
}

const ItemUse CHOSEN[]{
    {"look:hairstyle",
     [](GameHost& game, const BagSpot& card) { choose_style(game, card, "เลือกทรงผม", "ทรงผมแบบ", "hair"); }},
    {"look:facestyle",
     [](GameHost& game, const BagSpot& card) { choose_style(game, card, "เลือกหน้า", "หน้าแบบ", "face"); }},
    {"look:haircolor", choose_hair_color}};

// ---- another name

bool may_stand_in_a_name(char32_t c) {
    bool latin = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'), thai = c >= 0x0E01 && c <= 0x0E5B;
    return latin || thai || (c >= '0' && c <= '9');
}

// Empty for one that the server may accept.
std::string_view problem_of(const std::string& name) {
    constexpr size_t LEAST = 4, MOST = 32;  // bytes
    if (name.empty() || !std::ranges::all_of(code_points(name), may_stand_in_a_name)) {
        return "ชื่อมีตัวอักษรที่ใช้ไม่ได้ (ห้ามเว้นวรรค/สัญลักษณ์)";
    }
    return name.size() < LEAST ? "ชื่อสั้นเกินไป" : name.size() > MOST ? "ชื่อยาวเกินไป (ภาษาไทยได้ไม่เกิน 10 ตัวอักษร)" : "";
}

void rename(GameHost& game, const BagSpot& card) {
    constexpr uint32_t MOST_LETTERS = 32;
    auto name = std::make_shared<std::string>(game.own_character.name());
    auto build = [name](Column& body) {
        auto& field = body.add<TextField>();
        field.name = "new name";
        field.set_max_length(MOST_LETTERS);
        field.set_text(*name);
        field.set_font_size(Sizes::TITLE);
        field.set_least_size({0, Sizes::BUTTON});
        field.changed.connect([name](const std::string& text) { *name = text; });
    };
    auto confirm = [&game, card, name] {
        std::string wish = trimmed(*name);
        std::string_view problem = problem_of(wish);
        if (!problem.empty()) {
            game.notices.toast(std::string(problem));
            return true;
        }
        change_looks(game, card, 0, wish);
        return false;
    };
    game.winl.dialog(
        {.name = "rename", .title = "เปลี่ยนชื่อตัวละคร", .build = build, .buttons = {{"ยืนยัน", confirm}}, .width = 380});
}

const ItemUse RENAME{"look:rename", rename};

}  // namespace
}  // namespace velkor
