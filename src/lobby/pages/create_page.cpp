/*
 * Drives the page where a character is put together. A click goes to a pick method or to shift(),
 * which lets the Creation decide whether the choice counts; picked() then clears the message,
 * repaints the whole page and fires changed. The buttons hold no choice of their own, since
 * painting derives them from _creation each time. A step taken too early is answered through said
 * with the text of missing(), and create_ok() asks the same method before it fires create_req. The
 * owner has to set extreme before the page is painted and remain before the player creates.
 */
#include "lobby/pages/create_page.h"

#include "engine/base/text.h"
#include "lobby/pages/lobby_text.h"
#include "style/ui_kit.h"

#include <array>

namespace velkor {
namespace {

// Indexed by the school's number, so it needs SCHOOLS entries in that order.
constexpr std::array SCHOOL_CODES{"SM", "HA", "BH"};
constexpr std::array SEX_WORDS{"MALE", "FEMALE"};
// One word for each of the OFFERED_CLASSES, in the order of their places. Creation::CLASSES is one
// larger, and its last place has no word here.
constexpr std::array CLASS_WORDS{"EXTREME", "SWORDMAN",  "ARCHER",   "BRAWLER",
                                 "SHAMAN",  "SCIENTIST", "ASSASSIN", "TRICKER"};
constexpr Color REFUSED = "#ff9090"_color;
constexpr Color DONE = "#a6e69a"_color;

// These three index without a check, so the -1 of "nothing yet" must not get in; the callers pass
// loop counters or Creation::EXTREME.
std::string school_button(int school) { return format("CREATE_CHAR_MARK_%s", SCHOOL_CODES[size_t(school)]); }
std::string sex_button(int sex) { return format("CREATE_CHAR_SEX_%s", SEX_WORDS[size_t(sex)]); }
std::string class_button(int place) { return format("CREATE_CHAR_CLASS_%s", CLASS_WORDS[size_t(place)]); }

}  // namespace

CreatePage::CreatePage() : PcPage("create") {
    for (int school = 0; school < Creation::SCHOOLS; ++school) {
        // Only the _OFF half of a button is given a click here; paint_choice() hides that half
        // once it is chosen.
        hit(school_button(school) + "_OFF", [this, school] { pick_school(school); });
    }
    for (int sex : {Creation::MAN, Creation::WOMAN}) {
        hit(sex_button(sex) + "_OFF", [this, sex] { pick_sex(sex); });
    }
    for (int place = 0; place < Creation::OFFERED_CLASSES; ++place) {
        hit(class_button(place) + "_OFF", [this, place] { pick_class(place); });
    }
    hit("CREATE_CHAR_FACE_L", [this] { shift(Creation::FACE, -1); }, 4);
    hit("CREATE_CHAR_FACE_R", [this] { shift(Creation::FACE, 1); }, 4);
    hit("CREATE_CHAR_HAIR_L", [this] { shift(Creation::HAIR, -1); }, 4);
    hit("CREATE_CHAR_HAIR_R", [this] { shift(Creation::HAIR, 1); }, 4);
    hit("CREATE_CHARACTER_CANCEL", [this] { back(); });
    hit("CREATE_CHARACTER_CHANGE_SERVER", [this] { server_req(); });
    hit("CREATE_CHARACTER_GAME_START", [this] { create_ok(); });
    // Without this field the name counts as empty, and missing() then never lets a creation
    // through.
    _name_in = edit("CREATE_CHAR_NAME_EDIT_TEXT");
    if (_name_in) {
        _name_in->set_max_length(16);
        _name_in->set_centred(true);
        _name_in->submitted.connect([this] { create_ok(); });
    }
}

// A fresh start also empties the name field, which is no part of _creation. picked(true) runs in
// both cases, so the listeners of changed get the look again even when it was kept.
void CreatePage::open(bool as_it_was) {
    if (!as_it_was) {
        _creation = {};
        if (_name_in) {
            _name_in->set_text("");
        }
    }
    picked(true);
}

// ---- choosing

void CreatePage::picked(bool really) {
    // The parameter has another name than in the header because changed has to mean the event
    // here. On false the last message stays where it is.
    if (really) {
        said("", {});
        paint();
        changed();
    }
}

void CreatePage::pick_school(int school) { picked(_creation.pick_school(school)); }

void CreatePage::pick_sex(int sex) {
    if (_creation.school() < 0) {
        // missing() checks in the order of the steps, so it stops at the school and never looks at
        // the empty name.
        said(missing(""), REFUSED);
        return;
    }
    picked(_creation.pick_sex(sex));
}

void CreatePage::pick_class(int place) {
    if (_creation.sex() < 0) {
        said(missing(""), REFUSED);
        return;
    }
    // Creation knows nothing of this permission, so it is asked before the class is handed on.
    // There is no number for the "%d" in the text, so it is cut out.
    if (place == Creation::EXTREME && !extreme) {
        said(trimmed(replaced(lobby_text("EXTREME_CREATE_CONDITION_TEXT"), "%d", "")), REFUSED);
        return;
    }
    picked(_creation.pick_class(place));
}

void CreatePage::shift(Creation::Style style, int by) {
    if (_creation.cls() < 0) {
        said(missing(""), REFUSED);
        return;
    }
    picked(_creation.shift(style, by));
}

// ---- what it shows

void CreatePage::paint_choice(const std::string& button, bool chosen) {
    show_path(button + "_OFF", !chosen);
    show_path(button + "_ON", chosen);
}

void CreatePage::paint() {
    set_text("LOBY_TITLE_TEXT", lobby_text("CREATE_CHARACTER_PAGE", 0, "สร้างตัวละคร"));
    show_path("NOBODY", _creation.cls() < 0);
    paint_choices();
    paint_steps();
    paint_styles();
    paint_infos();
}

void CreatePage::paint_choices() {
    // A choice of -1 equals none of the counters, so its whole row shows _OFF.
    for (int school = 0; school < Creation::SCHOOLS; ++school) {
        paint_choice(school_button(school), school == _creation.school());
    }
    for (int sex : {Creation::MAN, Creation::WOMAN}) {
        paint_choice(sex_button(sex), sex == _creation.sex());
    }
    for (int place = 0; place < Creation::OFFERED_CLASSES; ++place) {
        paint_choice(class_button(place), place == _creation.cls());
    }
    // Only dimmed: the click still reaches pick_class(), which says why it refuses. A later change
    // of extreme shows at the next paint.
    float light = extreme ? 1 : 0.45f;
    for (Control* node : nodes(class_button(Creation::EXTREME) + "_OFF", SPRITE)) {
        node->set_tint({light, light, light, node->tint().a});
    }
}

// What is done already looks so.
void CreatePage::paint_steps() {
    auto step = [this](const char* path, const char* words, bool done) {
        set_text(path, words, done ? DONE : UiKit::INK);
    };
    step("CREATE_CHAR_SCHOOL_TEXT", "สถาบัน", _creation.school() >= 0);
    step("CREATE_CHAR_SEX_TEXT", "เพศ", _creation.sex() >= 0);
    step("CREATE_CHAR_CLASS_TEXT", "อาชีพ", _creation.cls() >= 0);
    // Done together with the class, because face and hair then stand at 0, which is a valid style
    // already.
    step("CREATE_CHAR_SET_TEXT", "ปุ่มดั้งเดิม", _creation.cls() >= 0);
}

void CreatePage::paint_styles() {
    auto style_name = [this](const char* key, Creation::Style style) {
        // Styles count from 0 but the fallback text from 1, so number 0 reads "แบบที่ 1".
        int number = _creation.style(style);
        return _creation.cls() < 0 ? "" : lobby_text(key, size_t(number), format("แบบที่ %d", number + 1));
    };
    set_text("CREATE_CHAR_FACE_TYPE_TEXT", style_name("FACE_NAME_FIGHTER", Creation::FACE));
    set_text("CREATE_CHAR_HAIR_TYPE_TEXT", style_name("HAIR_NAME_FIGHTER", Creation::HAIR));
}

void CreatePage::paint_infos() {
    int school = _creation.school(), sex = _creation.sex(), cls = _creation.cls();
    Info about_school{.window = "CREATE_CHAR_SCHOOL_WINDOW", .shown = school >= 0};
    if (school >= 0) {
        about_school.title = lobby_text("NEW_CHAR_SELECT_SCHOOL_NAME", size_t(school));
        about_school.description = lobby_text(format("NEW_CHAR_SELECT_SCHOOL_DEC%d", school));
        about_school.mark = SCHOOL_CODES[size_t(school)];
    }
    paint_info(about_school);
    Info about_sex{.window = "CREATE_CHAR_SEX_WINDOW", .shown = sex >= 0};
    if (sex >= 0) {
        about_sex.title = lobby_text("BASIC_SEX", size_t(sex));
        about_sex.mark = SEX_WORDS[size_t(sex)];
    }
    paint_info(about_sex);
    Info about_class{.window = "CREATE_CHAR_CLASS_WINDOW", .shown = cls >= 0};
    if (cls >= 0) {
        // The title goes by the class number, the other two by the place: place 1 has title 1 for
        // a man and 7 for a woman, but the same description and mark.
        about_class.title = lobby_text("CHARCLASS", size_t(_creation.class_index()));
        about_class.description = lobby_text(format("NEW_CHAR_SELECT_CLASS_DEC%d", cls));
        about_class.mark = CLASS_WORDS[size_t(cls)];
    }
    paint_info(about_class);
}

void CreatePage::paint_info(const Info& info) {
    std::string window(info.window);
    show_under(window, info.shown);
    // The mark of the former choice may still be visible, so all are hidden before one is shown.
    // With nothing chosen, shown is false and none comes back.
    for (Control* mark : nodes_under(window + "/MARK")) {
        mark->hide();
    }
    show_path(window + "/MARK/" + info.mark, info.shown);
    set_text(window + "/TITLE", info.title);
    set_text(window + "/DESCRIPTION", info.description);
}

// ---- creating

std::string CreatePage::missing(const std::string& name) const {
    if (_creation.school() < 0) {
        return lobby_text("NEW_CHAR_SELECT_SCHOOL_ERROR", 0, "เลือกสถาบันก่อน");
    }
    if (_creation.sex() < 0) {
        return lobby_text("NEW_CHAR_SELECT_SEX_ERROR", 0, "เลือกเพศก่อน");
    }
    if (_creation.cls() < 0) {
        return lobby_text("NEW_CHAR_SELECT_CLASS_ERROR", 0, "เลือกอาชีพก่อน");
    }
    if (name.empty()) {
        return lobby_text("CREATESTAGE_2", 0, "กรุณาตั้งชื่อตัวละคร");
    }
    // Asked before the name's spelling: with remain at 0 and the name "a" the player hears of the
    // missing ticket first.
    if (remain <= 0) {
        return lobby_text("CHARACTER_NOT_ENOUGH_CHARREMAIN", 0, "บัตรสร้างตัวละครไม่เพียงพอ");
    }
    if (!Creation::good_name(name)) {
        return lobby_text("CREATE_CHARACTER_NAME_ERROR", 0, lobby_text("CREATESTAGE_8", 0, "ชื่อไม่ถูกต้อง"));
    }
    return "";
}

void CreatePage::create_ok() {
    std::string name = _name_in ? trimmed(_name_in->text()) : "";
    std::string problem = missing(name);
    if (!problem.empty()) {
        // A chosen class means that school and sex are chosen too, so the name is what is missing
        // and the cursor goes there.
        if (name.empty() && _creation.cls() >= 0 && _name_in) {
            _name_in->grab_focus();
        }
        said(problem, REFUSED);
        return;
    }
    // Said before the request, so that a listener of create_req who answers at once has the last
    // word. The record is a temporary: who needs it later must copy it.
    said("กำลังสร้าง…", "#ffff80"_color);
    create_req(_creation.request(name));
}

}  // namespace velkor
