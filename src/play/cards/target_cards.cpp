// Cards that are used on another piece of the bag, or on nothing but themselves.
#include "core/bag.h"
#include "core/notices.h"
#include "engine/base/text.h"
#include "items/item_db.h"
#include "play/cards/card_orders.h"
#include "play/cards/card_tables.h"
#include "play/cards/target_picker.h"
#include "windows/item_actions.h"
#include "windows/kept_cell.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

bool has_costume(const Value& record, const Item&) { return wears_costume(Id::from(at(record, "dis"))); }

Task<bool> lay(GameHost& game, std::string_view op, BagSpot card, BagSpot piece, Record more = {}) {
    game.part<CardOrders>().lay(op, card, piece, more);
    co_return true;
}

// ---- those that differ only in what they are for

struct TargetCard {
    std::string_view op, title, about;
    bool (*fits)(const Value& record, const Item& kind);
    std::string_view if_none;
};

constexpr TargetCard CLEANSER{"cleanser", "🧼 น้ำยาซักผ้า", "ล้างคอสตูมออกจากชุด (คอสตูมจะหายไป)", has_costume,
                              "ไม่มีชุดที่ใส่คอสตูมอยู่ในกระเป๋า"};
constexpr TargetCard DISJUNCTION{"disjunction", "🧴 ผงซักฟอกแยกชิ้นส่วน",
                                 "แยกคอสตูมออกจากชุด — ได้ทั้งชุดเดิมและคอสตูมคืน (ต้องมีช่องว่างในกระเป๋า)", has_costume,
                                 "ไม่มีชุดที่ใส่คอสตูมอยู่ในกระเป๋า"};
constexpr TargetCard WRAP{"wrap", "🎁 ห่อของขวัญ", "เลือกไอเทมที่จะห่อ — ผู้รับแกะห่อได้จากเมนูไอเทม",
                          [](const Value& record, const Item& kind) {
                              bool never = kind.type == Item::WRAPPING || kind.type == Item::WRAPPED ||
                                           kind.type == Item::PET_CARD;
                              return !never && !as_record(record).contains("tl");
                          },
                          "ไม่มีไอเทมที่ห่อได้"};
constexpr TargetCard KEY{"lockkey", "🗝 ไขกล่องลึกลับ", "เลือกกล่องลึกลับที่จะไข",
                         [](const Value&, const Item& kind) { return kind.type == Item::LOCKED_BOX; },
                         "ไม่มีกล่องลึกลับในกระเป๋า"};
constexpr TargetCard BATTERY{"battery", "🔋 ชาร์จแบตเตอรี่พาหนะ",
                             "เลือกพาหนะในกระเป๋าที่จะเติมแบต (ถ้าขี่อยู่ ให้ถอดพาหนะใส่กระเป๋าก่อน)",
                             [](const Value&, const Item& kind) { return kind.type == Item::VEHICLE; },
                             "ไม่มีพาหนะในกระเป๋า — ถอดพาหนะจากช่องสวมใส่ก่อน"};
constexpr TargetCard ORE{"tlGrind", "✨ แร่ตีบวกชั่วคราว",
                         "เลือกอาวุธหรือชุดในกระเป๋า — ค่าตีบวกจะขึ้นชั่วคราวตามเวลาของแร่ แล้วกลับเป็นค่าเดิม",
                         [](const Value&, const Item& kind) {
                             constexpr int HAT = 0, WEAPON = 5;
                             return kind.type == Item::GEAR && kind.suit >= HAT && kind.suit <= WEAPON;
                         },
                         "ไม่มีอาวุธ/ชุดในกระเป๋า — ถอดของที่สวมอยู่ใส่กระเป๋าก่อน"};

template <const TargetCard& HOW>
void use_on_another(GameHost& game, const BagSpot& card) {
    choose_target(game, {.title = std::string(HOW.title),
                         .card = card,
                         .about = std::string(HOW.about),
                         .fits = HOW.fits,
                         .if_none = std::string(HOW.if_none),
                         .use = [&game, card](BagSpot piece) { return lay(game, HOW.op, card, std::move(piece)); }});
}

const ItemUse ON_ANOTHER[]{{"x44:cleanser", use_on_another<CLEANSER>}, {"x44:disjunction", use_on_another<DISJUNCTION>},
                           {"x44:wrap", use_on_another<WRAP>},         {"x44:lockkey", use_on_another<KEY>},
                           {"x44:battery", use_on_another<BATTERY>},   {"x44:tench", use_on_another<ORE>}};

// ---- costumes

void lay_costume(GameHost& game, const BagSpot& costume) {
    if (!may_move(game, costume)) {
        return;
    }
    std::string_view name = item_db().name_of(costume.item().id);
    int suit = item_db().get_def(costume.item().id).suit;
    std::string what = suit_name(suit);
    auto fits = [suit](const Value& record, const Item& kind) {
        return kind.type == Item::GEAR && kind.suit == suit && !is_costume(kind.id) && !has_costume(record, kind);
    };
    auto use = [&game, costume](BagSpot garment) {
        return lay(game, "disguise", costume, std::move(garment), {{"cid", costume.item().id.pair()}});
    };
    choose_target(game, {.title = "👗 ใส่คอสตูม",
                         .card = costume,
                         .about = format("เลือก%sที่จะใส่คอสตูม %s ทับ — ค่าพลังของชุดเดิมยังอยู่ หน้าตาจะเปลี่ยนเป็นคอสตูม", what, name),
                         .fits = fits,
                         .if_none = format("ไม่มี%sที่ยังไม่ใส่คอสตูมในกระเป๋า — ถอดชุดที่สวมอยู่ใส่กระเป๋าก่อน", what),
                         .use = use});
}

const ItemAction COSTUME{ItemAction::COSTUME, "👗 ใส่คอสตูมลงบนชุด…",
                         [](GameHost&, const OwnedItem& item) {
                             return is_costume(item.id) && item_db().get_def(item.id).type == Item::GEAR;
                         },
                         lay_costume};

std::string_view name_of_costume(const OwnedItem& garment) { return item_db().name_of(garment.dis); }

void tell_of_costume(GameHost& game, const BagSpot& garment) {
    game.notices.say_sys(
        format("ชุดนี้ใส่คอสตูม %s อยู่ — ใช้ผงซักฟอกแยกชิ้นส่วนเพื่อแยกคืน หรือน้ำยาซักผ้าเพื่อล้างทิ้ง", name_of_costume(garment.item())));
}

const ItemAction WORN_COSTUME{
    ItemAction::CONTENT, "คอสตูม: ",    [](GameHost&, const OwnedItem& item) { return wears_costume(item.dis); },
    tell_of_costume,     BoxKind::BTN, name_of_costume};

// ---- those that need nothing else

void ask_and_use(GameHost& game, const BagSpot& card, std::string_view question, std::string_view op) {
    if (card) {
        game.winl.confirm(format(question, item_db().name_of(card.item().id)),
                          {{"ใช้เลย", [&game, card, op] { game.part<CardOrders>().use(op, card); }}});
    }
}

const ItemUse PRESS{"x44:expComp", [](GameHost& game, const BagSpot& card) {
                        ask_and_use(game, card, "ใช้ %s? EXP ปัจจุบันจะถูกบีบอัดเก็บเป็นแคปซูล", "expCompressor");
                    }};
const ItemUse CAPSULE{"x44:expCap", [](GameHost& game, const BagSpot& card) {
                          ask_and_use(game, card, "ใช้ %s? รับ EXP ในแคปซูลเข้าตัวละคร", "expCapsule");
                      }};

const ItemUse RENT_LOCKER{"storagecard18", [](GameHost& game, const BagSpot& card) {
                              constexpr int FIRST = 2, LAST = 4;
                              std::vector<Prompts::Choice> lockers;
                              for (int n = FIRST; n <= LAST; ++n) {
                                  lockers.push_back({format("ล็อกเกอร์ %d", n), [&game, card, n] {
                                                         game.part<CardOrders>().use("storageCard", card,
                                                                                     {{"st", n - 1}});
                                                     }});
                              }
                              game.winl.confirm("เช่าล็อกเกอร์ช่องไหน?", std::move(lockers));
                          }};

}  // namespace
}  // namespace velkor
