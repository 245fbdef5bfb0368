#include "world/vehicle.h"

#include "engine/base/prof.h"
#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "engine/scene/bone_follower.h"
#include "engine/scene/skeleton.h"
#include "models/pc_model.h"

namespace velkor {
namespace {

constexpr float SECOND_SEAT = -5;

// What a rider does, numbered from 1 in the table's names of clips.
constexpr std::string_view ROLES[] = {"stay", "walk", "run", "boost"};

// Vehicles and the clips of riders: few files, for everyone who rides.
ModelShelf& shelf() {
    static ModelShelf models;
    return models;
}

const Value& row_of(Id item) { return at(at(Vehicle::data(), "items"), item.key()); }

// What an item is on a rider of this class, without the ending of its kind.
std::string name_of(Id item, int class_index, std::string_view ending) {
    std::string name = lower_case(as_text(at(at(PcModel::wear(), item.key()), size_t(class_index))));
    if (name.ends_with(ending)) {
        name.resize(name.size() - ending.size());
    }
    return name;
}

const Value& model_of(const Vehicle::Ride& ride) {
    return at(at(Vehicle::data(), "vcf"), name_of(ride.item, ride.class_index, ".vcf"));
}

std::string model_path(const Value& model) { return "data/veh/" + std::string(text(model, "glb")); }

// The file of a rider's clip; empty when there is none for this kind of vehicle.
std::string clip_path(const Vehicle::Ride& ride, size_t role) {
    constexpr int BASE[] = {0, 21, 29, 33};
    const Value& row = row_of(ride.item);
    int64_t type = as_integer(at(row, size_t(0))), sub_type = as_integer(at(row, 1));
    if (type < Vehicle::BOARD || type > Vehicle::CART) {
        return {};
    }
    const Value& names = at(at(Vehicle::data(), "anim"), PcModel::sex_of(ride.class_index));
    std::string_view name;
    if (type == Vehicle::BOARD) {
        name = text(names, format("%d,17", role + 1));
    } else {
        std::string_view usual = text(names, format("%d,%d", BASE[type], role + 1));
        name = text(names, format("%d,%d", BASE[type] + sub_type, role + 1), usual);
    }
    return name.empty() ? std::string() : "data/pc/anim/" + lower_case(name) + ".glb";
}

// Those of riders, and for everything else the clips on foot. Null when there are none for riders.
ClipLibraryPtr riding_clips(const Vehicle::Ride& ride, const ClipLibrary& on_foot) {
    auto clips = std::make_shared<ClipLibrary>();
    for (size_t role = 0; role < std::size(ROLES); ++role) {
        ModelPtr file = shelf().get(clip_path(ride, role));
        if (ClipPtr clip = file ? file->first_clip() : nullptr) {
            clips->add(ROLES[role], clip);
        }
    }
    if (clips->empty()) {
        return nullptr;
    }
    for (const ClipLibrary::Entry& entry : on_foot.entries()) {
        if (!clips->find(entry.name)) {
            clips->add(entry.name, entry.clip);
        }
    }
    return clips;
}

// Empty when the vehicle has none for it.
std::string clip_for(const AnimationPlayer& vehicle, std::string_view role) {
    std::vector<std::string> clips = vehicle.clips();
    auto found = std::ranges::find_if(clips, [&](const std::string& n) { return lower_case(n).ends_with(role); });
    return found == clips.end() ? std::string() : *found;
}

void set_clips(Actor& rider, ClipLibraryPtr clips) {
    rider.ap->set_library(std::move(clips));
    if (!rider.dead) {
        rider.cur_anim.clear();
        rider.play_state();
    }
}

}  // namespace

const Record& Vehicle::data() { return tables().record("data/vehicles.json"); }

bool Vehicle::ready(const Ride& ride) {
    const Value& row = row_of(ride.item);
    if (!row.is_array()) {
        return true;
    }
    bool loading = false;
    for (size_t role = 0; role < std::size(ROLES); ++role) {
        std::string path = clip_path(ride, role);
        loading |= !path.empty() && shelf().ask(path) == ModelShelf::LOADING;
    }
    if (as_integer(at(row, size_t(0))) == BOARD) {
        return !pc_model().loading(name_of(ride.item, ride.class_index, "")) && !loading;
    }
    for (Id part : ride.parts) {
        loading |= pc_model().loading(name_of(part, ride.class_index, ".vps"));
    }
    const Value& model = model_of(ride);
    return (model.is_null() || shelf().ask(model_path(model)) != ModelShelf::LOADING) && !loading;
}

Vehicle* Vehicle::mount(Actor& rider, const Ride& ride) {
    const Value& row = row_of(ride.item);
    if (!rider.model || !row.is_array()) {
        return nullptr;
    }
    bool board = as_integer(at(row, size_t(0))) == BOARD;
    if (!board && !shelf().get(model_path(model_of(ride)))) {
        return nullptr;
    }
    auto& vehicle = rider.add<Vehicle>(rider, ride);
    vehicle.update(0);
    return &vehicle;
}

Vehicle::Vehicle(Actor& rider, const Ride& ride)
    : _rider(rider),
      _model(rider.model),
      _on_foot(rider.model->placement()),
      _behind(ride.along ? Vec3{0, 0, SECOND_SEAT} : Vec3{}) {
    set_updating(true);
    if (as_integer(at(row_of(ride.item), size_t(0))) != BOARD) {
        add_model(ride);
        _scene->set_visible(!ride.along);
    } else if (!ride.along) {
        _board_want = name_of(ride.item, ride.class_index, "");
        wait_for_board(0);
    }
    ClipLibraryPtr on_foot = rider.ap ? rider.ap->library() : nullptr;
    if (ClipLibraryPtr clips = on_foot ? riding_clips(ride, *on_foot) : nullptr) {
        _base_lib = std::move(on_foot);
        set_clips(rider, std::move(clips));
    }
}

// ---- with a model of its own

void Vehicle::add_model(const Ride& ride) {
    const Value& model = model_of(ride);
    _scene = &add(shelf().get(model_path(model))->instantiate());
    for (Id part : ride.parts) {
        replace_part(name_of(part, ride.class_index, ".vps"));
    }
    _vap = _scene->first<AnimationPlayer>();
    if (_vap) {
        // By hand, so that the rider sits where the seat is in this very frame.
        _vap->set_self_running(false);
    }
    auto number = [&](std::string_view key, size_t axis) { return float(as_real(at(at(model, key), axis))); };
    auto& holder = anchor(std::string(text(model, "bone"))).add<Node3D>();
    float size = 1 / std::max(0.01f, float(real(model, "scale", 1)));
    holder.set_placement(Placement::sized({size, size, size}));
    _seat = &holder.add<Node3D>();
    Vec3 turn{radians(-number("rot", 0)), radians(-number("rot", 1)), radians(number("rot", 2))};
    _seat->set_placement(Placement::turned(turn).at({number("pos", 0), number("pos", 1), -number("pos", 2)}));
}

Node3D& Vehicle::anchor(const std::string& seat) {
    auto* skeleton = _scene->first<Skeleton>();
    if (skeleton && skeleton->find_bone(seat) >= 0) {
        return skeleton->add<BoneFollower>(seat);
    }
    auto* node = seat.empty() ? nullptr : dynamic_cast<Node3D*>(_scene->find(seat));
    return node ? *node : *_scene;
}

// Takes the place of the vehicle's own part of this kind, which is the last word of both names.
void Vehicle::replace_part(std::string_view part) {
    if (pc_model().add_part(*_scene, part, Slot::VEHICLE).empty()) {
        return;
    }
    size_t last_word = part.rfind('_');
    std::string ending = "_" + std::string(last_word == part.npos ? part : part.substr(last_word + 1));
    for (MeshNode* mesh : _scene->all<MeshNode>()) {
        std::string name = lower_case(mesh->name);
        if (contains(name, "_bs_") && name.ends_with(ending)) {
            mesh->hide();
        }
    }
}

void Vehicle::play(double seconds) {
    if (!_vap) {
        return;
    }
    std::string_view role = _rider.cur_anim == "walk" ? "walk" : _rider.cur_anim == "run" ? "run" : "stay";
    if (role != _cur) {
        std::string clip = clip_for(*_vap, role);
        clip = clip.empty() ? clip_for(*_vap, "stay") : clip;
        if (_vap->play(clip)) {
            _vap->current_clip()->loops = true;
            _cur = role;
        }
    }
    _vap->advance(seconds);
}

void Vehicle::hold_rider() {
    if (_model && (_seat || _behind != Vec3{})) {
        Placement seat = _seat ? _seat->seen_from(_rider).orthonormalized() : Placement();
        _model->set_placement(Placement().at(_behind) * seat * _on_foot);
    }
}

// ---- on a board

void Vehicle::wait_for_board(double seconds) {
    constexpr double PAUSE = 1;
    _bt -= seconds;
    if (_board_want.empty() || _bt > 0 || !_model) {
        return;
    }
    _bt = PAUSE;
    for (MeshNode* mesh : pc_model().add_part(*_model, _board_want, Slot::VEHICLE)) {
        _board_meshes.emplace_back(mesh);
        _board_want.clear();
    }
}

// ---- while it rides

void Vehicle::update(double seconds) {
    Prof::Span span("vehicle");
    constexpr int HIDDEN = 3;
    if (_rider.lod == HIDDEN) {
        return;
    }
    wait_for_board(seconds);
    play(seconds);
    hold_rider();
}

void Vehicle::unmount() {
    for (const Ref<Node>& mesh : _board_meshes) {
        if (mesh) {
            mesh->free();
        }
    }
    // A new model has places and clips of its own.
    if (_model && _model == _rider.model) {
        _model->set_placement(_on_foot);
        if (_base_lib && _rider.ap) {
            set_clips(_rider, _base_lib);
        }
    }
    free();
}

}  // namespace velkor
