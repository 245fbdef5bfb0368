// Every card that can be used, the market of the players, and the windows about clubs, friends and others: each with
// what the server would have told by then. It judges nothing.
#include "core/bag.h"
#include "core/current_world.h"
#include "core/own_character.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/net/dispatcher.h"
#include "engine/ui/label.h"
#include "engine/ui/ui.h"
#include "harness/fresh_hand.h"
#include "harness/scenes/cards_stages.h"
#include "harness/scenes/fed_scene.h"
#include "harness/snap.h"
#include "hud/hud_actions.h"
#include "items/item_db.h"
#include "play/cards/card_tables.h"
#include "play/clubs/club_dialog.h"
#include "play/company/equipment_view.h"
#include "play/pets/pet_care.h"
#include "windows/item_actions.h"
#include "windows/win_layer.h"
#include "world/world.h"

#include <algorithm>
#include <array>

namespace velkor {
namespace {

constexpr std::array WANTED{11, 64, 91, 67, 14, 54, 71, 13, 81, 80, 46, 83, 92, 15, 65,
                            62, 37, 94, 87, 89, 59, 39, 38, 36, 18, 79, 45, 12, 35};
// They lie in the bag, but aren't used.
constexpr std::array LEFT_ALONE{Item::LOCKED_BOX, Item::VEHICLE, Item::PET_CARD, Item::BOX};
// They are used on another piece.
constexpr std::array WITH_TARGET{89, Item::RENT_CARD, 13, 94};

constexpr int COLUMNS = 6, ROW_OF_CLOTHES = 6;
constexpr int64_t FRIEND = 201, CLUB = 5, ENEMY = 9;
constexpr BagCell IN_COSTUME{.y = ROW_OF_CLOTHES, .x = 2};

template <size_t N>
bool is_among(const std::array<int, N>& types, int type) {
    return std::ranges::find(types, type) != types.end();
}

// None when the table has nothing of that type that can be shown.
Id first_of(int type) {
    bool needs_content = type == Item::CHOICE_BOX || type == Item::BOX;
    for (const Item& item : item_db().all()) {
        if (item.type == type && (!needs_content || !card_extra("box", item.id).is_null())) {
            return item.id;
        }
    }
    return {};
}

// Something to wear where the costume is worn.
Id garment_for(Id costume) {
    const Item& worn_as = item_db().get_def(costume);
    int suit = worn_as ? worn_as.suit : 1;
    for (const Item& item : item_db().all()) {
        if (item.type == Item::GEAR && item.suit == suit && !is_costume(item.id)) {
            return item.id;
        }
    }
    return {};
}

Id first_costume() {
    for (const Item& item : item_db().all()) {
        if (is_costume(item.id)) {
            return item.id;
        }
    }
    return {};
}

class CardsScene : FedScene {
public:
    explicit CardsScene(App& a) : FedScene(a, "cd_") {}

    Task<> all() {
        fill_bag();
        become_owner();
        co_await settle(10);
        co_await cards();
        co_await rented_stats();
        co_await market();
        co_await pet_and_boxes();
        co_await club();
        co_await friends();
        co_await others();
        app.winl.close();
    }

private:
    // ---- what the player has

    void fill_bag() {
        List items;
        for (int type : WANTED) {
            Id id = first_of(type);
            if (!id) {
                log_info(format("CARDS no item type %d", type));
                continue;
            }
            int cell = int(_cards.size());
            _cards.push_back({id, {.y = cell / COLUMNS, .x = cell % COLUMNS}});
            items.push_back({{"x", cell % COLUMNS}, {"y", cell / COLUMNS}, {"id", id.pair()}, {"n", 3}});
        }
        Id costume = first_costume(), garment = garment_for(costume);
        Record plain{{"x", 1}, {"y", ROW_OF_CLOTHES}, {"id", garment.pair()}, {"n", 1}, {"dmg", 3}};
        Record dressed = plain;
        set(dressed, "x", 2);
        set(dressed, "dis", costume.pair());
        set(dressed, "cs", Value{{"l", {{9, 30}}}});
        items.push_back({{"x", 0}, {"y", ROW_OF_CLOTHES}, {"id", costume.pair()}, {"n", 1}});
        items.push_back(std::move(plain));
        items.push_back(std::move(dressed));
        feed({{"t", "inven"}, {"list", std::move(items)}});
    }

    void become_owner() {
        constexpr int64_t PET = 77;
        constexpr BagCell PET_CARD{.y = 4, .x = 3};
        own("stats", {40, 30, 20, 10, 5, 15});
        own("puton", {{"1", {51, 4}}, {"13", {1, 1}}});
        call_pet(PET, {}, {{"style", 0}, {"maxSlot", 1}});
        app.part<PetCare>().card = BagSpot(app.bag, PET_CARD);
    }

    // ---- cards

    Task<> cards() {
        int n = 0;
        for (const Card& card : _cards) {
            int type = item_db().get_def(card.id).type;
            if (is_among(LEFT_ALONE, type)) {
                continue;
            }
            use_item(app, BagSpot(app.bag, card.cell));
            co_await picture(format("%02d_t%d", n, type));
            log_info(
                format("CARD t=%d kind=%s pop=%s", type, item_db().use_kind(card.id, {}).kind, app.winl.is_open()));
            if (is_among(WITH_TARGET, type) && app.winl.is_open()) {
                choose_target();
                co_await picture(format("%02d_t%db", n, type), 6);
            }
            app.winl.close();
            ++n;
        }
    }

    // The first piece that has a grade or a costume.
    static void choose_target() {
        for (Button* button : Ui::main().root().all<Button>()) {
            for (const Label* label : button->all<Label>()) {
                if (contains(label->text(), "+") || contains(label->text(), "👗")) {
                    button->pressed();
                    return;
                }
            }
        }
    }

    // Only a garment without any can be lent stats.
    Task<> rented_stats() {
        auto card =
            std::ranges::find(_cards, Item::RENT_CARD, [](const Card& one) { return item_db().get_def(one.id).type; });
        if (card == _cards.end()) {
            co_return;
        }
        Record garment = record(app.bag.inv, IN_COSTUME.key());
        garment.erase("cs");
        feed({{"t", "invadd"}, {"item", std::move(garment)}});
        use_item(app, BagSpot(app.bag, card->cell));
        co_await press("target " + IN_COSTUME.key());
        co_await press("ยืนยัน");
        co_await picture("cswin");
        app.winl.close();
    }

    // ---- what can be bought

    Task<> market() {
        constexpr int OFFERS = 3;
        feed("x42", "pmCard", {{"fb", 1}});
        app.hud_actions.open("PMSEARCH");
        feed("x42", "pmTotal", {{"n", OFFERS}});
        feed("x42", "pmNum", {{"n", OFFERS}});
        for (int i = 0; i < OFFERS; ++i) {
            feed("x42", "pmItem",
                 {{"guid", i},
                  {"id", _cards[size_t(i)].id.pair()},
                  {"n", 5},
                  {"price", 1000 * (i + 1)},
                  {"sellType", 1},
                  {"name", format("ร้านลมทอง%d", i + 1)},
                  {"map", 2}});
        }
        feed("x42", "pmEnd", {});
        co_await picture("pm");
        co_await press("offer 0");
        co_await picture("pmbuy");
        app.winl.close();
    }

    Task<> pet_and_boxes() {
        app.hud_actions.open("PET");
        co_await picture("petwin");
        look_into_box();
        co_await picture("boxview");
        app.winl.close();

        app.hud_actions.open("REBUY");
        feed("x45", "rebuyList",
             {{"list",
               {{{"key", 1}, {"id", _cards[0].id.pair()}, {"price", 500}, {"turn", 2}},
                {{"key", 2}, {"id", _cards[1].id.pair()}, {"price", 99999999}}}}});
        co_await picture("rebuy");
        app.winl.close();
    }

    void look_into_box() {
        for (const Card& card : _cards) {
            for (const ItemAction* action : ItemAction::of(app, app.bag.item(card.cell))) {
                if (action->place == ItemAction::CONTENT) {
                    action->deed(app, BagSpot(app.bag, card.cell));
                    return;
                }
            }
        }
    }

    // ---- others

    Task<> club() {
        constexpr int64_t HOUR = 3600;
        auto start = int64_t(unix_time());
        feed({{"t", "club"},
              {"id", CLUB},
              {"name", "ว่าวลม"},
              {"master", SELF},
              {"masterName", "ทดสอบ"},
              {"rank", 2},
              {"notice", "คืนนี้สองทุ่มเจอกันที่ลานโคม"}});
        feed({{"t", "clubMembers"},
              {"list",
               {{{"db", SELF}, {"name", "ทดสอบ"}, {"lv", 50}, {"online", true}, {"map", {1, 0}}, {"ch", 0}},
                {{"db", 102}, {"name", "ใบเตย"}, {"lv", 44}, {"online", true}, {"map", {1, 0}}, {"ch", 0}}}}});
        feed("x43", "lobbyBattle",
             {{"list",
               {{{"club", ENEMY},
                 {"name", "เสือภูเขา"},
                 {"start", start},
                 {"end", start + 25 * HOUR},
                 {"kill", 3},
                 {"death", 1},
                 {"ally", 0}}}}});
        for (const char* tab : {"info", "war"}) {
            app.part<ClubDialog>().open(tab);
            co_await picture(format("club_%s", tab));
        }
        feed("x43", "battleAsk", {{"club", "เสือภูเขา"}, {"name", "เสือภูเขา"}, {"min", 90}, {"db", 7}, {"ally", 0}});
        co_await picture("club_ask");
        app.winl.leave_world();  // which takes the question along
    }

    Task<> friends() {
        feed({{"t", "friends"},
              {"list",
               {{{"name", "สายฝน"}, {"db", FRIEND}, {"online", true}, {"lv", 70}, {"group", 1}, {"map", {1, 0}}},
                {{"name", "น้ำค้าง"}, {"db", 202}, {"online", true}, {"lv", 33}, {"map", {1, 0}}}}}});
        feed("x43", "fg", {{"n", 1}, {"name", "เพื่อนเก่า"}});
        app.hud_actions.open("MENU_FRIEND_BUTTON");
        co_await picture("friend");
        app.winl.close();

        feed("x43", "gcSync",
             {{"key", SELF}, {"list", {{{"db", SELF}, {"name", "ทดสอบ"}}, {{"db", FRIEND}, {"name", "สายฝน"}}}}});
        feed("x43", "gcMsg", {{"key", SELF}, {"db", FRIEND}, {"text", "คืนนี้ไปลานโคมกันไหม"}});
        feed("x43", "gcMsg", {{"key", SELF}, {"db", SELF}, {"text", "ไปสิ เจอกันสองทุ่ม"}});
        co_await picture("gchat");
        app.winl.close();
    }

    Task<> others() {
        constexpr std::string_view NAME = "สายลม";
        app.hud_actions.open("MSEARCH");
        FreshHand hand(app);
        co_await hand.type("player name", "สาย");
        co_await hand.press("ค้นหา");
        feed("x43", "msRow", {{"name", NAME}, {"lv", 61}});
        feed("x43", "msRow", {{"name", "สายธาร"}, {"lv", 18}});
        feed("x43", "msInfo",
             {{"name", NAME},
              {"lv", 61},
              {"cls", 256},
              {"school", 1},
              {"club", "ว่าวลม"},
              {"title", "นักเดินทาง"},
              {"party", true}});
        feed("x43", "msPos", {{"name", NAME}, {"map", 2}});
        co_await picture("msearch");

        app.part<EquipmentView>().refer(std::string(NAME), 0);
        feed("x43", "referPuton",
             {{"name", NAME},
              {"list",
               {{{"slot", 1}, {"id", {51, 4}}, {"def", 5}},
                {{"slot", 2}, {"id", {54, 4}}},
                {{"slot", 5}, {"id", {0, 1}}, {"dmg", 7}}}}});
        feed("x43", "referInfo",
             {{"name", NAME},
              {"lv", 61},
              {"cls", 1},
              {"school", 1},
              {"atk", 420},
              {"def", 180},
              {"hp", 3200},
              {"mp", 900},
              {"sp", 400},
              {"stats", {60, 40, 10, 35, 5, 20}},
              {"crit", 0.12},
              {"move", 1.1},
              {"hair", 1},
              {"face", 1}});
        co_await picture("refer", 30);
    }

    struct Card {
        Id id;
        BagCell cell;
    };

    std::vector<Card> _cards;  // in the order of the bag
};

}  // namespace

Task<> cards_stage(App& app) {
    CardsScene scene(app);
    co_await scene.all();
}

}  // namespace velkor
