#include "lobby/pages/chars_page.h"

#include "engine/base/text.h"
#include "engine/ui/ui.h"
#include "items/pc_classes.h"
#include "lobby/pages/lobby_paint.h"
#include "lobby/pages/lobby_text.h"
#include "style/ui_kit.h"

#include <algorithm>
#include <array>

namespace velkor {
namespace {

// By the number of the class, as the page calls its portraits.
constexpr std::array<std::string_view, 16> PORTRAITS{
    "BRAWLER", "SWORDSMAN", "ARCHER",    "SHAMAN",    "EXTREME",  "EXTREME",  "BRAWLER", "SWORDSMAN",
    "ARCHER",  "SHAMAN",    "SCIENTIST", "SCIENTIST", "ASSASSIN", "ASSASSIN", "TRICKER", "TRICKER"};

std::string_view portrait(uint32_t cls) {
    auto index = size_t(cls_idx(cls));
    return PORTRAITS[index < PORTRAITS.size() ? index : 0];
}

std::string slot_path(int index) { return format("SELECT_CHAR_WINDOW_CHAR_LIST_ITEM_%d", index); }

uint32_t cls_of(const Value& character) { return uint32_t(integer(character, "cls", 1)); }

// How much of the level is done.
double exp_part(const Value& character) {
    const Value& exp = at(character, "exp");
    double needed = as_real(at(exp, size_t(1)));
    return needed > 0 ? std::clamp(as_real(at(exp, size_t(0))) / needed, 0.0, 1.0) : 0;
}

}  // namespace

CharsPage::CharsPage() : PcPage("lobby") {
    for (int i = 0; i < MOST; ++i) {
        hit(slot_path(i), [this, i] { tap(i); });
    }
    auto with_selected = [this](Event<int64_t>& event) {
        if (!selected_char().is_null()) {
            event(_sel);
        }
    };
    hit("SELECT_CHARACTER_GAME_START",
        [this, with_selected] { _chars.empty() ? new_req() : with_selected(start_req); });
    hit("SELECT_CHARACTER_DELETE", [this, with_selected] { with_selected(delete_req); });
    hit("SELECT_CHARACTER_NEW", [this] { new_req(); });
    hit("SELECT_CHARACTER_CHANGE_SERVER", [this] { server_req(); });
    paint();
}

void CharsPage::set_chars(const List& characters, int64_t preferred_id) {
    _chars.clear();
    _sel = 0;
    for (const Value& character : characters) {
        if (count() == MOST) {
            break;
        }
        if (integer(character, "id", -1) == preferred_id && preferred_id >= 0) {
            _sel = count();
        }
        _chars.push_back(keep(character));
    }
    paint();
    selected();
}

const Value& CharsPage::char_at(int index) const {
    static const Value NOBODY;
    return index < count() ? _chars[size_t(index)] : NOBODY;
}

void CharsPage::select(int index) {
    _sel = index;
    paint();
    selected();
}

void CharsPage::tap(int index) {
    bool twice = index == _sel && Ui::main().taps_twice();
    if (_chars.empty()) {
        new_req();
    }
    if (index >= count()) {
        return;
    }
    select(index);
    if (twice) {
        start_req(index);
    }
}

// ---- what it shows

void CharsPage::paint() {
    set_text("LOBY_TITLE_TEXT", lobby_text("SELECT_CHARACTER_PAGE", 0, "เลือกตัวละคร"));
    for (int i = 0; i < MOST; ++i) {
        paint_slot(i);
    }
    // The large button is for what a newcomer has to do first.
    bool is_new_here = _chars.empty();
    show_path("SELECT_CHARACTER_GAME_START/ENTER", !is_new_here);
    show_path("SELECT_CHARACTER_GAME_START/FIRST", is_new_here);
    show_path("NOBODY", is_new_here);
    for (Control* part : nodes_under("SELECT_CHARACTER_DELETE")) {
        part->set_opacity(is_new_here ? 0.35f : 1);
    }
    paint_info();
}

void CharsPage::paint_slot(int index) {
    std::string slot = slot_path(index);
    bool filled = index < count(), chosen = filled && index == _sel;
    show_under(slot, false);
    show_path(slot + "/SELECT_CHAR_WINDOW_EMPTY", !filled);
    if (!filled) {
        return;
    }
    const Value& character = char_at(index);
    show_path(slot + "/SELECT_CHAR_WINDOW_BACK", !chosen);
    show_path(slot + "/SELECT_CHAR_WINDOW_SELECT", chosen);
    show_path(slot + "/SELECT_CHAR_WINDOW_" + std::string(portrait(cls_of(character))), true);

    auto show_text = [&](const char* what, std::string shown, Color color) {
        std::string path = slot + "/SELECT_CHAR_WINDOW_CHAR_LIST_" + what;
        show_path(path, true);
        set_text(path, std::move(shown), color);
    };
    show_text("LEVEL", format("Lv.%d", integer(character, "level", 1)), UiKit::INK);
    show_text("CLASS", std::string(cls_th(cls_of(character))), UiKit::INK);
    show_text("NAME", std::string(text(character, "name")), chosen ? lobby_color("acc") : Color());
}

void CharsPage::paint_info() {
    const Value& character = selected_char();
    bool somebody = !character.is_null();
    show_under("SELECT_CHARACTER_INFO", somebody);
    if (!somebody) {
        return;
    }
    set_text("SELECT_CHARACTER_INFO_0", std::string(text(character, "name")), lobby_color("acc"));
    set_text("SELECT_CHARACTER_INFO_1", format("Lv.%d  %s", integer(character, "level", 1), cls_th(cls_of(character))));
    int64_t school = integer(character, "school");
    set_text("SELECT_CHARACTER_INFO_2",
             school >= 0 ? lobby_text("NEW_CHAR_SELECT_SCHOOL_NAME", size_t(school)) : std::string());
    double part = exp_part(character);
    set_text("SELECT_CHARACTER_EXP_TEXT", format("%.2f%%", part * 100));
    fill_exp(part);
}

void CharsPage::fill_exp(double part) {
    if (std::optional<Place> whole = box("SELECT_CHARACTER_EXP")) {
        set_width("SELECT_CHARACTER_EXP_OVERIMAGE", whole->rect.w * float(part));
    }
}

}  // namespace velkor
