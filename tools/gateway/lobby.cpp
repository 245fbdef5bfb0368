/*
 * Leads a player from the open line into the world, with Player::stage deciding which commands
 * count. let_in plays the queue and shows the channels, then either waits for a pick or goes
 * straight on to log_in. log_in refuses him or moves him to CHOOSING, where characters are made,
 * removed and joined with. A successful join sets PLAYING and hands him to the gateway.
 */
#include "gateway/lobby.h"

#include "engine/base/text.h"
#include "gateway/characters.h"
#include "gateway/gateway.h"

#include <algorithm>
#include <array>

namespace gateway {
namespace {

using Stage = Player::Stage;

constexpr int OPENED_ELSEWHERE = 4004, TOO_MANY_TRIES = 4003;
constexpr int WRONG_PASSWORDS = 5;  // then the player has to sign in again
constexpr size_t MAX_CHARACTERS = 6;

struct Channel {
    int number;
    int crowd;  // who is there besides real players
    int room;
    bool player_fights;
};
// The first has the most room, so that the client proposes it to newcomers.
constexpr std::array<Channel, 4> CHANNELS{
    {{1, 12, 200, false}, {2, 120, 200, false}, {3, 200, 200, false}, {4, 60, 200, true}}};

// Null for a number that no channel has, such as the -1 of a player who hasn't wished for any.
const Channel* channel(int64_t number) {
    auto found = std::ranges::find(CHANNELS, number, &Channel::number);
    return found == CHANNELS.end() ? nullptr : &*found;
}

// Only the fixed crowd counts here: channel 3 with 200 of 200 is full for everybody, and real
// players don't change the answer.
bool is_full(const Channel& channel) { return channel.crowd >= channel.room; }

Value channel_list(const Gateway& gateway, const Player& asking) {
    List all;
    for (const Channel& c : CHANNELS) {
        // Players count from the moment their channel is set, whatever their stage. Channel 1 with
        // three of them shows 12 + 3 = 15.
        auto there = std::ranges::count_if(gateway.players(), [&](const auto& p) { return p->channel == c.number; });
        all.push_back({{"n", c.number}, {"cur", c.crowd + there}, {"max", c.room}, {"g", 0}, {"pk", c.player_fights}});
    }
    return {{"t", "chans"}, {"list", std::move(all)}, {"cur", asking.channel}, {"grp", 0}, {"pick", asking.picks}};
}

void say_characters(Player& player) {
    List all;
    for (const Record& character : player.account.characters) {
        all.push_back(list_entry(character));
    }
    player.say({{"t", "chars"}, {"list", std::move(all)}});
}

// With which the way into the world begins.
void say_own_character(Player& player) {
    // Needs player.character, so it may be called only once join() has found one.
    player.say(me(*player.character));
    player.say({{"t", "inven"}, {"list", at(*player.character, "bag")}});
    player.say({{"t", "skills"}, {"list", at(*player.character, "skills")}});
}

// The mode in which the client asks for the second password.
std::string_view password_mode(const Account& account) {
    // No value means that the account has no second password, an empty one that it is still to be
    // chosen, and anything else that it must be entered.
    return !account.pass2 ? "none" : account.pass2->empty() ? "new" : "old";
}

bool good_pass2(std::string_view pass2) {
    return pass2.size() >= 4 && pass2.size() <= 20 && std::ranges::all_of(pass2, is_digit);
}

const GatewayPart<Lobby> MADE;

}  // namespace

bool has_player_fights(int64_t number) {
    const Channel* found = channel(number);
    return found && found->player_fights;
}

Lobby::Lobby(Gateway& gateway) : _gateway(gateway) {
    gateway.arrived.connect(_life, [this](Player& player) { player.life.start(let_in(player)); });
    gateway.on("queueLeave", [](Player& player, const Value&) { player.line.close(1000); });

    // Wraps an answer so that a command at the wrong stage is dropped without a word. The inner
    // lambda outlives this constructor and therefore copies stage and answer.
    auto at_stage = [&](std::string command, Stage stage, void (Lobby::*answer)(Player&, const Value&)) {
        gateway.on(std::move(command), [this, stage, answer](Player& player, const Value& wish) {
            if (player.stage == stage) {
                (this->*answer)(player, wish);
            }
        });
    };
    at_stage("pick", Stage::PICKING, &Lobby::pick);
    at_stage("create", Stage::CHOOSING, &Lobby::create);
    gateway.on("join", [this](Player& player, const Value& wish) {
        if (player.stage == Stage::CHOOSING) {
            join(player, wish);
        } else if (player.stage == Stage::PLAYING) {
            say_own_character(player);  // whoever asks again didn't get the answer
        }
    });
    // Not bound to a stage here, because remove() answers a wrong one with the code "state".
    gateway.on("chaDel", [this](Player& player, const Value& wish) { remove(player, wish); });
    gateway.on("chars", [](Player& player, const Value&) {
        if (player.stage == Stage::CHOOSING) {
            say_characters(player);
        }
    });
}

// ---- into a channel

// Runs on the player's own life.
Task<> Lobby::let_in(Player& player) {
    constexpr double EACH = 1;  // seconds
    // With queue=3 he reads the places 3, 2 and 1, a second apart, each with a length of 5, and
    // then queueDone. The stage stays WAITING meanwhile, so picking and joining have no effect
    // yet.
    int length = int(player.line.trouble.queue);
    for (int place = length; place > 0; --place) {
        player.say({{"t", "queue"}, {"pos", place}, {"len", length + 2}, {"why", "full"}, {"eta", place * EACH}});
        co_await seconds(EACH);
    }
    if (length > 0) {
        player.say({{"t", "queueDone"}});
    }
    // Only for those who don't pick: an unknown channel becomes the first one, where log_in would
    // otherwise refuse them. Whoever picks keeps his number until he has chosen.
    if (!player.picks && !channel(player.channel)) {
        player.channel = CHANNELS[0].number;
    }
    player.say(channel_list(_gateway, player));
    if (player.picks) {
        player.stage = Stage::PICKING;
    } else {
        log_in(player);
    }
}

void Lobby::pick(Player& player, const Value& command) {
    // Without a number the channel becomes -1, which log_in refuses as FULL.
    player.channel = integer(command, "ch", -1);
    log_in(player);
}

void Lobby::log_in(Player& player) {
    constexpr int STILL_PLAYING = 3, FULL = 15;
    const Channel* chosen = channel(player.channel);
    int refusal = int(player.line.trouble.refuse);
    // These two reasons replace the code from trouble.refuse, and the lingering account goes
    // before the full channel. With linger=30, a connection lost 10 seconds ago gives code 3.
    if (_gateway.lost_for(player.account) < player.line.trouble.linger) {
        refusal = STILL_PLAYING;
    } else if (!chosen || is_full(*chosen)) {
        refusal = FULL;
    }
    if (refusal != 0) {
        player.say({{"t", "login"}, {"ok", false}, {"code", refusal}});
        return player.line.close(1000);
    }
    // Comes after all refusals, so a login that fails leaves the older connection alone. Accounts
    // are compared by address: both players must refer to the same object. The word "replaced"
    // goes first, and close() sends it even if it is still delayed.
    for (const auto& other : _gateway.players()) {
        if (other.get() != &player && &other->account == &player.account && other->line.is_open()) {
            other->say({{"t", "replaced"}});
            other->line.close(OPENED_ELSEWHERE);
        }
    }
    // From here on create, join, chars and chaDel are answered.
    player.stage = Stage::CHOOSING;
    player.say({{"t", "login"},
                {"ok", true},
                {"pass2", password_mode(player.account)},
                {"remain", player.account.cards},
                {"extreme", player.account.extreme}});
    say_characters(player);
}

// ---- characters

void Lobby::create(Player& player, const Value& command) {
    constexpr int TAKEN = 2, NO_MORE = 4;
    Account& account = player.account;
    std::string name = trimmed(text(command, "name"));
    int problem = name_problem(name);
    // A lack of cards or room hides any problem with the name, and whether the name is taken is
    // asked only when it is otherwise good.
    if (account.cards <= 0 || account.characters.size() >= MAX_CHARACTERS) {
        problem = NO_MORE;
    } else if (problem == 0 && _gateway.accounts.character(name)) {
        problem = TAKEN;
    }
    if (problem != 0) {
        return player.say({{"t", "charNew"}, {"ok", false}, {"code", problem}, {"remain", account.cards}});
    }
    // A card is spent for each character, and remove() gives it back. Both changes are made before
    // the one save, so that the stored account has them together.
    account.characters.push_back(new_character(_gateway.accounts.free_id(), as_record(command)));
    --account.cards;
    _gateway.accounts.save();
    player.say({{"t", "charNew"}, {"ok", true}, {"remain", account.cards}});
}

void Lobby::remove(Player& player, const Value& command) {
    int64_t id = integer(command, "id", -1);
    Account& account = player.account;
    auto refuse = [&](std::string_view code) {
        player.say({{"t", "chaDel"}, {"ok", false}, {"code", code}, {"id", id}, {"remain", account.cards}});
    };
    if (player.stage != Stage::CHOOSING) {
        return refuse("state");
    }
    if (!account.character(id)) {
        return refuse("bad_char");
    }
    // An account without a second password skips this check. Wrong tries are counted together with
    // those of join() and aren't reset: the first four answer "error", from the fifth on it is
    // "tries". This connection stays open, while join() closes it at five.
    if (account.pass2 && *account.pass2 != text(command, "pass2")) {
        return refuse(++player.wrong_passwords < WRONG_PASSWORDS ? "error" : "tries");
    }
    std::erase_if(account.characters, [id](const Record& character) { return integer(character, "id") == id; });
    ++account.cards;
    _gateway.accounts.save();
    player.say({{"t", "chaDel"}, {"ok", true}, {"id", id}, {"remain", account.cards}});
}

// The first good password given to an account that has yet to choose becomes its password and is
// saved. A bad one such as "12" is not stored and so doesn't match. Accounts without a second
// password accept whatever comes.
bool Lobby::right_password(Player& player, std::string_view pass2) {
    std::optional<std::string>& known = player.account.pass2;
    if (known && known->empty() && good_pass2(pass2)) {
        known = pass2;
        _gateway.accounts.save();
    }
    return !known || *known == pass2;
}

void Lobby::join(Player& player, const Value& command) {
    if (!right_password(player, text(command, "pass2"))) {
        player.say({{"t", "error"}, {"msg", "รหัสผ่านชั้นที่ 2 ไม่ถูกต้อง"}});
        if (++player.wrong_passwords >= WRONG_PASSWORDS) {
            player.line.close(TOO_MANY_TRIES);
        }
        return;
    }
    // Points at a character within the account. create() and remove(), which change that
    // collection, answer only while CHOOSING, so this player can't pull it away from himself while
    // PLAYING.
    player.character = player.account.character(integer(command, "id", -1));
    // The stage is still CHOOSING here, so he can try again with another character.
    if (!player.character) {
        return player.say({{"t", "joinFail"}, {"code", "bad_char"}});
    }
    // Set before anything is said, so that a repeated join gets the same three messages again
    // instead of a second entry into the world.
    player.stage = Stage::PLAYING;
    say_own_character(player);
    _gateway.joined(player);
}

}  // namespace gateway
