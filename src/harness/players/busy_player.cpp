#include "harness/players/busy_player.h"

#include "app/app.h"
#include "core/current_world.h"
#include "engine/app/app.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/net/http_request.h"
#include "engine/ui/afterimage.h"
#include "harness/fresh_hand.h"
#include "harness/players/tour.h"
#include "hud/chat.h"
#include "hud/hud_feed.h"
#include "hud/phone.h"
#include "lobby/screens.h"
#include "lobby/session.h"
#include "play/guide/guide.h"
#include "service/net.h"
#include "service/service.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/camera_rig.h"
#include "world/drops.h"
#include "world/movement.h"
#include "world/skills.h"
#include "world/targeting.h"
#include "world/world.h"
#include "world/world_map.h"

namespace velkor {
namespace {

// Where monsters are: on the meadow they are sleepy, in the forest they bite.
constexpr Vec3 MEADOW{590, 0, 60}, DEN{330, 0, 330};
// The power plant, behind the forest.
constexpr int64_t FAR_AWAY = 222;

bool is_village(const World& world) { return text(world.tables.map_info, "id") == "village"; }

Vec2 any_direction() {
    auto angle = float(random_real(0, 2 * PI));
    return {std::cos(angle), std::sin(angle)};
}

}  // namespace

// From the square over the meadow into the forest, and back.
const std::vector<BusyPlayer::Deed>& BusyPlayer::day() {
    static const std::vector<Deed> DAY{
        {"", &BusyPlayer::look_around, "turns zooms"},
        {"", &BusyPlayer::steer},
        {"", &BusyPlayer::tap_ground},
        {"", &BusyPlayer::chat, "chats"},
        {"", &BusyPlayer::open_menu, "menus"},
        {"", &BusyPlayer::feed_pet, "meals"},
        {"village", &BusyPlayer::craft, "crafts bargains"},
        {"village", &BusyPlayer::sell_at_stall, "stalls bargains"},
        {"village", &BusyPlayer::write_letter, "letters parcels"},
        {"", &BusyPlayer::learn, "lessons"},
        {"", &BusyPlayer::change_clothes, "clothes"},
        {"", &BusyPlayer::tidy_bag, "splits sorts"},
        {"village", &BusyPlayer::meet_somebody, "pop-ups trades"},
        {"village", &BusyPlayer::talk_in_group, "rooms"},
        {"village", &BusyPlayer::search_market, "cards searches"},
        {"", &BusyPlayer::write_notice, "notices"},
        {"village", &BusyPlayer::go_shopping, "purchases sales"},
        {"village", &BusyPlayer::visit_locker, "savings"},
        {"village", &BusyPlayer::join_match, "matches"},
        {"power_plant", &BusyPlayer::end_match},
        {"village", &BusyPlayer::enter_dungeon, "dungeons"},
        {"forest", &BusyPlayer::clear_dungeon},
        {"forest", &BusyPlayer::clear_dungeon},  // it may have fallen
        {"village", &BusyPlayer::be_led, "journeys"},
        {"forest", &BusyPlayer::be_led},
        {"power_plant", &BusyPlayer::be_led},  // up to the goal
        {"power_plant", &BusyPlayer::be_led},  // and back
        {"forest", &BusyPlayer::be_led},
        {"", &BusyPlayer::hunt},
        {"", &BusyPlayer::pick_up},
        {"", &BusyPlayer::ride},
        {"", &BusyPlayer::lose_network},
        {"village", &BusyPlayer::go_through_gate},
        {"forest", &BusyPlayer::die},
        {"forest", &BusyPlayer::go_through_gate},
    };
    return DAY;
}

BusyPlayer::BusyPlayer(App& app, std::string account)
    : _app(app),
      _account(std::move(account)),
      _thumb([&app](InputEvent::What what) { app.program.window().push(std::move(what)); }),
      _other_thumb([&app](InputEvent::What what) { app.program.window().push(std::move(what)); }, 1) {
    for (const char* feat :
         {"turns",   "zooms",    "steps",   "taps",     "chats",     "menus",    "pop-ups", "blows",
          "skills",  "kills",    "finds",   "rides",    "deaths",    "rebirths", "gates",   "returns",
          "lessons", "clothes",  "splits",  "sorts",    "purchases", "sales",    "trades",  "savings",
          "meals",   "bargains", "crafts",  "stalls",   "letters",   "parcels",  "cards",   "searches",
          "rooms",   "notices",  "matches", "dungeons", "journeys"}) {
        _feats[feat] = 0;
    }
    app.now.created.connect(_life, [this](World& world) { watch(world); });
    app.now.entered.connect(_life, [this](double) { arrived(); });
    net().disconnected.connect(_life, [this](int, const std::string&) { _was_lost = true; });
    net().ev.connect(_life, [this](const Value& m) {
        constexpr double A_MOMENT = 1;
        _feats["finds"] += text(m, "t") == "pickItem" || text(m, "t") == "pickMoney";
        _feats["trades"] += text(m, "t") == "tradeDone";
        count_events(m);
        if (text(m, "t") == "partyInvite" && !_wants_company) {
            after(_life, A_MOMENT, [this] { _app.winl.go_back(); });  // he has no time
        }
    });
}

void BusyPlayer::watch(World& world) {
    // Others hunt here too.
    world.signals.killed.connect(_life, [this](Actor& prey) { _feats["kills"] += &prey == _prey.get(); });
    world.signals.me_dead.connect(_life, [this] { ++_feats["deaths"]; });
    world.signals.floated.connect(
        _life, [this](Vec3, const Floating& what) { _feats["blows"] += what.kind == FloatKind::OUT; });
}

void BusyPlayer::arrived() {
    const Value& info = _app.now.world->tables.map_info;
    std::string map(text(info, "id"));
    _feats["gates"] += !_map.empty() && map != _map;
    _feats["journeys"] += _app.part<Guide>().leads() && integer(info, "mid") == FAR_AWAY;
    _feats["returns"] += std::exchange(_was_lost, false);
    _map = std::move(map);
}

std::string BusyPlayer::feats() const {
    std::vector<std::string> all;
    all.reserve(_feats.size());
    for (const auto& [name, times] : _feats) {
        all.push_back(name + " " + std::to_string(times));
    }
    return join(all, ", ");
}

bool BusyPlayer::did_everything() const {
    return std::ranges::all_of(_feats, [](const auto& feat) { return feat.second > 0; });
}

// ---- through the day

bool BusyPlayer::is_there() const {
    const World* world = _app.now.shown();
    return world && !world->actors.dead();
}

Task<> BusyPlayer::come_back() {
    if (_app.now.shown()) {
        co_await live({"", &BusyPlayer::get_up});
    } else {
        co_await go_on();
    }
}

Task<> BusyPlayer::play(double length) {
    for (double end = now() + length; now() < end;) {
        if (is_there()) {
            const Deed& deed = day()[_next++ % day().size()];
            if (!hurries || !was_seen(deed)) {
                co_await live(deed);
            }
        } else {
            co_await come_back();
        }
    }
}

// Never, for what has to be done again and again.
bool BusyPlayer::was_seen(const Deed& deed) const {
    std::vector<std::string> feats = split_filled(deed.feats, " ");
    return !feats.empty() &&
           std::ranges::all_of(feats, [this](const std::string& feat) { return _feats.at(feat) > 0; });
}

Task<> BusyPlayer::be_there() {
    constexpr double PATIENCE = 120;
    for (double end = now() + PATIENCE; !is_there() && now() < end;) {
        co_await come_back();
    }
}

Task<> BusyPlayer::go_on() {
    FreshHand hand(_app);
    switch (_app.screens.shown()) {
        case Screen::LOGIN:
            // The game tries by itself first.
            co_await seconds(5);
            if (_app.screens.shown() == Screen::LOGIN) {
                co_await sign_in(hand, _account);
            }
            break;
        case Screen::SRV:
            co_await hand.press("SELECT_CHANNEL_CONNECT");
            break;
        case Screen::CHARS:
            if (std::vector<std::string> parts = split(_account, ":"); parts.size() > 2) {
                co_await hand.press("SELECT_CHAR_WINDOW_CHAR_LIST_ITEM_" + parts[2]);
            }
            co_await hand.press("SELECT_CHARACTER_GAME_START");
            break;
        default:
            break;
    }
    co_await seconds(1);
}

Task<> BusyPlayer::live(Deed deed) {
    Ref<World> world = _app.now.shown();
    if (deed.map != std::string_view() && text(world->tables.map_info, "id") != deed.map) {
        co_return;
    }
    _busy = true;
    world->life.start(finish(deed, *world));
    while (_busy && world && _app.now.shown() == world) {
        co_await next_frame();
    }
    let_go();
    _wants_company = false;
    _app.winl.close();
    co_await seconds(2 * Afterimage::BLINK);  // or a press on what the windows had covered comes too early
}

Task<> BusyPlayer::finish(Deed deed, World& world) {
    co_await (this->*deed.begin)(world);
    _busy = false;
}

// ---- deeds

Task<> BusyPlayer::look_around(World& world) {
    constexpr int FRAMES = 10;
    Vec2 middle = _app.program.window().size() * Vec2{0.5f, 0.4f};
    float yaw = world.camera.cam_yaw, distance = world.camera.cam_dist;
    _thumb.press(middle);
    for (int i = 0; i < FRAMES; ++i) {
        _thumb.move({20, 0});
        co_await next_frame();
    }
    _other_thumb.press(middle);
    float apart = random_integer(0, 1) ? 12 : -12;
    for (int i = 0; i < FRAMES; ++i) {
        _thumb.move({apart, 0});
        co_await next_frame();
    }
    let_go();
    co_await seconds(1);
    _feats["turns"] += std::abs(world.camera.cam_yaw - yaw) > 0.1f;
    _feats["zooms"] += std::abs(world.camera.cam_dist - distance) > 5;
}

Task<> BusyPlayer::steer(World& world) {
    Vec3 before = world.actors.player->position();
    co_await push_stick(any_direction(), random_real(1, 3));
    _feats["steps"] += flat(world.actors.player->position(), before) > 10;
}

Task<> BusyPlayer::tap_ground(World& world) {
    Vec3 before = world.actors.player->position();
    co_await tap(_app.program.window().size() * Vec2{float(random_real(0.35, 0.65)), float(random_real(0.3, 0.45))});
    co_await seconds(2);
    _feats["taps"] += flat(world.actors.player->position(), before) > 5;
}

Task<> BusyPlayer::chat(World&) {
    FreshHand hand(_app);
    std::string line = "วันนี้อากาศดี " + std::to_string(random_integer(100, 999));
    co_await press("chat");
    co_await hand.type("chat_line", line);
    co_await hand.press("ส่ง");
    co_await hand.see(": " + line);
    _feats["chats"] += !hand.has_failed();
    _app.phone->sheet.close();
}

Task<> BusyPlayer::open_menu(World&) {
    FreshHand hand(_app);
    co_await press("menu_sheet");
    co_await hand.see("เมนู");
    co_await hand.press_key(Key::ESCAPE);
    _feats["menus"] += !hand.has_failed() && !_app.winl.is_open();
}

// Those who sell something are asked for it instead.
Actor* BusyPlayer::nearest_player(const World& world) {
    Vec3 here = world.actors.player->position();
    Actor* nearest = nullptr;
    for (Actor* other : world.actors.pcs.all()) {
        bool sells = world.actors.pm_titles.contains(other->id);
        if (!sells && (!nearest || flat(other->position(), here) < flat(nearest->position(), here))) {
            nearest = other;
        }
    }
    return nearest;
}

// Another player, who is asked what one wants of him. Whoever is greeted waits for a while.
Task<> BusyPlayer::greet_somebody(World& world) {
    constexpr int TRIES = 3;
    constexpr double TO_HEAR_IT = 1.5;
    if (!nearest_player(world)) {
        co_await walk(world, SQUARE);
    }
    Ref<Actor> other = nearest_player(world);
    for (int i = 0; i < TRIES && other && !_app.winl.is_open(); ++i) {
        _app.chat.chat_send(format("@%s หวัดดี", other->known_as()));
        co_await seconds(TO_HEAR_IT);
        if (other) {
            co_await walk(world, other->position() + Vec3{0, 0, 25});
        }
        if (other) {
            co_await tap_on(world, *other);
        }
    }
}

Task<> BusyPlayer::meet_somebody(World& world) {
    co_await greet_somebody(world);
    if (_app.winl.is_open()) {
        ++_feats["pop-ups"];
        co_await trade();
    }
}

Task<> BusyPlayer::tap_on(World& world, Actor& other) {
    Vec3 chest = other.position() + Vec3{0, other.height * 0.6f, 0};
    Vec3 way = chest - world.actors.player->position();
    world.camera.cam_yaw = std::atan2(-way.x, -way.z);
    co_await frames(2);
    co_await tap(world.camera.project(chest).value_or(Vec2{}));
}

Task<> BusyPlayer::hunt(World& world) {
    constexpr double LONGEST = 40;
    constexpr int PREY = 2;
    co_await walk(world, is_village(world) ? MEADOW : DEN);
    int before = _feats["kills"];
    for (double end = now() + LONGEST; now() < end && !world.actors.dead() && _feats["kills"] < before + PREY;) {
        co_await strike(world);
    }
}

Task<> BusyPlayer::strike(World& world) {
    if (world.actors.riding()) {
        co_await press("veh");
        co_await seconds(2);
    }
    if (!world.targeting.auto_attack) {
        co_await press("attack");
    }
    _prey = world.targeting.target;
    int succeeded = world.skills.sk_stat().ok;
    co_await press("skill", any_skill());
    co_await seconds(random_real(0.5, 2));
    _feats["skills"] += world.skills.sk_stat().ok > succeeded;
}

// One of those that lie on the buttons.
int64_t BusyPlayer::any_skill() const {
    constexpr int BUTTONS = 6;
    std::vector<int64_t> filled;
    for (int64_t button = 0; button < BUTTONS; ++button) {
        if (!_app.hud_feed.slot_key(button).empty()) {
            filled.push_back(button);
        }
    }
    return filled.empty() ? 0 : filled[size_t(random_integer(0, int64_t(filled.size()) - 1))];
}

Task<> BusyPlayer::pick_up(World& world) {
    constexpr double LONGEST = 10;
    world.targeting.set_target(nullptr);
    co_await press("pick");
    for (double end = now() + LONGEST; now() < end && !world.drops.drops.empty() && !world.actors.dead();) {
        co_await next_frame();
    }
}

Task<> BusyPlayer::ride(World& world) {
    bool rode = world.actors.riding();
    co_await press("veh");
    for (double end = now() + 5; now() < end && world.actors.riding() == rode;) {
        co_await next_frame();
    }
    _feats["rides"] += world.actors.riding() && !rode;
}

// The way through it leads out of this world, so arriving there is noticed elsewhere.
Task<> BusyPlayer::go_through_gate(World& world) {
    const Value& gate = at(world.tables.gates, size_t(0));
    Vec3 middle = (WorldMap::g2v(at(gate, "min")) + WorldMap::g2v(at(gate, "max"))) * 0.5f;
    co_await walk(world, middle);
    FreshHand hand(_app);
    co_await hand.press("เข้าสู่แผนที่ ›");
    co_await seconds(6);
}

Task<> BusyPlayer::die(World& world) {
    constexpr double LONGEST = 60;
    co_await walk(world, DEN);
    for (double end = now() + LONGEST; now() < end && !world.actors.dead();) {
        co_await strike(world);
    }
}

Task<> BusyPlayer::get_up(World& world) {
    FreshHand hand(_app);
    co_await hand.press("ฟื้นที่จุดเกิด");
    for (double end = now() + 8; now() < end && world.actors.dead();) {
        co_await next_frame();
    }
    _feats["rebirths"] += !world.actors.dead();
}

// The gateway cuts the connection, and the game is expected to come back by itself.
Task<> BusyPlayer::lose_network(World&) {
    HttpRequest request;
    co_await request.get(game_address("/practice/close?code=1011&who=" + net().user));
    co_await seconds(3);
}

// ---- parts of them

// The server may put the character back in the middle of it.
Task<> BusyPlayer::walk(World& world, Vec3 place) {
    constexpr double LONGEST = 60;
    constexpr float THERE = 5;
    place.y = world.map.ground_y(place.x, place.z, 0).value_or(0);
    double end = now() + LONGEST;
    for (int attempt = 0; attempt < 3 && flat(world.actors.player->position(), place) > THERE; ++attempt) {
        world.targeting.auto_attack = false;
        world.movement.walk_to(place);
        while (now() < end && !world.movement.path().empty() && !world.actors.dead()) {
            co_await next_frame();
        }
        co_await seconds(0.5);
    }
}

Task<> BusyPlayer::push_stick(Vec2 way, double length) {
    const WalkStick& stick = _app.phone->stick;
    _thumb.press(stick.centre_on_screen());
    co_await next_frame();
    _thumb.move(way * stick.radius_on_screen());
    co_await seconds(length);
    let_go();
    co_await frames(2);
}

Task<> BusyPlayer::tap(Vec2 pixel) {
    _thumb.press(pixel);
    co_await frames(2);
    let_go();
    co_await frames(2);
}

Task<> BusyPlayer::press(std::string action, int64_t argument) {
    for (const HudPart* part : _app.phone->all<HudPart>()) {
        for (const HudHit& hit : part->hits()) {
            if (hit.action == action && as_integer(hit.argument) == argument && hit.control) {
                co_await tap(hit.control->screen_rect().centre());
                co_return;
            }
        }
    }
}

void BusyPlayer::let_go() {
    _thumb.lift();
    _other_thumb.lift();
}

// ---- where it stands

Task<std::optional<float>> BusyPlayer::drift() {
    constexpr double OUT_OF_ANY_TUNNEL = 14;
    co_await be_there();
    // From now on the network is good, and one more step tells both sides where the character is.
    HttpRequest request;
    co_await request.get(game_address("/practice/trouble"));
    co_await request.get(game_address("/practice/trouble?who=" + net().user));
    co_await seconds(OUT_OF_ANY_TUNNEL);
    if (World* world = _app.now.shown()) {
        world->targeting.set_target(nullptr);
        co_await push_stick(any_direction(), 1);
    }
    co_await seconds(2);
    World* world = _app.now.shown();
    if (!world || world->actors.dead()) {
        co_return std::nullopt;
    }
    Vec3 before = world->actors.player->position();
    std::string map = _map;
    _app.session.do_leave();
    co_await be_there();
    if (!_app.now.shown()) {
        co_return std::nullopt;
    }
    constexpr float ELSEWHERE = 1e6f;
    co_return map == _map ? flat(before, _app.now.world->actors.player->position()) : ELSEWHERE;
}

}  // namespace velkor
