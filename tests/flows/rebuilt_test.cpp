// Every window and the dialog of every card, built anew while somebody is busy in it.
#include "core/bag.h"
#include "engine/base/text.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text_field.h"
#include "hud/hud_actions.h"
#include "player.h"
#include "windows/dialog.h"
#include "windows/item_actions.h"
#include "windows/menu_entry.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

struct RebuiltTest : Player {
    template <class T>
    static std::vector<T*> seen() {
        std::vector<T*> all = Ui::main().root().all<T>();
        std::erase_if(all, [](const T* one) { return !one->visible_in_tree(); });
        return all;
    }
    // What was typed, and how far lists were moved.
    static std::vector<std::string> left_by_player() {
        std::vector<std::string> all;
        for (const TextInput* field : seen<TextInput>()) {
            all.push_back(field->name + ": " + field->text());
        }
        for (const ScrollArea* list : seen<ScrollArea>()) {
            all.push_back(format("%s: %.0f", list->name, list->offset().y));
        }
        return all;
    }
    Task<> build_anew(std::string what) {
        co_await seconds(0.6);
        for (TextInput* field : seen<TextInput>()) {
            if (!field->read_only()) {
                field->grab_focus();
                Ui::main().take_input({TypedText{"7 "}, now()});
            }
        }
        for (ScrollArea* list : seen<ScrollArea>()) {
            list->set_offset(list->most_offset() * 0.5f);
        }
        co_await frames(2);
        std::vector<std::string> before = left_by_player(), sent;
        net().test_sink = [&sent](const Value& command) { sent.push_back(write_json(command)); };
        for (int times = 0; times < 2; ++times) {
            app->winl.redraw();
            for (Dialog* dialog : Ui::main().root().all<Dialog>()) {
                dialog->rebuild();
            }
        }
        net().test_sink = nullptr;
        EXPECT_THAT(sent, testing::IsEmpty()) << what;
        co_await frames(2);
        EXPECT_EQ(left_by_player(), before) << what;
        app->winl.close();
    }
};

TEST_F(RebuiltTest, windows_keep_what_the_player_left_and_send_nothing) {
    character()["bag"] = gateway.accounts.find("lom")->characters.back()["bag"];
    play([](RebuiltTest& t) -> Task<> {
        co_await t.enter();
        constexpr std::array<std::string_view, 4> NO_WINDOWS{"QUIT", "CHANNEL", "VEHICLE", "BOT"};
        for (const MenuEntry* entry : MenuEntry::all()) {
            if (std::ranges::find(NO_WINDOWS, entry->key) != NO_WINDOWS.end()) {
                continue;
            }
            t.app->hud_actions.open(entry->key);
            co_await t.build_anew(std::string(entry->key));
        }
        for (const Bag::Lying& card : t.app->bag.in_order()) {
            use_item(*t.app, BagSpot(t.app->bag, card.cell));
            co_await t.build_anew(card.item.id.key());
        }
    }(*this));
}

}  // namespace
}  // namespace velkor
