// What the player has seen in a shop and wants to buy later. Each character has a list of its own, in a file of the
// user's.
//
//     auto& wishes = game.part<WishList>();
//     button.set_text(wishes.has(id) ? "★ อยู่ในรายการโปรด (แตะเพื่อเอาออก)" : "☆ เพิ่มในรายการโปรด");
//     wishes.toggle(id, price, "ร้าน NPC");
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "items/id.h"
#include "windows/dialog.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

class WishList {
public:
    explicit WishList(GameHost& game);

    bool has(Id item);
    // Adds it, or takes it off. `seen_in` says where it was.
    void toggle(Id item, std::optional<int64_t> price, std::string seen_in);
    // The list, with what is missing for each.
    void show();

private:
    struct Wish {
        Id item;
        int64_t price = -1;  // none was named
        std::string seen_in;
        int64_t time = 0;
    };

    static std::string file_of(std::string_view character);
    void load();
    void save() const;
    void build(Column& body);
    void add_wish(Column& to, const Wish& wish);
    void forget(Id item);

    GameHost& _game;
    std::string _loaded;  // the file that the list is from
    std::vector<Wish> _wishes;
    Ref<Dialog> _dialog;
    Life _life;
};

}  // namespace velkor
