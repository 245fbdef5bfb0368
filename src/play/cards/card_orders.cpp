#include "play/cards/card_orders.h"

#include "core/answers.h"
#include "core/bag.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/patience.h"
#include "engine/base/text.h"
#include "service/net.h"
#include "service/replies.h"
#include "windows/game_deed.h"
#include "windows/kept_cell.h"
#include "windows/used_up.h"

#include <algorithm>

namespace velkor {
namespace {

using enum Answer::Way;

constexpr Answer DISGUISE[] = {
    {1, LINE, "ใส่คอสตูมแล้ว"},         {2, TOAST, "ไม่พบไอเทม"},         {3, TOAST, "ไอเทมนี้ไม่ใช่คอสตูม"},
    {4, TOAST, "ใส่ได้เฉพาะชุด/อาวุธ"},  {5, TOAST, "ชนิดชุดไม่ตรงกับคอสตูม"}, {6, TOAST, "ชุดนี้มีคอสตูมอยู่แล้ว"},
    {7, TOAST, "ไอเทมซ้อนกองใส่ไม่ได้"}, {10, TOAST, "ใส่คอสตูมกับชุดนี้ไม่ได้"}, {TOAST, "ใส่คอสตูมไม่สำเร็จ (%d)"},
};

constexpr Answer CLEANSER[] = {
    {1, LINE, "ล้างคอสตูมออกแล้ว"}, {2, TOAST, "ไม่พบไอเทม"},         {3, TOAST, "ไม่ใช่น้ำยาซักผ้า"},
    {4, TOAST, "ชุดนี้ไม่มีคอสตูม"},   {TOAST, "ล้างคอสตูมไม่สำเร็จ (%d)"},
};

constexpr Answer DISJUNCTION[] = {
    {1, LINE, "แยกคอสตูมออกแล้ว"}, {2, TOAST, "ไอเทมไม่ถูกต้อง"},      {3, TOAST, "กระเป๋าเต็ม"},
    {4, TOAST, "ชุดนี้ไม่มีคอสตูม"},   {TOAST, "แยกคอสตูมไม่สำเร็จ (%d)"},
};

constexpr Answer WRAP[] = {
    {1, LINE, "ห่อของขวัญแล้ว 🎁"},
    {2, TOAST, "ไอเทมนี้ห่อไม่ได้"},
    {0, TOAST, "ห่อไม่สำเร็จ"},
    {TOAST, "ห่อไม่สำเร็จ (%d)"},
};

constexpr Answer UNWRAP[] = {
    {1, LINE, "แกะห่อแล้ว"},
    {0, TOAST, "แกะห่อไม่สำเร็จ"},
    {TOAST, "แกะห่อไม่สำเร็จ (%d)"},
};

constexpr Answer LOCKBOX[] = {
    {1, LINE, "ไขกล่องแล้ว — เปิดกล่องได้เลย"},
    {2, TOAST, "กล่องนี้ไขแล้ว"},
    {3, TOAST, "กุญแจไม่ตรงกับกล่อง"},
    {4, TOAST, "กุญแจหมดอายุ"},
    {6, LINE, "เปิดกล่องแล้ว 🎉"},
    {7, TOAST, "กระเป๋าเต็ม"},
    {8, TOAST, "ต้องไขกุญแจก่อนเปิดกล่อง"},
    {9, TOAST, "กุญแจไม่พอ"},
    {TOAST, "กล่องลึกลับ: ไม่สำเร็จ (%d)"},
};

constexpr Answer BATTERY[] = {
    {0, LINE, "เติมแบตพาหนะแล้ว 🔋"},   {2, TOAST, "แบตเตอรี่ใช้ไม่ได้"},   {3, TOAST, "ไอเทมนี้ไม่ใช่พาหนะ"},
    {6, TOAST, "แบตไม่ตรงกับชนิดพาหนะ"}, {TOAST, "เติมแบตไม่สำเร็จ (%d)"},
};

constexpr Answer SCHOOL[] = {
    {1, LINE, "เปลี่ยนสถาบันแล้ว"},    {2, TOAST, "ไม่พบบัตร"},
    {3, TOAST, "บัตรไม่ถูกต้อง"},      {4, TOAST, "ใช้ในแผนที่นี้ไม่ได้ (ไปที่เมือง)"},
    {5, TOAST, "ใช้ไม่ได้"},          {6, TOAST, "อยู่สถาบันนี้อยู่แล้ว"},
    {7, TOAST, "ต้องออกจากคลับก่อน"}, {TOAST, "เปลี่ยนสถาบันไม่สำเร็จ (%d)"},
};

constexpr Answer FIRECRACKER[] = {
    {1, LINE, "🎆 จุดพลุแล้ว!"},
    {2, TOAST, "ไม่พบพลุ"},
    {TOAST, "จุดพลุไม่สำเร็จ (%d)"},
};

constexpr Answer COSTUME_COLOR[] = {
    {1, LINE, "ย้อมสีชุดแล้ว 🎨"},      {2, TOAST, "ไม่พบบัตร"},          {3, TOAST, "ชุดนี้ย้อมสีไม่ได้"},
    {4, TOAST, "อาชีพนี้ย้อมสีชุดนี้ไม่ได้"}, {5, TOAST, "เพิ่งย้อมสีไป รอสักครู่"}, {6, TOAST, "สีสด/มืดเกินไป ลองเลือกสีกลาง ๆ"},
    {TOAST, "ย้อมสีไม่สำเร็จ (%d)"},
};

constexpr Answer VEHICLE_COLOR[] = {
    {1, LINE, "เปลี่ยนสีพาหนะแล้ว 🎨"},   {2, TOAST, "ไม่พบบัตร"},
    {3, TOAST, "พาหนะนี้เปลี่ยนสีไม่ได้"},   {4, TOAST, "ใช้ไม่ได้"},
    {5, TOAST, "เพิ่งเปลี่ยนสีไป รอสักครู่"}, {TOAST, "เปลี่ยนสีพาหนะไม่สำเร็จ (%d)"},
};

constexpr Answer EXP_CAPSULE[] = {
    {1, LINE, "รับ EXP จากแคปซูลแล้ว ✨"},      {2, TOAST, "ไม่พบแคปซูล"},        {3, TOAST, "ไอเทมไม่ถูกต้อง"},
    {4, TOAST, "ใช้ไม่ได้ (เลเวลสูงสุด/เงื่อนไข)"}, {TOAST, "ใช้แคปซูลไม่สำเร็จ (%d)"},
};

constexpr Answer EXP_COMPRESSOR[] = {
    {1, LINE, "บีบอัด EXP เป็นแคปซูลแล้ว"}, {2, TOAST, "ไม่พบไอเทม"}, {3, TOAST, "ไอเทมไม่ถูกต้อง"},
    {4, TOAST, "EXP ไม่พอบีบอัด"},        {5, TOAST, "ใช้ไม่ได้"},    {TOAST, "บีบอัด EXP ไม่สำเร็จ (%d)"},
};

constexpr Answer STORAGE_CARD[] = {
    {1, LINE, "เช่าล็อกเกอร์แล้ว 🗄"},
    {2, TOAST, "ไม่พบบัตร"},
    {3, TOAST, "หมายเลขล็อกเกอร์ไม่ถูกต้อง"},
    {TOAST, "เช่าล็อกเกอร์ไม่สำเร็จ (%d)"},
};

constexpr Answer RENT_STATS[] = {
    {1, LINE, "ใส่สเตตัสให้ชุดแล้ว 🎽"},        {2, TOAST, "ไม่พบไอเทม"},
    {3, TOAST, "ใช้สำหรับชุดแฟชั่นเท่านั้น"},      {4, TOAST, "ชุดมีวันหมดอายุน้อยกว่าบัตรเช่าสเตตัส"},
    {5, TOAST, "ใช้กับไอเทมนี้ไม่ได้"},          {6, TOAST, "ชุดนี้มีสเตตัสอยู่แล้ว"},
    {7, TOAST, "การเช่าสเตตัสล้มเหลว"},       {8, SILENT},
    {9, TOAST, "บัตรเช่าสเตตัสใบนี้หมดอายุแล้ว"}, {TOAST, "ใส่สเตตัสไม่สำเร็จ (%d)"},
};

constexpr Answer RELEASE_STATS[] = {
    {1, LINE, "ลบสเตตัสชุดเรียบร้อย"},
    {3, TOAST, "ชุดนี้ยังไม่มีสเตตัสเช่า"},
    {TOAST, "ลบสเตตัสไม่สำเร็จ (%d)"},
};

constexpr Answer ORE[] = {
    {1, LINE, "ตีบวกชั่วคราวสำเร็จ ✨"},        {2, TOAST, "ไม่พบไอเทม"},         {3, TOAST, "ใช้กับไอเทมนี้ไม่ได้"},
    {4, TOAST, "ไอเทมนี้มีค่าตีบวกชั่วคราวอยู่แล้ว"}, {5, TOAST, "ค่าตีบวกสูงเกินกว่าแร่นี้"}, {6, TOAST, "หมดเวลาตีบวกชั่วคราว"},
    {TOAST, "ตีบวกชั่วคราวไม่สำเร็จ (%d)"},
};

struct Kind {
    const char* name;
    Answers answers;
};
constexpr Kind KINDS[] = {
    {"disguise", DISGUISE},
    {"cleanser", CLEANSER},
    {"disjunction", DISJUNCTION},
    {"wrap", WRAP},
    {"unwrap", UNWRAP},
    {"lockbox", LOCKBOX},
    {"battery", BATTERY},
    {"school", SCHOOL},
    {"firecracker", FIRECRACKER},
    {"costumeColor", COSTUME_COLOR},
    {"vehColor", VEHICLE_COLOR},
    {"expCapsule", EXP_CAPSULE},
    {"expCompressor", EXP_COMPRESSOR},
    {"storageCard", STORAGE_CARD},
    {"cstat", RENT_STATS},
    {"csrel", RELEASE_STATS},
    {"tlGrind", ORE},
};

const GamePart<CardOrders> MADE;

}  // namespace

CardOrders::CardOrders(GameHost& game) : _game(game) {
    net().ended.connect(_life, [this] { _orders.clear(); });
    for (const Kind& kind : KINDS) {
        game.replies.x44.on(_life, kind.name, [this, answers = kind.answers](const Value& m) {
            say(_game.notices, answers, integer(m, "fb"));
            take(m);
        });
    }
    for (const CardAnswer* one : CardAnswer::all()) {
        game.replies.x42.on(_life, one->op, [&game, answers = one->answers](const Value& m) {
            say(game.notices, answers, integer(m, "fb"));
        });
    }
}

// ---- commands

bool CardOrders::missing() {
    say_card_is_gone(_game);
    return false;
}

bool CardOrders::lay(std::string_view op, const BagSpot& card, const BagSpot& piece, const Record& more) {
    std::optional<BagCell> from = card.cell(), to = piece.cell();
    if (!from || !to) {
        return missing();
    }
    if (!may_move(_game, piece)) {
        return false;
    }
    Record command{{"x", to->x}, {"y", to->y}, {"hx", from->x}, {"hy", from->y}};
    return send(op, card, with(std::move(command), more), piece);
}

bool CardOrders::use(std::string_view op, const BagSpot& card, const Record& more) {
    std::optional<BagCell> cell = card.cell();
    if (!cell) {
        return missing();
    }
    return send(op, card, with({{"x", cell->x}, {"y", cell->y}}, more));
}

bool CardOrders::send(std::string_view op, const BagSpot& card, Record command, const BagSpot& piece) {
    Record whole = with({{"c", "x44"}, {"op", op}}, command);
    if (!spend(_game, card, whole, format("x44/%s", op == "lockkey" ? "lockbox" : op))) {
        return false;
    }
    // What comes now is about the new kind, or comes too late.
    std::erase_if(_orders, [op](const Order& order) { return order.answered || text(order.command, "op") != op; });
    _orders.push_back({std::move(whole), piece, awake_time()});
    return true;
}

// ---- answers

// They don't say what they are about, but come in the order of the commands. One that never comes is waited for so
// long.
std::optional<CardOrders::Order> CardOrders::order_of(std::string_view kind) {
    constexpr double PATIENCE = 10;
    while (_orders.size() > 1 && (_orders.front().answered || awake_time() - _orders.front().sent > PATIENCE)) {
        _orders.pop_front();
    }
    if (_orders.empty() || text(_orders.front().command, "op") != kind) {
        return std::nullopt;
    }
    _orders.front().answered = true;
    return _orders.front();
}

void CardOrders::take(const Value& m) {
    constexpr int64_t DONE = 1;
    std::optional<Order> order = order_of(text(m, "k"));
    if (order && integer(m, "fb") == DONE) {
        change_piece(*order);
        change_school(*order);
    }
}

// The server doesn't send the piece again.
void CardOrders::change_piece(const Order& order) {
    std::string_view op = text(order.command, "op");
    std::optional<BagCell> cell = order.piece.cell();
    if (!cell) {
        return;
    }
    Record item = record(_game.bag.inv, cell->key());
    if (op == "disguise") {
        set(item, "dis", at(order.command, "cid"));
    } else if (op == "cleanser" || op == "disjunction") {
        // With the time that it had: the next costume has another.
        for (std::string_view key : {"dis", "td", "pd"}) {
            remove(item, key);
        }
    } else if (op == "csrel") {
        remove(item, "cs");
    } else if (op == "cstat") {
        return _life.start(know_rent(_game, order.piece, at(order.command, "inv")));
    } else {
        return;
    }
    set(_game.bag.inv, cell->key(), std::move(item));
    _game.bag.changed();
}

// The server may tell more about it, such as when it ends. If it doesn't, the stats could never be removed.
Task<> CardOrders::know_rent(GameHost& game, BagSpot garment, Value stats) {
    co_await seconds(2);
    std::optional<BagCell> cell = garment.cell();
    if (!cell) {
        co_return;
    }
    Record item = record(game.bag.inv, cell->key());
    if (at(item, "cs").is_null()) {
        set(item, "cs", {{"l", std::move(stats)}});
        set(game.bag.inv, cell->key(), std::move(item));
        game.bag.changed();
    }
}

void CardOrders::change_school(const Order& order) {
    if (text(order.command, "op") == "school") {
        _game.own_character.write({{"school", at(order.command, "school")}});
    }
}

bool send_card(GameHost& game, std::string_view op, const BagSpot& card, const Record& more) {
    std::optional<BagCell> cell = card.cell();
    if (!cell) {
        say_card_is_gone(game);
        return false;
    }
    Record command = with({{"c", "x42"}, {"op", op}, {"x", cell->x}, {"y", cell->y}}, more);
    return spend(game, card, std::move(command), format("x42/%s", op));
}

}  // namespace velkor
