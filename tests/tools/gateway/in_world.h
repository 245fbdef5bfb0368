// A player of the practice gateway who is in its world.
//
//     land(caller, "lom", {5, 0, 120});
//     EXPECT_EQ(answers(caller, {{"c", "drug"}, {"x", 0}, {"y", 0}}), "invnum");
#pragma once

#include "caller.h"
#include "gateway/characters.h"

#include <array>

namespace gateway {

struct InWorld : testing::Test {
    TestGateway gateway;
    Caller caller{gateway};

    // The account's first character, on the village's map.
    Record& character(std::string_view account) { return gateway.accounts.find(account)->characters.front(); }
    void land(Caller& player, const std::string& account, const Value& place, int channel = 1) {
        if (Player* before = gateway.player(account)) {
            before->line.close(1000);  // which saves where he stood
        }
        character(account)["pos"] = place;
        gateway.accounts.find(account)->pass2.reset();
        player.enter(account, "&ch=" + std::to_string(channel));
        player.answer({{"c", "join"}, {"id", character(account)["id"]}, {"pass2", ""}}, "me");
        player.answer({{"c", "landin"}}, "mystate");
    }
    // One that the player was told of.
    Value monster(Caller& player) {
        constexpr int64_t MONSTERS = 0;
        while (player.hears("crow") && as_integer(at(at(player.last, "cid"), size_t(0))) != MONSTERS) {
        }
        return player.last;
    }
    void wait(double seconds) {
        run_until([end = now() + seconds] { return now() > end; });
    }

    // Whom the player was told of: a villager by his kind.
    Value villager(Caller& player, const Value& kind) {
        while (player.hears("crow") && !same(at(player.last, "cid"), kind)) {
        }
        return at(player.last, "gid");
    }
    // In place of what the first character carries.
    void pack(const std::string& account, const List& items) { character(account)["bag"] = items; }
    // All that comes of a command, by the types of the messages. Steps, blows and weather of others aren't among them,
    // nor what is achieved by the way.
    std::string answers(Caller& player, const Value& command) {
        player.heard.clear();
        player.say(command);
        player.say({{"c", "ping"}, {"at", 1}});
        run_until(
            [&] { return std::ranges::any_of(player.heard, [](const Value& m) { return text(m, "t") == "pong"; }); });
        std::string types;
        for (const Value& message : player.heard) {
            std::string_view type = text(message, "t");
            if (type == "pong") {
                break;
            }
            if (std::ranges::find(BY_THEMSELVES, type) == BY_THEMSELVES.end()) {
                types += (types.empty() ? "" : " ") + std::string(type);
            }
        }
        return types;
    }
    // The last message of a type that `answers` heard.
    static Value said(const Caller& player, std::string_view type) {
        Value found;
        for (const Value& message : player.heard) {
            if (text(message, "t") == type) {
                found = message;
            }
        }
        return found;
    }

    static constexpr std::array<std::string_view, 14> BY_THEMSELVES{
        "whimsical", "mystate", "sys",     "crow",    "pc",     "pcputon",     "out",
        "cmove",     "goto",    "weather", "petFull", "petAny", "friendState", "drop"};
};

}  // namespace gateway
