// How badly a connection goes: for tests, and for seeing by hand how the client takes it.
//
//     Trouble trouble = gateway.trouble.with("delay=0.4,cut=me");
//
// Players get what the gateway has for everyone when they sign in. Whoever signs in as "lom+cut=me" is the player "lom"
// and has asked for more of it. The page /practice of the gateway lists all words and changes them while it runs.
//
// Messages are named like their commands and events ("join", "me"), pages by their path ("/play-api/login").
#pragma once

#include <string>
#include <string_view>

namespace gateway {

struct Trouble {
    // ---- always
    double delay = 0;   // seconds that everything takes which we say
    double jitter = 0;  // up to so many more, so that later words overtake earlier ones
    double repeat = 0;  // the share of messages that come twice, from 0 to 1
    double loss = 0;    // the share of messages that never arrive, from 0 to 1
    double tunnel = 0;  // the share at which nothing gets through for some seconds, and then everything at once
    double drop = 0;    // the share at which the connection breaks
    double pushy = 0;   // the share of what he wants of others that reaches also those who have blocked him
    double untold = 0;  // 1 tells who comes back from a lost line only what he sees, and nothing again

    // ---- at one message
    std::string cut;     // the connection ends in its place
    std::string silent;  // from it on nothing gets through any more, and the connection stays
    std::string lost;    // it never arrives; a page isn't there

    // ---- at the entrance
    double queue = 0;   // so many players are let in first
    double refuse = 0;  // the login is refused with this code
    double linger = 0;  // seconds for which the account counts as still playing after its connection ended

    double code = 1011;  // with which a connection ends that is cut

    // The same with changes: words with their values, with any signs between them.
    Trouble with(std::string_view words) const;
    // What differs from a good connection, in the form that `with` reads.
    std::string text() const;
    // All words that `with` knows.
    static std::string words();
};

}  // namespace gateway
