// Where items are worn, what using them does, and what merchants pay for them.
#include "items/item_db.h"

#include "engine/files/tables.h"

namespace velkor {
namespace {

// Things with a suit: clothes, weapons, jewellery.
constexpr std::array WEARABLE = {0, 34, 43, 60, 61};

enum Suit { WEAPON = 5, RING = 8, CHARM = 21 };

constexpr std::pair<int, Slot> SLOTS_BY_SUIT[] = {
    {0, Slot::HAT},   {1, Slot::TOP},           {2, Slot::TROUSERS},       {3, Slot::GLOVES},
    {4, Slot::SHOES}, {6, Slot::NECKLACE},      {7, Slot::BRACELET},       {11, Slot::VEHICLE},
    {19, Slot::BELT}, {20, Slot::LEFT_EARRING}, {22, Slot::RIGHT_EARRING},
};

Slot slot_of_suit(int suit) {
    auto found = std::ranges::find(SLOTS_BY_SUIT, suit, &std::pair<int, Slot>::first);
    return found == std::end(SLOTS_BY_SUIT) ? Slot::NONE : found->second;
}

// Of a pair, the one that is free; the first when both are.
Slot free_one(const Worn& worn, Slot first, Slot second) { return worn[first] && !worn[second] ? second : first; }

struct TypeUse {
    int type;
    std::string_view kind;
    std::string_view label;
};

constexpr TypeUse USES[] = {
    {2, "drug", "ใช้"},
    {3, "skill", "เรียนสกิล"},
    {4, "recall", "ใช้"},
    {11, "reset", "ใช้น้ำยา"},
    {12, "box", "เปิดกล่อง"},
    {13, "x44:cleanser", "ใช้กับชุด…"},
    {14, "loud", "ประกาศโทรโข่ง"},
    {15, "x44:fire", "จุดพลุ"},
    {16, "charcard", "ใช้"},
    {17, "invenline", "ใช้"},
    {18, "storagecard18", "เช่าล็อกเกอร์…"},
    {19, "storagecard", "ใช้"},
    {20, "premium", "ใช้"},
    {21, "pmarket", "เปิดร้านค้าส่วนตัว"},
    {22, "randombox", "เปิดกล่อง"},
    {23, "x44:disjunction", "ใช้กับชุด…"},
    {24, "look:hair", "ใช้การ์ดเปลี่ยนทรงผม"},
    {25, "look:face", "ใช้การ์ดเปลี่ยนหน้า"},
    {26, "qbox", "ใช้"},
    {28, "friendwarp", "ใช้ (วาร์ปไปหาเพื่อน)"},
    {31, "look:rename", "เปลี่ยนชื่อตัวละคร"},
    {32, "look:hairstyle", "เลือกทรงผมใหม่"},
    {33, "look:haircolor", "เลือกสีผมใหม่"},
    {35, "pet", "เรียก / เก็บสัตว์เลี้ยง"},
    {36, "petfeed", "ให้อาหารสัตว์เลี้ยง"},
    {37, "x44:petname", "ตั้งชื่อสัตว์เลี้ยง"},
    {38, "petcolor", "เปลี่ยนสีสัตว์เลี้ยง…"},
    {39, "petstyle", "เปลี่ยนลวดลายสัตว์เลี้ยง…"},
    {40, "petlearn", "เรียนสกิลสัตว์เลี้ยง"},
    {44, "remodel", "ใช้บัตรปรับเรท"},
    {46, "x44:battery", "ชาร์จพาหนะ…"},
    {49, "look:gender", "เปลี่ยนเพศ"},
    {50, "garbagecard", "เปิดถังขยะ"},
    {51, "teleport", "ใช้"},
    {52, "petskin", "เปลี่ยนโฉมสัตว์เลี้ยง"},
    {53, "look:facestyle", "เลือกหน้าใหม่"},
    {54, "taxi", "เรียกแท็กซี่"},
    {58, "lunchbox", "ใช้"},
    {59, "petdual", "ใช้บัตรสกิลคู่สัตว์เลี้ยง"},
    {62, "x44:vcolor", "เปลี่ยนสีพาหนะ…"},
    {63, "bikeboost", "ใช้"},
    {64, "reset", "ใช้น้ำยา"},
    {65, "x44:ccolor", "ย้อมสีชุด…"},
    {66, "postcard", "เปิดตู้ไปรษณีย์"},
    {67, "pointcard", "ใช้บัตร"},
    {68, "pointcard", "ใช้บัตร"},
    {69, "prodbook", "เรียนสูตรผลิต"},
    {70, "prodreset", "ล้างหมวดการผลิต…"},
    {71, "pmcard", "เปิดค้นหาร้านค้า"},
    {79, "lockbox", "เปิดกล่อง"},
    {80, "x44:lockkey", "ไขกล่อง…"},
    {81, "x44:wrap", "ห่อไอเทม…"},
    {82, "unwrap", "แกะห่อ"},
    {83, "x44:school", "เปลี่ยนสถาบัน"},
    {84, "x44:school", "เปลี่ยนสถาบัน"},
    {85, "x44:school", "เปลี่ยนสถาบัน"},
    {87, "x44:cstat", "ใส่สเตตัสให้ชุด…"},
    {88, "drug", "ใช้"},
    {89, "x44:csrel", "ลบสเตตัสชุด…"},
    {90, "expcard", "ใช้"},
    {91, "selbox", "เลือกรับของ"},
    {92, "x44:expComp", "บีบอัด EXP"},
    {93, "x44:expCap", "ใช้แคปซูล EXP"},
    {94, "x44:tench", "ใช้แร่ชั่วคราว…"},
};

constexpr std::string_view DIRECT[] = {
    "drug",     "lunchbox",  "skill",       "recall",  "teleport",  "box",     "randombox", "lockbox",    "unwrap",
    "charcard", "invenline", "storagecard", "premium", "bikeboost", "expcard", "qbox",      "friendwarp",
};

constexpr int FOR_POTION_SLOTS[] = {2, 88, 4, 51, 35};

constexpr int64_t MAY_BE_SOLD = 1;

template <class List, class What>
bool has(const List& list, const What& what) {
    return std::ranges::find(list, what) != std::ranges::end(list);
}

}  // namespace

Slot ItemDB::equip_slot(const Item& item, const Worn& worn) {
    if (!item) {
        return Slot::NONE;
    }
    if (item.type == Item::ARROWS || item.type == Item::CHARMS || item.type == Item::PELLETS) {
        return Slot::LEFT_HAND;
    }
    if (item.type == Item::VEHICLE) {
        return Slot::VEHICLE;
    }
    if (!has(WEARABLE, item.type)) {
        return Slot::NONE;
    }
    switch (item.suit) {
        case WEAPON:
            return (item.hand & 3) == 2 ? Slot::LEFT_HAND : Slot::RIGHT_HAND;
        case RING:
            return free_one(worn, Slot::LEFT_RING, Slot::RIGHT_RING);
        case CHARM:
            return free_one(worn, Slot::LEFT_CHARM, Slot::RIGHT_CHARM);
        default:
            return slot_of_suit(item.suit);
    }
}

Use ItemDB::use_kind(Id id, const Worn& worn) const {
    const Item& item = get_def(id);
    if (!item) {
        return {"drug", "ใช้"};
    }
    if (Slot slot = equip_slot(item, worn); slot != Slot::NONE) {
        return {"equip", "สวมใส่", slot};
    }
    auto use = std::ranges::find(USES, item.type, &TypeUse::type);
    return use == std::end(USES) ? Use() : Use{use->kind, use->label};
}

bool ItemDB::is_direct(std::string_view use_kind) { return has(DIRECT, use_kind); }

std::string_view ItemDB::filter_kind(Id id, const Worn& worn) const {
    std::string_view kind = use_kind(id, worn).kind;
    return kind == "drug" || kind == "equip" ? kind : "etc";
}

bool ItemDB::aq_ok(Id id) const {
    const Item& item = get_def(id);
    return item && has(FOR_POTION_SLOTS, item.type);
}

bool ItemDB::may_be_sold(Id id) const {
    if (id == Id{0, 0}) {
        return true;  // as messages say that there is no costume
    }
    auto flags = _flags.find(id);
    return flags == _flags.end() || (flags->second & MAY_BE_SOLD);
}

// A costume laid over a piece would be sold with it.
bool ItemDB::sale_ok(const OwnedItem& item) const { return may_be_sold(item.id) && may_be_sold(item.dis); }

int64_t ItemDB::sell_price(const OwnedItem& item, std::optional<double> tax) const {
    const Item& kind = get_def(item.id);
    if (!kind || kind.sell <= 0) {
        return 0;
    }
    int64_t base = kind.sell;
    if (kind.stacks()) {
        constexpr int64_t MOST = 1'000'000'000;
        int64_t unit = std::max<int64_t>(1, integer(tables().record("data/applynum.json"), item.id.key(), 1));
        base = kind.sell * std::clamp<int64_t>(item.n, 1, MOST) / unit;
    }
    return as_integer(double(base) * ((100 - tax.value_or(land_comm)) * 0.01));
}

}  // namespace velkor
