// A megaphone, which everybody on the server hears.
#include "core/answers.h"
#include "core/bag.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "engine/ui/text_area.h"
#include "play/cards/card_orders.h"
#include "service/replies.h"
#include "style/sizes.h"
#include "windows/choose_item.h"
#include "windows/form.h"
#include "windows/item_actions.h"
#include "windows/menu_entry.h"
#include "windows/used_up.h"
#include "windows/win_layer.h"

#include <memory>
#include <utility>

namespace velkor {
namespace {

constexpr uint32_t LONGEST = 90;

int64_t uses_left(const Bag& bag) {
    int64_t uses = 0;
    for (const BagSpot& spot : spots_of(bag, Item::LOUDSPEAKER)) {
        uses += std::max<int64_t>(spot.item().n, 1);
    }
    return uses;
}

// ---- the answer

using enum Answer::Way;

constexpr Answer SENT[] = {
    {1, CHAT, "📢 ส่งประกาศแล้ว"},
    {2, TOAST, "ไม่มีโทรโข่งในกระเป๋า"},
    {TOAST, "ส่งประกาศไม่สำเร็จ"},
};

struct LoudAnswers {
    explicit LoudAnswers(GameHost& game) {
        game.replies.x42.on(_life, "loud", [this, &game](const Value& m) {
            if (integer(m, "fb") == 1) {
                unheard.clear();
            }
            say(game.notices, SENT, integer(m, "fb"));
        });
        game.own_character.replaced.connect(_life, [this] { unheard.clear(); });
    }
    // What was sent and not accepted; nobody has to write it again.
    std::string unheard;
    Life _life;
};
const GamePart<LoudAnswers> MADE;

// ---- what is announced

// It comes first, since a phone's keyboard leaves little room.
void add_field(Column& body, const std::shared_ptr<std::string>& text) {
    constexpr float HEIGHT = 90;
    auto& field = body.add<TextArea>("พิมพ์ข้อความประกาศ…");
    field.name = "announcement";
    field.set_max_length(LONGEST);
    field.set_font_size(Sizes::TEXT);
    field.set_least_size({0, HEIGHT});
    field.set_text(*text);
    auto& counter = body.add(UiKit::label("", Sizes::LEAST, UiKit::DIM));
    auto count = [text, &counter](const std::string& written) {
        *text = written;
        counter.set_text(format("%d/%d", text_length(written), LONGEST));
    };
    count(*text);
    field.changed.connect(count);
}

// Whether the dialog stays.
bool announce(GameHost& game, const BagSpot& card, const std::string& written) {
    std::string text = replaced(replaced(trimmed(written), "\r", ""), "\n", " ");
    if (text.empty()) {
        game.notices.toast("พิมพ์ข้อความก่อน");
        return true;
    }
    if (!send_card(game, "loud", card, {{"text", text}})) {
        return true;  // with what was written
    }
    game.part<LoudAnswers>().unheard = text;
    return false;
}

void open(GameHost& game, const BagSpot& card) {
    auto text = std::make_shared<std::string>();
    if (!is_being_spent(game, card)) {
        *text = std::exchange(game.part<LoudAnswers>().unheard, "");
    }
    auto build = [&game, text](Column& body) {
        add_field(body, text);
        add_hero(body, "ข้อความจะแสดงถึงผู้เล่นทุกคนในเซิร์ฟเวอร์",
                 format("ใช้โทรโข่ง 1 ครั้งต่อข้อความ · มีอยู่ %d ครั้ง", uses_left(game.bag)));
    };
    game.winl.dialog({.name = "loudspeaker",
                      .title = "📢 ประกาศโทรโข่ง",
                      .build = build,
                      .buttons = {{"📢 ประกาศ", [&game, card, text] { return announce(game, card, *text); }}}});
}

const ItemUse CARD{"loud", open};
const MenuEntry ENTRY{"LOUD", [](GameHost& game) {
                          std::vector<BagSpot> cards = spots_of(game.bag, Item::LOUDSPEAKER);
                          if (cards.empty()) {
                              return game.notices.toast("ต้องมีโทรโข่งในกระเป๋า");
                          }
                          open(game, cards.front());
                      }};

}  // namespace
}  // namespace velkor
