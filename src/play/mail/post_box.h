// The character's letters, and the one that the player writes. Reading works anywhere; what is in a letter comes out,
// and letters leave, only while a post box is open.
//
//     box.fetch();                                             // asks for all letters
//     for (const Letter* letter : box.letters()) ...           // the newest first
//     co_await box.take(letter.key());                         // what is in it
//     box.attach(BagSpot(bag, cell));
//     co_await box.send();
//
// What was written stays until it was sent, also while the window is closed.
#pragma once

#include "core/bag_spot.h"
#include "core/game_host.h"
#include "engine/base/event.h"

#include <map>
#include <set>
#include <string>
#include <vector>

namespace velkor {

struct Letter {
    enum State : int64_t { NEW, READ, CAME_BACK = 4 };

    Value id;  // as the server wants it back
    std::string title, from, text;
    int64_t sent = 0;  // seconds since 1970
    int64_t state = NEW;
    OwnedItem item;  // without an id when there is none
    int64_t money = 0;
    int64_t charge = 0;  // what one pays to take the item
    int64_t kind = 0;
    bool item_taken = false, money_taken = false;
    bool back_was_seen = false;

    static Letter from_post(const Value& post);
    std::string key() const;

    bool is_new() const { return state == NEW || (state == CAME_BACK && !back_was_seen); }
    bool has_item() const { return item.id && !item_taken; }
    bool has_money() const { return money > 0 && !money_taken; }
    bool holds_something() const { return has_item() || has_money(); }
    bool can_go_back() const { return holds_something() && kind == 0 && state != CAME_BACK; }
    // What taking what is in it costs now.
    int64_t to_pay() const { return has_item() ? charge : 0; }
};

class PostBox {
public:
    explicit PostBox(GameHost& game);
    PostBox(const PostBox&) = delete;
    PostBox& operator=(const PostBox&) = delete;

    // ---- the box
    bool is_open() const { return _is_open; }
    // By the number of a post box in the world.
    void open_at(int64_t number);
    void open_by(const BagSpot& card);
    // The player has left it.
    void leave();

    // ---- letters
    void fetch();
    bool has_come() const { return _has_come; }
    std::vector<const Letter*> letters() const;
    // Null when there is none of this key.
    const Letter* letter(const std::string& key) const;
    void read(const std::string& key);
    Task<> take(std::string key);
    Task<> send_back(std::string key);
    Task<> destroy(std::string key);

    // ---- the one that the player writes
    struct Draft {
        std::string to, title, text, money;
        BagSpot thing;
        int64_t count = 0;  // of it
        int number = 0;     // each letter's fields have names of their own

        int64_t sum() const;
        bool is_like(const Draft& other) const;
    };
    Draft draft;
    void attach(const BagSpot& thing);
    // What goes with it: as many as the bag still has. Without an id when there is nothing.
    OwnedItem attached() const;
    Task<> send();

    Event<> changed;
    Event<> news;  // somebody has written

private:
    void take_box(const Value& m);
    void take_letter(const Value& m);
    void take_what_was_in(const Value& m);
    void take_return(const Value& m);
    void take_sending(const Value& m);
    void forget();
    // Says what is missing.
    bool can_be_sent() const;
    // No answer came to the same letter before: it may have been paid for, and sent.
    Task<bool> wants_to_send_it_again() const;

    GameHost& _game;
    bool _is_open = false;
    std::optional<Draft> _unanswered;
    bool _has_come = false;
    std::map<std::string, Letter> _letters;
    std::optional<std::set<std::string>> _come;  // since they were asked for, until all are there
    std::set<std::string> _seen_back;
    Life _life;
};

}  // namespace velkor
