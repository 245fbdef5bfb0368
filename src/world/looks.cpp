#include "world/looks.h"

#include "engine/base/time.h"
#include "models/gear/gear.h"
#include "models/gfx.h"
#include "models/pc_model.h"

#include <set>

namespace velkor {
namespace {

// The classes whose simple body is a man's.
constexpr uint32_t MALE = 1 | 2 | 16 | 256 | 512 | 1024 | 4096 | 16384 | 262144;
constexpr std::string_view MAN = "data/char/m_0.glb", WOMAN = "data/char/w_0.glb";

// The bodies, and each of the map's monsters once.
std::vector<std::string> wanted_models(const WorldBase& base) {
    std::vector<std::string> wanted{std::string(MAN), std::string(WOMAN)};
    std::set<std::string_view> known;
    for (const Value& key : list(base.tables.map_info, "crows")) {
        std::string_view file = text(at(base.tables.crow_tab, as_text(key)), "g");
        if (!file.empty() && known.insert(file).second) {
            wanted.push_back("data/crow/" + std::string(file));
        }
    }
    return wanted;
}

}  // namespace

Looks::Looks(WorldBase& base) : _base(base), _capsule(make_mesh(capsule_shape(4, 18))) {}

Task<> Looks::preload() {
    std::vector<std::string> wanted = wanted_models(_base);
    // All are asked in each frame: whose model is read begins with its textures then.
    auto loads = [this](const std::string& path) { return _shelf.ask(path) == ModelShelf::LOADING; };
    while (auto left = std::ranges::count_if(wanted, loads)) {
        _base.signals.load_progress(0.95 - 0.25 * double(left) / double(wanted.size()), "ตัวละคร / มอนสเตอร์");
        co_await next_frame();
    }
}

// ---- simple models

void Looks::assign_model(Actor& actor, std::string path, float scale, Color color) {
    std::erase_if(_pending, [&](const Pending& pending) { return pending.actor == &actor; });
    if (ModelPtr model = path.empty() ? nullptr : _shelf.get(path)) {
        show_model(actor, model->instantiate(), scale);
        return;
    }
    MaterialPtr& material = _capsule_colors[color.rgba8()];
    if (!material) {
        material = std::make_shared<Material>();
        material->base_color = color;
        material->lit = false;
    }
    actor.set_placeholder(_capsule, material);
    if (!path.empty()) {
        _pending.push_back({&actor, std::move(path), scale});
    }
}

void Looks::poll_pending() {
    std::erase_if(_pending, [this](const Pending& pending) {
        if (!pending.actor) {
            return true;
        }
        ModelShelf::State state = _shelf.ask(pending.path);
        if (state == ModelShelf::READY) {
            show_model(*pending.actor, _shelf.get(pending.path)->instantiate(), pending.scale);
        }
        return state == ModelShelf::READY || (state == ModelShelf::MISSING && !is_coming(pending.path));
    });
}

// Many may wait for one pack.
bool Looks::is_coming(const std::string& path) {
    if (_fetching.contains(path)) {
        return true;
    }
    std::string pack = _base.host.fetch_lazy ? _base.host.crow_pack(path) : "";
    if (pack.empty()) {
        return false;
    }
    _fetching.insert(path);
    _base.life.start(fetch(path, std::move(pack)));
    return true;
}

Task<> Looks::fetch(std::string path, std::string pack) {
    // A pack that is here already answers at once, while those who wait are being gone through.
    co_await next_frame();
    bool there = co_await _base.host.fetch_lazy(std::move(pack));
    if (!there || _shelf.ask(path) == ModelShelf::MISSING) {
        std::erase_if(_pending, [&](const Pending& pending) { return pending.path == path; });
    }
    _fetching.erase(path);
}

void Looks::show_model(Actor& actor, Own<Node3D> model, float scale) {
    if (Dressed* dressed = actor.find_attached<Dressed>(); dressed && dressed->vehicle) {
        dressed->vehicle->unmount();
    }
    actor.set_model(std::move(model), scale);
    if (driver_of(actor)) {
        show_ride(actor);
    }
    remodelled(actor);
}

// ---- players

void Looks::set_pc_model(Actor& actor) {
    bool male = look_of(actor).cls & MALE;
    assign_model(actor, std::string(male ? MAN : WOMAN), 1, {0.3f, 0.6f, 1});
    if (PcModel::available()) {
        queue_look(actor);
    }
}

void Looks::queue_look(Actor& actor) {
    if (std::ranges::find(_look_q, &actor, &Ref<Actor>::get) == _look_q.end()) {
        _look_q.insert(actor.own ? _look_q.begin() : _look_q.end(), &actor);
    }
}

Look Looks::look_of(const Actor& actor) const {
    if (actor.own) {
        return Look::from(_base.me);
    }
    Look look = Look::from(actor.info);
    int64_t character = integer(actor.info, "id", -1);
    if (auto worn = pc_puton.find(character); worn != pc_puton.end()) {
        look.puton = worn->second;
    }
    if (auto grades = pc_grade.find(character); grades != pc_grade.end()) {
        look.grade = grades->second;
    }
    return look;
}

Worn Looks::worn(const Actor& actor) const {
    return actor.own ? Worn::from(at(_base.me, "puton")) : look_of(actor).puton;
}

void Looks::forget(Actor& actor) { actor.attached<Dressed>().look = {}; }

void Looks::show_gear(Actor& actor) const {
    if (const Dressed* dressed = actor.find_attached<Dressed>(); dressed && dressed->gear) {
        dressed->gear->set_visible(actor.own || _base.options.fx_others);
    }
}

bool Looks::dress(Actor& actor, const Look& look) {
    if (!pc_model().ready(look)) {
        return false;
    }
    if (Own<Node3D> model = pc_model().build(look)) {
        // The simple body isn't wanted any more.
        std::erase_if(_pending, [&](const Pending& pending) { return pending.actor == &actor; });
        auto& dressed = actor.attached<Dressed>();
        dressed.look = look;
        dressed.gear = &add_gear(*model, look, {&_base.wfx.fx, actor.own, _base.options.gq});
        show_gear(actor);
        show_model(actor, std::move(model), 1);
    }
    return true;
}

void Looks::look_tick() {
    constexpr int MOST = 4;
    constexpr double BUDGET = 0.006;
    double began = real_now();
    int built = 0;
    std::erase_if(_look_q, [&](const Ref<Actor>& actor) {
        if (!actor) {
            return true;
        }
        if (built == MOST || real_now() - began > BUDGET) {
            return false;
        }
        Look look = look_of(*actor);
        if (actor->attached<Dressed>().look == look) {
            return true;
        }
        bool done = dress(*actor, look);
        built += done;
        return done;
    });
}

// ---- vehicles

void Looks::show_ride(Actor& actor) {
    Ref<Vehicle>& vehicle = actor.attached<Dressed>().vehicle;
    if (vehicle && !driver_of(actor)) {
        vehicle->unmount();
    }
    if (!mount(actor) && std::ranges::find(_mounting, &actor, &Ref<Actor>::get) == _mounting.end()) {
        _mounting.emplace_back(&actor);
    }
}

void Looks::ride_along(Actor& guest, Actor* driver) {
    Ref<Actor>& present = guest.attached<Dressed>().driver;
    if (present.get() != driver) {
        present = driver;
        show_ride(guest);
    }
}

// Who steers what it rides, maybe itself; null for those on foot.
Actor* Looks::driver_of(Actor& actor) {
    const Dressed* dressed = actor.find_attached<Dressed>();
    Actor* driver = dressed && dressed->driver ? dressed->driver.get() : &actor;
    return driver->riding ? driver : nullptr;
}

bool Looks::mount(Actor& actor) {
    Ref<Vehicle>& vehicle = actor.attached<Dressed>().vehicle;
    Actor* driver = driver_of(actor);
    if (!driver || vehicle || !actor.model) {
        return true;
    }
    Look look = look_of(actor);
    Vehicle::Ride ride{.item = worn(*driver)[Slot::VEHICLE],
                       .class_index = PcModel::class_index(look.cls),
                       .parts = {},
                       .along = driver != &actor};
    for (const auto& [place, item] : _base.host.veh_acc(*driver)) {
        ride.parts.push_back(Id::from(item));
    }
    if (!Vehicle::ready(ride)) {
        return false;
    }
    vehicle = Vehicle::mount(actor, ride);
    if (vehicle && Gfx::char_lit) {
        Gfx::lit_model(actor, true);
    }
    return true;
}

void Looks::tick() {
    poll_pending();
    look_tick();
    std::erase_if(_mounting, [this](const Ref<Actor>& actor) { return !actor || mount(*actor); });
}

}  // namespace velkor
