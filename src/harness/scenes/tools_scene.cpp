// Marks of clubs, parties that look for members, items in the chat, the tools of game masters, a shop in a land that
// takes taxes, and the HUD for the left hand. It judges nothing.
#include "core/bag.h"
#include "core/current_world.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "engine/ui/hand.h"
#include "engine/ui/rich_label.h"
#include "engine/ui/ui.h"
#include "harness/scenes/cards_stages.h"
#include "harness/scenes/fed_scene.h"
#include "hud/chat.h"
#include "hud/hud_actions.h"
#include "hud/phone.h"
#include "items/item_db.h"
#include "models/plate_marks.h"
#include "play/chat/item_links.h"
#include "play/clubs/club_dialog.h"
#include "play/game_masters/gm_window.h"
#include "play/villagers/shop_window.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr int64_t OTHER = 900, CLUB = 5;
constexpr Id SWORD{51, 4};

class ToolsScene : FedScene {
public:
    explicit ToolsScene(App& a) : FedScene(a, "b2_") {}

    Task<> all() {
        co_await club();
        co_await party_finder();
        co_await links();
        co_await game_master();
        feed({{"t", "gmVis"}, {"bits", 1024}, {"mode", "off"}});
        feed({{"t", "land"}, {"comm", 10}});
        co_await shop();
        OwnedItem sword{.id = SWORD};
        log_info(format("SELL comm10 %d base %d", item_db().sell_price(sword), item_db().sell_price(sword, 0)));
        feed({{"t", "gmVis"}, {"bits", 0}, {"mode", "on"}});
        co_await left_hand();
    }

private:
    // ---- clubs and parties

    // Red stripes on green.
    static std::string striped_mark() {
        constexpr int WIDTH = 16, HEIGHT = 11, APART = 3;
        constexpr std::string_view RED = "\x28\x3c\xe6\xff", GREEN = "\x28\xc8\x28\xff";
        std::string pixels;
        for (int i = 0; i < WIDTH * HEIGHT; ++i) {
            pixels += (i % WIDTH + i / WIDTH) % APART == 0 ? RED : GREEN;
        }
        return to_base64(pixels);
    }

    Task<> club() {
        if (!world().actors.pcs.find(OTHER)) {
            meet(OTHER, "เสือดำ", {20, 0, 10});
        }
        feed({{"t", "pcClub"}, {"gaea", OTHER}, {"club", CLUB}, {"markVer", 1}, {"nick", "ลมหนาว"}});
        feed({{"t", "clubMark"}, {"club", CLUB}, {"ver", 1}, {"argb", striped_mark()}});
        const Actor* other = world().actors.pcs.find(OTHER);
        const PlateMarks* marks = other ? other->find_attached<PlateMarks>() : nullptr;
        log_info("PLATE " + (other ? format("%s", marks && marks->club_mark) : "-"));

        feed({{"t", "club"}, {"id", CLUB}, {"name", "ว่าวลม"}, {"master", SELF}, {"masterName", "ทดสอบ"}, {"rank", 2}});
        app.part<ClubDialog>().open("manage");
        co_await picture("club_manage");
        app.winl.close();
    }

    Task<> party_finder() {
        if (HudActions::can_open("PARTYFIND")) {
            app.hud_actions.open("PARTYFIND");
        }
        feed({{"t", "feed"},
              {"kind", "party"},
              {"text",
               "E|1\nA|1\nS|g|เปิดรับสมาชิก 2 ปาร์ตี้\nG|ทั้งหมด|all|1\nG|ล่ามอน|hunt|0\nG|ดันเจี้ยน|pve|0\n"
               "W|y|หอคอยร้อยด่าน ขาดสายฮีล|มะลิลา · Lv 195 · 4/5 คน|ขอเข้าร่วม|join1|ดูสมาชิก|see1\n"
               "W|b|เก็บเลเวลดงเห็ด|สายธาร · Lv 42 · 2/5 คน|ขอเข้าร่วม|join2\n"
               "P|หน้า 1/2||next2\nM|s|ประกาศอยู่ได้ 10 นาที\nI|40\nB|ประกาศหาสมาชิก|post\nB|ยกเลิกประกาศ|drop\n"
               "N|n1|มีคนตั้งปาร์ตี้ใหม่แถวนี้"}});
        co_await picture("party");
        app.winl.close();
    }

    // ---- things in the chat

    Task<> links() {
        constexpr BagCell CELL{.y = 3, .x = 2};
        feed({{"t", "invadd"},
              {"item",
               {{"x", CELL.x},
                {"y", CELL.y},
                {"id", SWORD.pair()},
                {"n", 1},
                {"dmg", 9},
                {"ro", {{1, 12.0}, {5, 30.0}}}}}});
        app.part<ItemLinks>().link(BagSpot(app.bag, CELL));
        app.phone->sheet.insert(" ใครสนใจบ้าง");
        app.phone->sheet.send();
        feed({{"t", "chat"},
              {"type", 2},
              {"name", "สายธาร"},
              {"text", "ดู <Item> นี่สิ"},
              {"links", {{{"s", 3}, {"e", 9}, {"item", {{"id", {54, 5}}, {"n", 1}, {"dmg", 11}}}}}}});
        app.phone->sheet.open();
        co_await picture("chat");

        std::vector<RichLabel*> lines = app.phone->sheet.all<RichLabel>();
        auto tapped =
            app.chat.links.wrap({{{"s", 0}, {"e", 1}, {"it", {{"id", {54, 5}}, {"n", 1}, {"dmg", 11}}}}}, "สายธาร");
        int64_t last = integer(tapped.front(), "id");
        log_info(format("CL reg %d last %s", last - 1, lines.empty() ? "-" : lines.back()->shown_text()));
        app.chat.links.open(format("cl:%d", last));
        co_await picture("link");
        app.winl.close();
        app.phone->sheet.close();
    }

    // ---- game masters

    Task<> game_master() {
        own("userLvl", 30);
        feed({{"t", "gmFb"},
              {"k", "infoAgt"},
              {"name", "สายธาร"},
              {"acc", "saithan"},
              {"cha", 1234},
              {"ch", 1},
              {"gaea", 77}});
        feed({{"t", "gmFb"},
              {"k", "infoFld"},
              {"level", 120},
              {"map", {2, 0}},
              {"x", 40},
              {"y", 51},
              {"hp", {9000, 12000}},
              {"exp", {5, 100}},
              {"club", "ว่าวลม"}});
        app.part<GmWindow>().gm_open();
        co_await picture("gm_st");
        co_await press("มอนสเตอร์");
        co_await type("ชื่อมอน หรือ รหัส เช่น 12 3", "เห็ด");
        co_await press("🔍 ค้นหา");
        co_await press("choose 0,2");
        co_await picture("gm_mob");
        co_await press("ไอเทม");
        co_await type("ชื่อไอเทม หรือ รหัส เช่น 1 0", "51 4");
        co_await press("🔍 ค้นหา");
        co_await press("choose 51,4");
        co_await picture("gm_item");
        co_await press("ผู้เล่น");
        co_await type("ชื่อตัวละคร", "สายธาร");
        co_await picture("gm_pl");
        co_await press("วาร์ป");
        co_await picture("gm_warp");
        app.winl.close();

        std::vector<bool> taken;
        for (const char* line : {"/gm", "/mob_gen 0 1", "/hello"}) {
            taken.push_back(std::ranges::any_of(app.chat.takers, [line](const auto& take) { return take(line); }));
        }
        log_info(format("GMCHAT %s %s %s", bool(taken[0]), bool(taken[1]), bool(taken[2])));
    }

    // ---- a shop

    // The first merchant with a page of several things.
    static Id merchant() {
        constexpr size_t SEVERAL = 3;
        for (const auto& [key, value] : tables().record("data/crowsale.json")) {
            Id one = Id::from_key(key);
            if (std::ranges::any_of(sale_pages(one),
                                    [](const SalePage& page) { return page.offers.size() > SEVERAL; })) {
                return one;
            }
        }
        return {};
    }

    Task<> shop() {
        Id kind = merchant();
        if (!kind) {
            co_return;
        }
        own("money", 54'321);
        app.part<ShopWindow>().shop_open({.actor = {}, .kind = kind});
        co_await choose(0);
        co_await picture("shop");

        std::vector<SalePage> pages = sale_pages(kind);
        auto find = [&pages](bool stacks) {
            const std::vector<Offer>& offers = pages.front().offers;
            auto found =
                std::ranges::find(offers, stacks, [](const Offer& offer) { return offer.way() != Offer::SINGLE; });
            return found == offers.end() ? -1 : int(found - offers.begin());
        };
        int single = find(false), pile = find(true);
        log_info(format("BUYPOP eq=%d pile=%d items=%d", single, pile, pages.front().offers.size()));
        co_await buy(pages.front(), single, 1, "eq");
        co_await buy(pages.front(), pile, 5, "pile");

        co_await press("ขายของ");
        co_await choose(0);
        co_await picture("shop_sell");
        app.winl.close();
    }

    // Only asks.
    Task<> buy(const SalePage& page, int offer, int64_t count, std::string name) {
        if (offer < 0) {
            co_return;
        }
        co_await choose(offer);
        co_await picture("shopdet_" + name, 6);
        const Offer& chosen = page.offers[size_t(offer)];
        co_await press(format("buy %d of %s", chosen.way() == Offer::PIECES ? count : 1, chosen.item.key()));
        co_await picture("buypop_" + name);
        log_info(format("BUYPOP shown=%s sent=none", Hand::find("ซื้อ") != nullptr));
        app.winl.go_back();
    }

    // ---- where the HUD's groups lie

    Task<> left_hand() {
        HudEditor& editor = app.phone->editor;
        editor.open();  // with the wheel chosen
        co_await press("ย่อ");
        co_await press("สลับซ้าย–ขวา (ถนัดซ้าย)");
        co_await picture("hudedit");
        editor.close();
        co_await picture("hud_left", 4);
        const WalkStick& stick = app.phone->stick;
        log_info(format("STICK %s r %s", stick.centre_on_screen(), stick.radius_on_screen()));
        editor.open();
        co_await press("คืนค่าทั้งหมด");
        editor.close();
    }
};

}  // namespace

Task<> tools_stage(App& app) {
    ToolsScene scene(app);
    co_await scene.all();
}

}  // namespace velkor
