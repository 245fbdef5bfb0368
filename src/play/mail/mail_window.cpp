#include "play/mail/mail_window.h"

#include "core/bag.h"
#include "core/current_world.h"
#include "engine/base/text.h"
#include "engine/ui/text_area.h"
#include "engine/ui/text_field.h"
#include "hud/hud_actions.h"
#include "items/coins.h"
#include "items/item_db.h"
#include "service/thai_clock.h"
#include "style/sizes.h"
#include "windows/form.h"
#include "windows/item_actions.h"
#include "windows/item_controls.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"
#include "world/world.h"

namespace velkor {
namespace {

const GamePart<MailWindow> MADE;
const MenuEntry ENTRY{"POSTBOX", [](GameHost& game) { game.part<MailWindow>().mail_open(); }};

const ItemUse CARD{"postcard", [](GameHost& game, const BagSpot& card) {
                       game.part<MailWindow>().mail_open();
                       game.part<PostBox>().open_by(card);
                   }};
const ItemAction ATTACH{ItemAction::MAIL, "แนบจดหมาย",
                        [](GameHost& game, const OwnedItem&) { return game.part<PostBox>().is_open(); },
                        [](GameHost& game, const BagSpot& thing) { game.part<MailWindow>().mail_attach(thing); }};

std::string title_of(const Letter& letter) { return letter.title.empty() ? "(ไม่มีหัวเรื่อง)" : letter.title; }
std::string sender_of(const Letter& letter) { return letter.from.empty() ? "ระบบ" : letter.from; }

std::string name_and_count(const OwnedItem& item) {
    return item_title(item) + (item.n > 1 ? format(" x%d", item.n) : "");
}

Column& add_half(Row& row) {
    auto& half = row.add<Column>();
    half.set_share(1);
    return half;
}

std::string send_label(const PostBox::Draft& draft) {
    return draft.sum() > 0 ? format("ส่งจดหมาย (แนบเงิน %s)", with_commas(draft.sum())) : "ส่งจดหมาย";
}

}  // namespace

MailWindow::MailWindow(GameHost& game) : _game(game), _box(game.part<PostBox>()) {
    _box.changed.connect(_life, [this] { _game.winl.soon(*this); });
    _box.news.connect(_life, [this] {
        if (_game.winl.cur() == this) {
            _box.fetch();
        }
    });
    // Letters can be read anywhere, but the box stays where it is.
    game.now.left.connect(_life, [this] {
        if (_box.is_open()) {
            _game.winl.leave(*this);
            _box.leave();
        }
    });
    game.now.created.connect(_life, [this](World& world) {
        world.signals.postbox.connect(_life, [this](Actor& mailbox) { mail_open(mailbox.id); });
    });
}

void MailWindow::mail_open(std::optional<int64_t> mailbox) {
    if (mailbox) {
        _box.open_at(*mailbox);
    }
    _writes = false;
    _shown.clear();
    _box.fetch();
    // One arrives at a mailbox some time after the tap on it.
    mailbox ? _game.winl.open_when_free(*this) : _game.winl.open(*this);
}

void MailWindow::mail_attach(const BagSpot& thing) {
    if (thing) {
        _box.attach(thing);
        _writes = true;
        _shown.clear();
        _game.winl.open(*this);
    }
}

// From a letter one gets to the bag and back with the post box still open. Whoever leaves the bag has left the box too.
void MailWindow::left_for(GameWindow&) { _away.start(wait_until_left()); }

Task<> MailWindow::wait_until_left() {
    while (_game.winl.cur() && _game.winl.cur() != this) {
        co_await next_frame();
    }
    if (!_game.winl.cur()) {
        _box.leave();
    }
}

void MailWindow::go_to_bag() { _game.hud_actions.open("MENU_INVENTORY_BUTTON"); }

GameWindow::Heading MailWindow::heading() const {
    if (_box.is_open()) {
        return {"ตู้ไปรษณีย์", "เปิดตู้แล้ว", _game.bag.money()};
    }
    return {"ตู้ไปรษณีย์", "อ่านได้อย่างเดียว — ใช้ตู้ไปรษณีย์หรือบัตรเปิดตู้เพื่อรับของ/ส่ง", {}};
}

void MailWindow::build(Column& body) {
    add_tabs(body, {{"in", "กล่องจดหมาย"}, {"write", "เขียนจดหมาย"}}, _writes ? "write" : "in",
             [this](const std::string& key) {
                 _writes = key == "write";
                 _shown.clear();
                 _game.winl.redraw();
             });
    const Letter* letter = _box.letter(_shown);
    if (letter) {
        body.name += " " + _shown;  // another letter begins at its top
    }
    Column& all = add_scroll_body(body);
    if (_writes) {
        add_form(all);
        add_sending(body);
    } else if (letter) {
        add_letter(all, *letter);
        add_ways(body, *letter);
    } else {
        add_list(all);
    }
}

// ---- reading

void MailWindow::add_list(Column& to) {
    std::vector<const Letter*> letters = _box.letters();
    if (letters.empty()) {
        return add_nothing(to, _box.has_come() ? "ไม่มีจดหมาย" : "กำลังโหลด…");
    }
    for (const Letter* letter : letters) {
        add_row(to, *letter);
    }
}

void MailWindow::add_row(Column& to, const Letter& letter) {
    auto read = [this, key = letter.key()] {
        _box.read(key);
        _shown = key;
        _game.winl.redraw_soon();
    };
    std::string about =
        format("%s · %s%s", sender_of(letter), thai_date_text(letter.sent), letter.has_money() ? " · 💰" : "");
    ListRow row = add_list_row(to, "letter " + letter.key(),
                               {.title = (letter.is_new() ? "● " : "") + title_of(letter),
                                .about = about,
                                .item = cell_of(letter.item),
                                .icon = "mail",
                                .icon_color = letter.is_new() ? UiKit::GOLD : UiKit::DIM,
                                .title_color = letter.is_new() ? UiKit::GOLD : UiKit::INK,
                                .lit = letter.is_new(),
                                .tapped = read});
    row.add(UiKit::btn("อ่าน", read, BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
}

void MailWindow::add_letter(Column& to, const Letter& letter) {
    Column& card = add_card(to, title_of(letter), "✉");
    std::string_view back = letter.state == Letter::CAME_BACK ? " · ตีกลับ" : "";
    add_text(card, format("จาก %s · %s%s", sender_of(letter), thai_date_text(letter.sent), back), Sizes::NOTE,
             UiKit::DIM);
    add_text(card, letter.text, Sizes::TEXT);
    auto taken = [](bool is_taken) { return is_taken ? " (รับแล้ว)" : ""; };
    if (letter.item.id) {
        add_list_row(card, "item of " + letter.key(),
                     {.title = name_and_count(letter.item) + taken(letter.item_taken),
                      .about = "ไอเทมแนบ",
                      .item = cell_of(letter.item),
                      .lit = letter.has_item()});
    }
    if (letter.money > 0) {
        add_list_row(card, "money of " + letter.key(),
                     {.title = format("เงิน %s%s", with_commas(letter.money), taken(letter.money_taken)),
                      .about = "เงินแนบ",
                      .icon = "star",
                      .lit = letter.has_money()});
    }
    if (letter.to_pay() > 0) {
        add_text(card, format("ต้องจ่ายเงินปลายทาง %s เพื่อรับไอเทม", with_commas(letter.charge)), Sizes::SMALL,
                 "#ffb070"_color);
    }
}

void MailWindow::add_ways(Column& body, const Letter& letter) {
    std::string key = letter.key();
    auto& row = body.add<Padding>(10.f, 6.f, 10.f, 8.f).add<Row>(8);
    auto add_one = [&row](Own<KitButton> made) { row.add(std::move(made)).set_share(1); };
    auto go_back = [this] {
        _shown.clear();
        _game.winl.redraw_soon();
    };
    add_one(UiKit::btn("กลับ", go_back, BoxKind::BTN, Sizes::TEXT, Sizes::BUTTON));
    auto add_deed = [&](std::string text, std::string deed, const Deeds::Deed& act, BoxKind kind) {
        add_one(deeds.btn(std::move(text), deed + key, act, kind, Sizes::TEXT, Sizes::BUTTON));
    };
    if (letter.holds_something()) {
        int64_t sum = letter.to_pay();
        // Another sum is another button: a press that is down doesn't pay it.
        add_deed(
            sum > 0 ? format("รับของ (จ่าย %s)", with_commas(sum)) : "รับของ", format("take for %d ", sum),
            [this, key] { return _box.take(key); }, BoxKind::MAIN);
    }
    if (letter.can_go_back()) {
        add_deed("ตีกลับ", "return ", [this, key] { return send_back(key); }, BoxKind::BTN);
    }
    add_deed("ลบ", "delete ", [this, key] { return destroy(key); }, BoxKind::WARN);
}

Task<> MailWindow::send_back(std::string letter) {
    if (co_await _game.winl.sure("ตีกลับจดหมายนี้ไปหาผู้ส่ง?", "ตีกลับ")) {
        co_await _box.send_back(letter);
    }
}

Task<> MailWindow::destroy(std::string letter) {
    const Letter* one = _box.letter(letter);
    if (!one) {
        co_return;
    }
    auto show = [item = one->has_item() ? one->item : OwnedItem(),
                 money = one->has_money() ? one->money : 0](Column& to) {
        if (item.id) {
            add_item_head(to, item);
        }
        if (money > 0) {
            add_text(to, "เงิน " + with_commas(money), Sizes::TEXT, COINS);
        }
    };
    if (!one->holds_something() || co_await _game.winl.sure("จดหมายยังมีของแนบอยู่ ลบทิ้งพร้อมของเลยไหม?", "ลบ", show)) {
        co_await _box.destroy(letter);
    }
}

// ---- writing

// As low as it can be: above a phone's keyboard there is room for three lines.
void MailWindow::add_form(Column& to) {
    constexpr uint32_t LONGEST_NAME = 16, LONGEST_TITLE = 30, LONGEST_TEXT = 250;
    constexpr float TEXT_HEIGHT = 62;
    PostBox::Draft& draft = _box.draft;
    Column& card = add_card(to);
    auto& head = card.add<Row>(12);
    auto& whom = add_field(add_half(head), "ถึง (ชื่อตัวละคร)", name_of_field("to"), draft.to, LONGEST_NAME,
                           [&draft](const std::string& text) { draft.to = text; });
    auto& title = add_field(add_half(head), "หัวเรื่อง", name_of_field("title"), draft.title, LONGEST_TITLE,
                            [&draft](const std::string& text) { draft.title = text; });
    auto& words = card.add<TextArea>("ข้อความ");
    words.name = name_of_field("text");
    words.set_max_length(LONGEST_TEXT);
    words.set_font_size(Sizes::TEXT);
    words.set_least_size({0, TEXT_HEIGHT});
    words.set_text(draft.text);
    words.changed.connect([&draft](const std::string& text) { draft.text = text; });
    whom.submitted.connect([&title] { title.grab_focus(); });
    title.submitted.connect([&words] { words.grab_focus(); });
    auto& along = card.add<Row>(12);
    add_attached(add_half(along));
    add_money(add_half(along));
    add_text(card, "มีค่าส่งตามที่เซิร์ฟเวอร์กำหนด · ส่งได้เมื่อเปิดตู้ไปรษณีย์อยู่", Sizes::NOTE, UiKit::DIM);
}

// What was sent must not stand in the next letter's fields.
std::string MailWindow::name_of_field(const char* field) const {
    return format("%s of letter %d", field, _box.draft.number);
}

void MailWindow::add_attached(Column& to) {
    if (OwnedItem item = _box.attached(); item.id) {
        ListRow row = add_list_row(to, "attached " + item.id.key(),
                                   {.title = name_and_count(item), .about = "ไอเทมแนบ", .item = cell_of(item)});
        auto take_off = [this] {
            _box.draft.thing = {};
            _box.draft.count = 0;
            _game.winl.redraw_soon();
        };
        row.add(UiKit::btn("เอาออก", take_off, BoxKind::WARN, Sizes::SMALL, Sizes::LOW_BUTTON));
        return;
    }
    auto& row = to.add<Row>(8);
    auto& hint =
        add_text(row, "ไม่มีไอเทมแนบ — แตะไอเทมในกระเป๋า → \"แนบจดหมาย\" (เปิดตู้ไปรษณีย์ก่อน)", Sizes::LEAST, UiKit::DIM);
    hint.set_share(1);
    if (_box.is_open()) {
        row.add(UiKit::btn("เปิดกระเป๋า", [this] { go_to_bag(); }, BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
    }
}

void MailWindow::add_money(Column& to) {
    constexpr uint32_t LONGEST = 12;
    auto& field =
        add_field(to, "แนบเงิน (0)", name_of_field("money"), _box.draft.money, LONGEST, [this](const std::string& text) {
            _box.draft.money = text;
            if (_send) {
                _send->set_text(send_label(_box.draft));
            }
        });
    field.set_keyboard(Keyboard::NUMBER);
}

void MailWindow::add_sending(Column& body) {
    auto& row = body.add<Padding>(10.f, 6.f, 10.f, 8.f).add<Row>(8);
    auto& send = row.add(deeds.btn(
        send_label(_box.draft), "send letter", [this] { return _box.send(); }, BoxKind::MAIN, Sizes::TEXT,
        Sizes::BUTTON));
    send.set_share(1);
    _send = &send;
}

}  // namespace velkor
