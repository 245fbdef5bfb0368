#include "play/clubs/mark_editor.h"

#include "core/notices.h"
#include "engine/base/text.h"
#include "engine/ui/picture_box.h"
#include "play/clubs/club_grades.h"
#include "play/clubs/club_marks.h"
#include "play/clubs/club_talk.h"
#include "play/clubs/mark_canvas.h"
#include "service/net.h"
#include "service/replies.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/list_row.h"
#include "windows/win_layer.h"

#include <array>
#include <utility>

namespace velkor {
namespace {

const GamePart<MarkEditor> MADE;

constexpr std::array<uint32_t, 16> PALETTE{0x000000, 0xffffff, 0x9aa8c4, 0x4b5470, 0xff4a4a, 0xff9a3c,
                                           0xffd34d, 0xfff3c6, 0x45d08a, 0x1f8f5a, 0x4ab8ff, 0x2a5bd7,
                                           0xb06cff, 0xff6cc6, 0x8a5a2b, 0xe8d18a};

using enum Answer::Way;
constexpr Answer MARK_FB[] = {
    {1, TOAST, "เปลี่ยนโลโก้คลับแล้ว"},
    {2, TOAST, "เปลี่ยนโลโก้ได้อีกครั้งหลังครบเวลา"},
    {TOAST, "เปลี่ยนโลโก้ไม่สำเร็จ — ต้องเป็นหัวหน้าคลับหรือยศที่ได้รับสิทธิ์"},
};

}  // namespace

MarkEditor::MarkEditor(GameHost& game) : _game(game) {
    game.replies.x43.on(_life, "markFb", this, &MarkEditor::take_answer);
    game.part<Club>().ended.connect(_life, [this] {
        _not_accepted = false;
        _loaded = false;
    });
    // Its answer is lost. It may be sent again, as if it had been refused.
    net().ended.connect(_life, [this] {
        if (_not_accepted && _loaded) {
            _mk.dirty = true;
            drawn();
        }
    });
    // The first picture may come after the editor was opened.
    game.part<ClubMarks>().changed.connect(_life, [this](uint32_t club) {
        if (_loaded && !_mk.dirty && !_not_accepted && _mk.undo.empty() && club == _game.part<Club>().id()) {
            load();
            drawn();
        }
    });
}

void MarkEditor::begin_anew() {
    if (!_not_accepted) {
        _loaded = false;
    }
}

void MarkEditor::load() {
    const Club& club = _game.part<Club>();
    auto& marks = _game.part<ClubMarks>();
    marks.mark_tex(club.id(), integer(club.club, "markVer"));
    const MarkPixels* mark = marks.mark_image(club.id());
    _mk = {};
    _mk.px = _mk.orig = mark ? *mark : MarkPixels{};
    _loaded = true;
}

// ---- drawing

void MarkEditor::remember() {
    constexpr size_t MOST = 30;
    _mk.undo.push_back(_mk.px);
    if (_mk.undo.size() > MOST) {
        _mk.undo.pop_front();
    }
}

void MarkEditor::replace(const MarkPixels& pixels, bool dirty) {
    remember();
    _mk.px = pixels;
    _mk.dirty = dirty;
    drawn();
}

void MarkEditor::undo() {
    if (_mk.undo.empty()) {
        return;
    }
    _mk.px = _mk.undo.back();
    _mk.undo.pop_back();
    _mk.dirty = true;
    drawn();
}

void MarkEditor::mk_touch(int pixel, bool press) {
    if (pixel < 0 || !_loaded) {
        return;
    }
    uint32_t& touched = _mk.px[size_t(pixel)];
    if (_tool == Tool::PICK) {
        if (press) {
            _color = touched;
            _tool = Tool::PEN;
            chosen();
        }
        return;
    }
    if (press) {
        remember();
    }
    if (_tool == Tool::FILL) {
        if (!press) {
            return;
        }
        mk_fill(_mk.px, pixel, _color);
        _mk.dirty = true;
    } else if (touched != _color) {
        touched = _color;
        _mk.dirty = true;
    } else if (!press) {
        return;
    }
    drawn();
}

void MarkEditor::save() {
    auto send = [this] {
        send_x43("mark", {{"argb", mk_b64(_mk.px)}});
        _mk.dirty = false;
        _not_accepted = true;
        drawn();
    };
    _game.winl.confirm("ใช้โลโก้นี้เป็นโลโก้คลับ? (สมาชิกทุกคนจะเห็นโลโก้ใหม่เหนือหัว)", {{"บันทึกโลโก้", send}});
}

void MarkEditor::take_answer(const Value& m) {
    int64_t code = integer(m, "fb");
    say(_game.notices, MARK_FB, code);
    _not_accepted = code != 1;
    if (code == 1) {
        _game.part<ClubMarks>().mark_forget(_game.part<Club>().id());
    } else if (_loaded) {
        _mk.dirty = true;
        drawn();
    }
}

// ---- the card

void MarkEditor::build(Column& card) {
    if (!_game.part<ClubGrades>().can(ClubRight::MARK)) {
        add_text(card, "เปลี่ยนโลโก้ได้เฉพาะหัวหน้าคลับหรือยศที่ได้รับสิทธิ์ \"เปลี่ยนโลโก้คลับ\"", Sizes::NOTE, UiKit::DIM);
        return;
    }
    if (!_loaded) {
        load();
    }
    auto& row = card.add<Row>(12);
    row.add<MarkCanvas>(*this);
    auto& tools = row.add<Column>(6);
    tools.set_share(1);
    add_tools(tools);
    add_colors(tools);
    add_presets(card);
    add_preview(card);
    add_text(card, "เปลี่ยนแล้วต้องรอสักพักจึงเปลี่ยนได้อีก", Sizes::LEAST, UiKit::DIM);
}

void MarkEditor::add_tools(Column& to) {
    auto& row = to.add<Row>(6);
    for (auto [label, tool] : {std::pair("✏ วาด", Tool::PEN), {"🪣 เท", Tool::FILL}, {"💧 ดูดสี", Tool::PICK}}) {
        auto choose = [this, tool] {
            _tool = tool;
            chosen();
        };
        row.add(UiKit::btn(label, choose, tool == _tool ? BoxKind::ON : BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON))
            .set_share(1);
    }
}

// Small pieces of colour, each in the middle of a button for a thumb.
void MarkEditor::add_colors(Column& to) {
    constexpr int COLUMNS = 8;
    constexpr Vec2 BUTTON{28, 40}, COLOR{24, 22};
    auto& grid = to.add<Grid>(COLUMNS, 2);
    for (uint32_t color : PALETTE) {
        auto& button = grid.add<Button>();
        button.name = format("mark color %06x", color);
        button.set_look(ButtonLook(color == _color ? UiKit::flat("#4a4a4a"_color, UiKit::GOLD, 1) : StyleBox{}));
        button.set_least_size(BUTTON);
        button.set_share(1);
        button.pressed.connect([this, color] {
            _color = color;
            _tool = _tool == Tool::PICK ? Tool::PEN : _tool;
            chosen();
        });
        StyleBox box;
        box.fill = Color::argb(0xff000000 | color);
        box.set_border(color == _color ? "#ffd75a"_color : Color{0, 0, 0, 0.6f}, color == _color ? 2 : 1);
        auto& piece = button.add<Centre>().add<Panel>(box);
        piece.set_least_size(COLOR);
        piece.set_pointer_mode(PointerMode::IGNORE);
    }
}

void MarkEditor::add_presets(Column& to) {
    constexpr Vec2 PICTURE{32, 22};
    constexpr float WIDTH = 44;
    auto& row = to.add<WrappingRow>(6);
    for (const PresetMark& preset : preset_marks()) {
        auto& button = row.add(UiKit::btn(
            "", [this, &preset] { replace(preset.pixels, true); }, BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
        button.name = "preset " + std::string(preset.name);
        button.set_hint(std::string(preset.name));
        button.set_icon(mk_tex(preset.pixels), PICTURE, 0);
        button.set_least_size({WIDTH, Sizes::LOW_BUTTON});
    }
    auto& back = row.add(UiKit::btn("↶ ย้อน", [this] { undo(); }, BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
    row.add(UiKit::btn(
        "คืนค่าเดิม", [this] { replace(MarkPixels(_mk.orig), false); }, BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
    auto show = [this, &back] { back.set_disabled(_mk.undo.empty()); };
    drawn.connect(back.life, show);
    show();
}

// As it will be seen above the members' heads.
void MarkEditor::add_preview(Column& to) {
    constexpr Vec2 PICTURE{32, 22};
    const Club& club = _game.part<Club>();
    auto own = club.members.find(club.me());
    auto& row = to.add<Row>(8);
    row.add(UiKit::label("ตัวอย่างเหนือหัว:", Sizes::NOTE, UiKit::DIM));
    auto& picture = row.add<PictureBox>(Picture(), PICTURE);
    picture.set_fit(Fit::START, Fit::CENTRE);
    if (own != club.members.end()) {
        row.add(UiKit::label(std::string(text(own->second, "nick", text(club.club, "nick"))), Sizes::NOTE,
                             "#9fd0ff"_color));
    }
    row.add<Space>();
    auto& button = row.add(UiKit::btn("บันทึกโลโก้", [this] { save(); }, BoxKind::MAIN, Sizes::SMALL, Sizes::LOW_BUTTON));
    auto show = [this, &picture, &button] {
        picture.set_picture(mk_tex(_mk.px));
        button.set_disabled(!_mk.dirty);
    };
    drawn.connect(button.life, show);
    show();
}

}  // namespace velkor
