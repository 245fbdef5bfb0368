#include "lobby/lobby_ui.h"

#include "engine/base/text.h"
#include "engine/os/device.h"
#include "engine/tree/tween.h"
#include "engine/ui/label.h"
#include "lobby/pages/backdrop.h"
#include "lobby/pages/char_preview.h"
#include "lobby/pages/chars_page.h"
#include "lobby/pages/create_page.h"
#include "lobby/pages/lobby_paint.h"
#include "lobby/pages/lobby_text.h"
#include "lobby/pages/login_page.h"
#include "lobby/pages/social_panel.h"
#include "lobby/pages/srv_page.h"
#include "style/ui_kit.h"
#include "style/vk_theme.h"

#include <algorithm>

namespace velkor {
namespace {

// The narrowest screens that the pages are made for are 16:9. On others more fits from top to bottom.
constexpr float LEAST_WIDTH = 693;

constexpr Color REFUSED = "#ff9090"_color;

// What everybody wears who is about to be created.
Worn starter_outfit() {
    Worn worn;
    worn[Slot::TOP] = {50, 1};
    worn[Slot::TROUSERS] = {53, 1};
    worn[Slot::SHOES] = {56, 1};
    return worn;
}

Task<> fade_in(Ref<Control> page) {
    co_await tween(0.22, ease::quad_out, [page](float t) { page->set_opacity(t); });
}

}  // namespace

LobbyUi::LobbyUi() {
    set_pointer_mode(PointerMode::IGNORE);
    _backdrop = &add<Backdrop>();
    _backdrop->set_anchors(Anchors::fill());
    _stage = &add<Control>();
    _stage->set_pointer_mode(PointerMode::IGNORE);
    _stage->set_pivot({0, 0});
    _preview = &_stage->add<CharPreview>();
    _login = &_stage->add<LoginPage>();
    _srv = &_stage->add<SrvPage>();
    _chars = &_stage->add<CharsPage>();
    _create = &_stage->add<CreatePage>();
    for (PcPage* page : pages()) {
        page->hide();
        page->resized.connect([this] { place_preview(); });
    }
    _damaged = &_stage->add<FitText>("ข้อมูลของแอปเสียหาย กรุณาติดตั้งแอปใหม่อีกครั้ง", 14.f);
    _damaged->set_align(TextAlign::CENTRE);
    _damaged->set_anchors({0, 0.5f, 1, 0.5f, 20, -20, -20, 20});
    _damaged->hide();
    add_music_button();
    connect_pages();
    set_remain(0);
    set_server_text("Velkor");
    resized.connect([this] { fit(); });
}

void LobbyUi::connect_pages() {
    auto say_it = [this](std::string text, Color color) { say(std::move(text), color); };
    _login->login_req.connect([this](auto& user, auto& password, bool save) {
        bool is_other = std::exchange(_account, user) != user;
        _broke_off = _broke_off && !is_other;
        login_req(user, password, save);
    });
    _login->social_req.connect([this](const std::string& provider) { social_req(provider); });
    _login->said.connect(say_it);

    _srv->pick_req.connect([this](int64_t channel) { pick_req(channel); });
    _srv->server_quit.connect([this] { server_quit(); });
    _srv->said.connect(say_it);

    _chars->start_req.connect([this](int64_t index) { start_req(index); });
    _chars->delete_req.connect([this](int64_t index) { delete_req(index); });
    _chars->server_req.connect([this] { server_req(); });
    _chars->new_req.connect([this] { new_char(); });
    _chars->selected.connect([this] { preview(); });

    _create->create_req.connect([this](const Record& choices) { create_req(choices); });
    _create->server_req.connect([this] { server_req(); });
    _create->back.connect([this] { creating(false); });
    _create->changed.connect([this] { preview(); });
    _create->said.connect(say_it);
}

// ---- pages

std::array<PcPage*, 4> LobbyUi::pages() const { return {_login, _srv, _chars, _create}; }

PcPage* LobbyUi::page(std::string_view wanted) const {
    auto all = pages();
    auto found = std::ranges::find(all, wanted, [](PcPage* page) { return std::string_view(page->name); });
    return found == all.end() ? nullptr : *found;
}

void LobbyUi::show_page(std::string_view wanted) {
    PcPage* shown = page(wanted);
    if (shown && cur != wanted) {
        // A question belongs to the page on which it was asked.
        if (dlg) {
            dlg->free();
        }
        shown->life.start(fade_in(shown));
    }
    _broke_off = _broke_off || (cur == "create" && shown == _login);
    cur = wanted;
    for (PcPage* other : pages()) {
        other->set_visible(other == shown);
    }
    bool with_figure = shown == _chars || shown == _create;
    _preview->set_visible(with_figure);
    _backdrop->set_soft(with_figure);
    _music->set_visible(shown != _create);
    _damaged->set_visible(!shown || !shown->complete());
    say("");
    open_page(shown);
    place_preview();
    preview();
}

void LobbyUi::open_page(const PcPage* shown) {
    if (shown == _login) {
        _login->opened();
    } else if (shown == _srv) {
        _srv->paint();
    } else if (shown == _chars) {
        _chars->paint();
    } else if (shown == _create) {
        _create->extreme = extreme;
        _create->open(std::exchange(_broke_off, false));
    }
}

void LobbyUi::say(std::string text, Color color) {
    if (PcPage* shown = page(cur)) {
        // A greeting, or whatever else stands there, makes room.
        shown->show_path("NO_MESSAGE", text.empty());
        shown->show_path("MESSAGE_BACK", !text.empty());
        shown->set_text("MESSAGE", std::move(text), color);
    }
}

void LobbyUi::tell_versions(std::string text) { _login->set_text("VERSIONS", std::move(text)); }

std::string LobbyUi::gtext(std::string_view key, size_t index, std::string_view otherwise) const {
    return lobby_text(key, index, otherwise);
}

void LobbyUi::ask(const Question& question, std::function<void(const std::string&)> answered) {
    if (dlg) {
        dlg->free();
    }
    dlg = &_stage->add<AskCard>(question, std::move(answered));
}

// ---- the figure

void LobbyUi::preview() {
    if (cur == "lobby") {
        const Value& selected = _chars->selected_char();
        _preview->show_look(selected.is_null() ? Look() : Look::from(selected));
    } else if (cur == "create") {
        const Creation& creation = _create->creation();
        Look look;
        if (creation.cls() >= 0) {
            look = {.cls = 1u << creation.class_index(),
                    .puton = starter_outfit(),
                    .hair = creation.style(Creation::HAIR),
                    .face = creation.style(Creation::FACE),
                    .hc = creation.hair_color()};
        }
        _preview->show_look(look);
    }
}

// Between what the page has on its left and on its right, and a little under both.
void LobbyUi::place_preview() {
    PcPage* shown = page(cur);
    std::optional<PcPage::Place> room = shown ? shown->box("PREVIEW") : std::nullopt;
    std::optional<PcPage::Place> right = shown ? shown->box("PREVIEW_END") : std::nullopt;
    if (room && right) {
        Rect from = shown->to_page(*room), to = shown->to_page(*right);
        constexpr float UNDER = 60;
        float start = from.right() - UNDER, end = to.x + UNDER;
        _preview->set_rect({start, 0, std::max(100.f, end - start), _stage->size().y});
    }
}

std::string LobbyUi::pv_debug() const { return _preview->debug(); }

// ---- music

void LobbyUi::add_music_button() {
    _music = &_stage->add<LobbyButton>("", "round", 15.f);
    // The cross strikes out a note: alone in that corner it would promise to close the page.
    auto& note = _music->add<Label>("♪", 20.f);
    note.set_anchors(Anchors::fill());
    note.set_align(TextAlign::CENTRE, Fit::CENTRE);
    note.set_color(UiKit::DIM);
    note.set_pointer_mode(PointerMode::IGNORE);
    _music->pressed.connect([this] {
        set_music(!_music_on);
        music_req(_music_on);
    });
    show_music();
}

void LobbyUi::set_music(bool on) {
    _music_on = on;
    show_music();
}

void LobbyUi::show_music() {
    _music->set_text(_music_on ? "♪" : "✕");
    for (Label* note : _music->all<Label>()) {
        note->set_visible(!_music_on);
    }
    _music->set_hint(_music_on ? "ปิดเพลง" : "เปิดเพลง");
}

// ---- what it is told

void LobbyUi::set_channels(const List& channels, int64_t current, int64_t group, bool picking, int64_t wanted) {
    _srv->set_channels(channels, current, group, picking, wanted);
}

std::string LobbyUi::srv_name() const { return _srv->srv_name(); }

std::string LobbyUi::ch_name(const Value& channel) const { return SrvPage::ch_name(Channel::from(channel)); }

void LobbyUi::set_chars(const List& characters, int64_t preferred_id) { _chars->set_chars(characters, preferred_id); }

void LobbyUi::set_remain(int64_t count) {
    _create->remain = count;
    std::string text = format("สร้าง(%d)", count);
    _chars->set_text("SELECT_CHARACTER_NEW/TEXT", text);
    _create->set_text("CREATE_CHARACTER_NEW", std::move(text));
}

void LobbyUi::set_server_text(std::string text) {
    _chars->set_text("SELECT_CHARACTER_SERVER_TEXT", text);
    _create->set_text("CREATE_CHARACTER_SERVER_TEXT", std::move(text));
}

// ---- what the player does

void LobbyUi::new_char() {
    if (_create->remain <= 0) {
        say(gtext("CHARACTER_NOT_ENOUGH_CHARREMAIN", 0, "บัตรสร้างตัวละครไม่เพียงพอ"), REFUSED);
    } else if (_chars->count() >= CharsPage::MOST) {
        say("ตัวละครเต็มแล้ว (สูงสุด 6 ตัว)", REFUSED);
    } else {
        creating(true);
    }
}

void LobbyUi::ask_for_password() { _login->ask_for_password(); }

void LobbyUi::select_char(int index) { _chars->select(index); }

void LobbyUi::soc_build(const Value& answer) { _login->social().build(answer); }

// ---- places

void LobbyUi::fit() {
    if (size().y <= 0) {
        return;
    }
    Rect safe = Device::main().safe_area();
    float width = safe.w > 0 ? safe.w : size().x;
    float scale = std::min(size().y / PcPage::DESIGN.y, width / LEAST_WIDTH);
    _stage->set_scale(scale);
    _stage->set_rect({0, 0, size().x / scale, size().y / scale});
    Rect area{safe.x / scale, safe.y / scale, safe.w / scale, safe.h / scale};
    for (PcPage* page : pages()) {
        page->set_safe_area(area);
    }
    constexpr float BUTTON = 34, MARGIN = 8;
    float end = safe.w > 0 ? area.right() : _stage->size().x;
    _music->set_rect({end - MARGIN - BUTTON, area.y + MARGIN, BUTTON, BUTTON});
    place_preview();
}

void LobbyUi::visibility_changed() {
    Control::visibility_changed();
    if (visible() && _theme != VkTheme::t().id) {
        _theme = VkTheme::t().id;
        for (PcPage* page : pages()) {
            page->paint_anew();
        }
    }
}

}  // namespace velkor
