// Whatever a client sends, the gateway goes on.
#include "in_world.h"

#include <random>

namespace gateway {
namespace {

// The dice start from a fixed seed, so they fall the same way in each run. One draw more or less
// shifts everything that follows it.
struct Nonsense : InWorld {
    std::mt19937 dice{20};

    // `all` must hold something, as a remainder by zero is undefined, and it must outlive the
    // reference that comes back.
    template <class T>
    const T& any(const std::vector<T>& all) {
        return all[dice() % all.size()];
    }
    // Numbers that exist, so that some commands get far, and all that no client would send.
    Value any_value() {
        const Value nothing;
        // What is listed repeatedly is drawn more often: 0 and 1 each have three of the seventeen
        // places, 2 has two and the others one.
        static const std::vector<Value> NUMBERS{0, 0, 0, 1, 1, 1, 2, 2, 3, 4, 5, 6, 9, 15, 255, 65535, 4'294'967'295};
        static const std::vector<Value> STRANGE{-1,       INT64_MAX, INT64_MIN,   1e300,   -0.5,
                                                "",       "greet",   nothing,     true,    List(),
                                                Record(), "-1",      List{1, 18}, "สายฝน", List{-1, 1e300}};
        // Nine draws out of ten take an ordinary number, so a command with many fields still has a
        // chance to get past the first checks.
        return dice() % 10 ? any(NUMBERS) : any(STRANGE);
    }
    Value any_command(const std::vector<std::string>& names, const List& numbers) {
        static const std::vector<std::string> FIELDS{
            "x",    "y",     "ix",        "iy",      "hx",    "hy",   "sx",   "sy",   "cx",     "cy",     "n",
            "num",  "id",    "mid",       "sid",     "npc",   "ch",   "slot", "key",  "fix",    "result", "page",
            "talk", "qid",   "list",      "add",     "opt",   "v",    "ok",   "cha",  "amount", "to",     "item",
            "name", "money", "moves",     "types",   "tars",  "pos",  "gaea", "suit", "a",      "save",   "start",
            "inv",  "text",  "toStorage", "station", "price", "pile", "stamp"};
        std::string name = any(names);
        // A name may carry an operation after a slash: "x42/boost" becomes c "x42" and op "boost".
        // Without a slash the whole name is c, since substr then runs to the end.
        size_t slash = name.find('/');
        Record command{{"c", name.substr(0, slash)}};
        for (const std::string& field : FIELDS) {
            // About one field in eight is left out, so that missing values are tried as well as
            // odd ones.
            if (dice() % 8) {
                command[field] = any_value();
            }
        }
        // Half of the time these two are overwritten with the number of somebody who is really
        // there, even if they were left out above. `numbers` must not be empty.
        for (const char* field : {"id", "npc"}) {
            if (dice() % 2) {
                command[field] = numbers[dice() % numbers.size()];
            }
        }
        if (slash != name.npos) {
            command["op"] = name.substr(slash + 1);
        }
        return command;
    }
};

TEST_F(Nonsense, ends_nothing) {
    constexpr int COMMANDS = 6000;
    Caller other(gateway);
    give_every_card(character("lom"));
    give_every_card(character("fon"));
    land(caller, "lom", {-100, 0, 60});
    land(other, "fon", {-95, 0, 60});
    std::vector<std::string> names = gateway.commands();
    std::erase_if(names, [](const std::string& name) { return name == "logout" || name == "queueLeave"; });
    // The two players come first, so the list has something in it before any monster is added.
    List numbers{gaea_of(character("lom")), gaea_of(character("fon"))};
    ASSERT_TRUE(caller.hears("crow"));
    for (const Value& message : caller.heard) {
        if (text(message, "t") == "crow") {
            numbers.push_back(at(message, "gid"));
        }
    }
    for (int i = 0; i < COMMANDS; ++i) {
        Caller& player = dice() % 2 ? caller : other;
        player.say(any_command(names, numbers));
        // Every fiftieth command the cards are given anew, to one player and then the other, and
        // the gateway gets 0.2 seconds to act on what it was sent.
        if (i % 50 == 0) {
            give_every_card(character(i % 100 ? "lom" : "fon"));
            caller.heard.clear();
            other.heard.clear();
            ASSERT_TRUE(run_until([&, end = now() + 0.2] { return now() > end; }));
            // One leaves in the middle of whatever they have with each other.
            if (caller.closed || other.closed || i % 400 == 0) {
                land(caller, "lom", {-100, 0, 60});
            }
            // The two rhythms differ: at 400 only the first player is due to land again, at 1000
            // only the second, at 2000 both.
            if (other.closed || i % 1000 == 0) {
                land(other, "fon", {-95, 0, 60});
            }
        }
    }
    caller.answer({{"c", "ping"}, {"at", 7}}, "pong");

    // Nothing came out of it that can't be.
    for (const char* account : {"lom", "fon"}) {
        EXPECT_GE(integer(character(account), "money"), 0);
        // An item without a number counts as one. Two items in the same cell show by the second
        // emplace, which inserts nothing and returns false.
        std::set<std::pair<int64_t, int64_t>> cells;
        for (const Value& item : list(character(account), "bag")) {
            EXPECT_GE(integer(item, "n", 1), 1) << write_json(item);
            EXPECT_TRUE(cells.emplace(integer(item, "x"), integer(item, "y")).second) << write_json(item);
        }
    }
}

}  // namespace
}  // namespace gateway
