// What runs second when no scene was asked for: the windows of the game, each with what the server would
// have told by then.
#include "core/bag.h"
#include "core/bag_sort.h"
#include "core/current_world.h"
#include "core/own_character.h"
#include "core/service_answers.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/files/tables.h"
#include "harness/scenes/fed_scene.h"
#include "harness/shot_test.h"
#include "hud/chat.h"
#include "hud/hud_actions.h"
#include "items/item_db.h"
#include "play/bag/locker.h"
#include "play/bag/split.h"
#include "play/bot/bot_window.h"
#include "play/character/char_window.h"
#include "play/villagers/shop_window.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/world.h"

namespace velkor {
namespace {

constexpr int64_t FRIEND = 9001, OTHER_FRIEND = 9002;

class WindowTour : FedScene {
public:
    explicit WindowTour(App& a) : FedScene(a, "") {}

    Task<> all() {
        co_await own_things();
        co_await villagers();
        co_await order_in_the_bag();
        co_await quests();
        co_await skills();
        co_await locker();
        co_await company();
        co_await menu_and_settings();
        co_await club_and_mail();
        co_await markets();
    }

private:
    // ---- the own character

    void become_rich() {
        List potions{{{"act", 2}, {"item", {1, 18}}}, nullptr, nullptr, nullptr, nullptr, nullptr};
        app.own_character.write({{"money", 1234567},
                                 {"statPoint", 7},
                                 {"stats", {10, 5, 3, 8, 0, 6}},
                                 {"invLine", 2},
                                 {"atk", 120},
                                 {"def", 45},
                                 {"actionQuick", std::move(potions)}});
        feed({{"t", "inven"},
              {"list",
               {{{"x", 0}, {"y", 0}, {"id", {1, 18}}, {"n", 37}},
                {{"x", 1}, {"y", 0}, {"id", {0, 14}}, {"n", 1}, {"dmg", 4}},
                {{"x", 2}, {"y", 0}, {"id", {2, 1}}, {"n", 5}},
                {{"x", 3}, {"y", 0}, {"id", {51, 4}}, {"n", 1}, {"def", 2}},
                {{"x", 4}, {"y", 0}, {"id", {1, 20}}, {"n", 99}},
                {{"x", 5}, {"y", 0}, {"id", {30, 1}}, {"n", 1}, {"ro", {{1, 5}, {2, 3}}}}}}});
    }

    Task<> own_things() {
        become_rich();
        co_await picture("hud2", 3);
        app.hud_actions.open("MENU_INVENTORY_BUTTON");
        co_await choose(0);
        co_await picture("inv");
        for (const char* tab : {CharWindow::EQUIPMENT, CharWindow::STATS}) {
            app.part<CharWindow>().mc_open(tab);
            co_await picture(tab);
        }
    }

    Task<> villagers() {
        constexpr size_t WHOM = 5;
        const Record& all = record(tables().record("data/npctalk.json"), "crow");
        app.winl.close();
        if (all.size() > WHOM) {
            app.now.npc_near = &world().actors.make_actor(Actor::NPC, 77);
            app.now.npc_near->cid = (all.begin() + WHOM)->key();
            app.service_answers.talk_open(Id::from_key(app.now.npc_near->cid));
        }
        co_await picture("talk");
        app.part<ShopWindow>().shop_open({nullptr, {8, 2}});
        co_await choose(2);
        co_await picture("shop");
        co_await show("MENU_LARGEMAP_BUTTON", "bigmap");
    }

    // ---- the bag

    Task<> order_in_the_bag() {
        Bag& bag = app.bag;
        size_t before = bag.inv.size();
        app.winl.close();
        app.hud_actions.open("MENU_INVENTORY_BUTTON");
        BagSort::Plan plan = app.bag_sort.plan();
        app.bag_sort.sort();
        log_info(format("SORT plan moves %d pile %s", plan.moves.size(), plan.pile));
        feed({{"t", "invSortEnd"}, {"n", 0}, {"pile", true}});
        std::string cells;
        for (const auto& [cell, item] : bag.inv) {
            cells.append(cell).append(" ");
        }
        log_info(format("SORT after %sbefore %d now %d", cells, before, bag.inv.size()));
        co_await picture("sorted");

        Life question;
        for (const Bag::Lying& lying : bag.in_order()) {
            if (lying.item.n > 1 && item_db().get_def(lying.item.id).stacks()) {
                question.start(ask(app.winl, lying.item));
                break;
            }
        }
        co_await picture("split", 6);
        app.winl.close();
    }
    static Task<> ask(WinLayer& winl, OwnedItem stack) { co_await ask_split(winl, std::move(stack)); }

    Task<> quests() {
        feed({{"t", "questProg"}, {"qid", 0}, {"step", 0}, {"prog", {{"mobN", 0}}}});
        feed({{"t", "questProg"}, {"qid", 3}, {"step", 0}, {"prog", {{"mobN", 2}}}});
        feed({{"t", "questCount"}, {"qid", 3}, {"kind", "mob"}, {"n", 4}});
        feed({{"t", "questFlag"}, {"qid", 0}, {"kind", "talk"}, {"on", true}});
        feed({{"t", "questEnd"}, {"qid", 1}});
        feed({{"t", "questStartFb"}, {"fb", 0}});
        co_await picture("qhelp");
        app.hud_actions.open("MENU_QUEST_BUTTON");
        co_await press("quest 3");
        co_await picture("quest");
    }

    Task<> skills() {
        app.own_character.write({{"skillPoint", 6}, {"level", 30}, {"cls", 1}});
        feed({{"t", "skills"}, {"list", {{0, 0, 2}, {0, 1, 0}}}});
        app.part<CharWindow>().mc_open(CharWindow::SKILLS);
        co_await picture("sktree");
        co_await press("about 0,0");
        co_await picture("skinfo", 6);
        app.winl.close();
    }

    Task<> locker() {
        constexpr int64_t KEEPER = 5;
        app.part<Locker>().open(KEEPER);
        feed({{"t", "storage"}, {"ch", 0}, {"money", 50000}, {"page", 0}, {"pages", 2}});
        feed({{"t", "storageItem"}, {"ch", 0}, {"item", {{"x", 0}, {"y", 0}, {"id", {1, 18}}, {"n", 20}}}});
        feed({{"t", "storageItem"}, {"ch", 0}, {"item", {{"x", 1}, {"y", 0}, {"id", {0, 4}}, {"n", 1}, {"dmg", 3}}}});
        co_await picture("locker");
        app.winl.close();
    }

    // ---- others

    Task<> company() {
        feed({{"t", "party"},
              {"pid", 77},
              {"master", gaea()},
              {"opt", {1, 1, 1}},
              {"members",
               {{{"gaea", gaea()}, {"name", "ทดสอบ"}, {"lv", 30}, {"hp", {310, 400}}},
                {{"gaea", FRIEND}, {"name", "สายฝน"}, {"lv", 28}, {"hp", {900, 900}}},
                {{"gaea", OTHER_FRIEND}, {"name", "น้ำค้าง"}, {"lv", 31}, {"hp", {700, 700}}}}}});
        feed({{"t", "partyHp"}, {"gaea", FRIEND}, {"hp", {300, 900}}});
        co_await show("MENU_PARTY_BUTTON", "party");
        feed({{"t", "friends"},
              {"list",
               {{{"name", "สายฝน"}, {"db", 41}, {"online", true}, {"lv", 28}, {"map", {1, 0}}, {"ch", 0}},
                {{"name", "ใบเตย"}, {"db", 42}, {"online", false}, {"lv", 12}}}}});
        co_await show("MENU_FRIEND_BUTTON", "friend");

        feed({{"t", "tradeFb"}, {"ans", 0}, {"tar", FRIEND}, {"name", "สายฝน"}});
        feed({{"t", "tradeItem"}, {"gaea", FRIEND}, {"x", 0}, {"y", 0}, {"id", {1, 18}}, {"n", 3}});
        feed({{"t", "tradeMoney"}, {"gaea", FRIEND}, {"money", 5000}});
        feed({{"t", "tradeLock"}, {"gaea", FRIEND}});
        co_await picture("trade");
        feed({{"t", "tradeCancel"}, {"why", 1}});
    }

    Task<> menu_and_settings() {
        app.chat.chat_send("@สายฝน อยู่ไหนแล้ว");
        app.chat.chat_send("/p รอที่สะพานนะ");
        app.winl.close();
        app.hud_actions.act("menu_sheet", nullptr);
        co_await picture("menu");
        for (const char* tab : {"gen", "hunt", "skill", "buff"}) {
            app.part<BotWindow>().bot_tab = tab;
            co_await show("AUTOPLAY", format("bot_%s", tab));
        }
        co_await show("SETTINGS", "settings");
        app.winl.close();
    }

    Task<> club_and_mail() {
        feed({{"t", "club"},
              {"id", 5},
              {"name", "ว่าวลม"},
              {"master", SELF},
              {"masterName", "ทดสอบ"},
              {"notice", "คืนนี้สองทุ่มเจอกันที่ลานโคม"}});
        feed({{"t", "clubMembers"},
              {"list",
               {{{"db", SELF}, {"name", "ทดสอบ"}, {"lv", 30}, {"online", true}, {"map", {1, 0}}, {"ch", 0}},
                {{"db", 2}, {"name", "ใบเตย"}, {"lv", 12}, {"online", false}, {"map", nullptr}}}}});
        co_await show("MENU_GUILD_BUTTON", "club");

        constexpr int64_t HOUR = 3600;
        auto sent = int64_t(unix_time());
        app.hud_actions.open("POSTBOX");
        feed({{"t", "postInfo"}, {"n", 2}});
        feed({{"t", "postData"},
              {"rows", 2},
              {"post",
               {{"id", "11"},
                {"title", "ของขวัญปีใหม่"},
                {"fromName", "GM"},
                {"sent", sent - HOUR},
                {"state", 0},
                {"text", "ขอให้ลมดีตลอดปี"},
                {"money", 50000},
                {"item", {{"id", {1, 18}}, {"n", 3}}}}}});
        feed({{"t", "postData"},
              {"rows", 2},
              {"post",
               {{"id", "12"},
                {"title", "ขอบคุณนะ"},
                {"fromName", "สายฝน"},
                {"sent", sent - 30 * HOUR},
                {"state", 1},
                {"text", "เมื่อวานสนุกมาก"}}}});
        co_await picture("mail", 10);
    }

    Task<> markets() {
        app.hud_actions.open("MENU_ITEMBANK_BUTTON");
        feed({{"t", "bankItem"}, {"fb", 1}, {"id", {1, 18}}, {"key", 7}});
        feed({{"t", "bankItem"}, {"fb", 1}, {"id", {0, 4}}, {"key", 8}});
        co_await frames(4);
        co_await seconds(0.3);
        co_await picture("bank");
        co_await show("PET", "pet");
        feed({{"t", "feed"},
              {"text",
               "E|1\nA|1\nH|เทศกาลว่าว\nL|g|วันนี้ลมแรง ว่าวขึ้นสวยทั้งทุ่ง\nL|y|เหลืออีก 3 วัน\nB|รับรางวัล|claim\n"
               "T|ของรางวัลเข้ากระเป๋าทันที"}});
        co_await show("ACTIVITY", "act");

        feed({{"t", "pmOpenBrd"}, {"gaea", 11}, {"title", "ร้านของผู้เล่น1"}});
        app.hud_actions.open("MENU_ITEMSHOP_BUTTON");
        feed({{"t", "psList"}, {"items", {{1, 18, 90, 0}, {200, 28, 10, 2}}}});
        feed({{"t", "psPoint"}, {"p", {1500, 200, 30}}});
        co_await picture("ps");
        app.winl.close();
    }
};

}  // namespace

Task<> window_tour(App& app) {
    WindowTour tour(app);
    co_await tour.all();
}

}  // namespace velkor
