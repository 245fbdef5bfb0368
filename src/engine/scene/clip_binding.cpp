#include "engine/scene/clip_binding.h"

#include <algorithm>

namespace engine {
namespace {

Node* find_node(Node& root, std::string_view path) {
    Node* node = &root;
    std::string_view rest = path;
    while (node && !rest.empty()) {
        size_t end = std::min(rest.find('/'), rest.size());
        node = node->child(rest.substr(0, end));
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }
    return node ? node : root.find(path.substr(path.rfind('/') + 1));
}

// Between neighbouring keys, along the shorter way; not of length one.
Quat between_keys(Quat a, Quat b, float t) {
    constexpr float FAR = 0.9f;  // 52 degrees; nearer ones turn evenly enough on a straight line
    float cosine = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
    float from = 1 - t, to = t;
    if (std::abs(cosine) < FAR) {
        float angle = std::acos(std::abs(cosine)), whole = std::sin(angle);
        from = std::sin(from * angle) / whole;
        to = std::sin(to * angle) / whole;
    }
    to = cosine < 0 ? -to : to;
    return {a.x * from + b.x * to, a.y * from + b.y * to, a.z * from + b.z * to, a.w * from + b.w * to};
}

}  // namespace

// ---- which track moves what

void ClipBinding::start(ClipPtr clip, Node* root) {
    _clip = std::move(clip);
    _root = root;
    bind();
    _share = -1;
}

void ClipBinding::bind() {
    Bound old = std::exchange(_bound, {});
    if (!_root) {
        return;
    }
    _bound.rests.reserve(_clip->tracks.size());
    for (const Track& track : _clip->tracks) {
        _bound.add_track(track, *_root);
    }
    for (Target& target : _bound.targets) {
        remember(target, old);
    }
}

void ClipBinding::Bound::add_track(const Track& track, Node& root) {
    size_t colon = track.path.find(':');
    bool bones = colon != std::string::npos;
    Target* target = target_for(root, std::string_view(track.path).substr(0, colon), bones);
    int bone = target && bones ? target->skeleton->find_bone(track.target()) : -1;
    if (!target || bones != (bone >= 0)) {
        return;
    }
    const PoseParts& rest = rests.emplace_back(bones ? target->skeleton->bone(bone).rest : target->node->placement());
    Channel channel{.positions = &rest.position, .turns = &rest.turn, .sizes = &rest.size, .bone = bone};
    add_keys(track.positions, channel.positions, channel.position_times);
    add_keys(track.turns, channel.turns, channel.turn_times);
    add_keys(track.sizes, channel.sizes, channel.size_times);
    target->channels.push_back(channel);
}

ClipBinding::Target* ClipBinding::Bound::target_for(Node& root, std::string_view node_path, bool bones) {
    auto* node = dynamic_cast<Node3D*>(find_node(root, node_path));
    auto* skeleton = bones ? dynamic_cast<Skeleton*>(node) : nullptr;
    if (!node || bones != (skeleton != nullptr)) {
        return nullptr;
    }
    for (Target& target : targets) {
        if (target.node == node && target.skeleton == skeleton) {
            return &target;
        }
    }
    return &targets.emplace_back(Target{node, skeleton, skeleton ? skeleton->revision() : 0, {}, {}});
}

template <class T>
void ClipBinding::Bound::add_keys(const Keys<T>& keys, const T*& first, uint32_t& timeline) {
    if (!keys || keys.values->size() < keys.times->size()) {
        return;
    }
    uint32_t next_number = uint32_t(timelines.size());
    timeline = timeline_numbers.try_emplace(keys.times.get(), next_number).first->second;
    if (timeline == next_number) {
        timelines.push_back({keys.times});
    }
    values.push_back(keys.values);
    first = keys.values->data();
}

// ---- going over from one clip to the next

void ClipBinding::remember(Target& target, const Bound& old) const {
    target.before.resize(target.channels.size());
    auto known = std::find_if(old.targets.begin(), old.targets.end(),
                              [&](const Target& t) { return t.node == target.node && t.skeleton == target.skeleton; });
    if (known == old.targets.end()) {
        return;
    }
    std::unordered_map<int, size_t> old_channels;
    for (size_t i = 0; i < known->channels.size(); ++i) {
        old_channels[known->channels[i].bone] = i;
    }
    for (size_t i = 0; i < target.channels.size(); ++i) {
        if (auto same = old_channels.find(target.channels[i].bone); same != old_channels.end()) {
            target.before[i] = old.last(*known, same->second, _share);
        }
    }
}

ClipBinding::Before ClipBinding::Bound::last(const Target& target, size_t channel, float share) const {
    const Before& before = target.before[channel];
    if (share < 0) {
        return before;
    }
    PoseParts now = sample(target.channels[channel]);
    return {true, before.known && share < 1 ? mix(before.parts, now, share) : now};
}

// ---- posing

void ClipBinding::Timeline::move_to(float time) {
    const std::vector<float>& all = *times;
    // Time mostly moves on by less than a key.
    if (!(all[key] <= time && time < all[next])) {
        next = size_t(std::upper_bound(all.begin(), all.end(), time) - all.begin());
        key = next > 0 ? next - 1 : 0;
        next = std::min(next, all.size() - 1);
    }
    float length = all[next] - all[key];
    between = length > 0 ? std::clamp((time - all[key]) / length, 0.f, 1.f) : 0;
}

PoseParts ClipBinding::Bound::sample(const Channel& channel) const {
    const Timeline& p = timelines[channel.position_times];
    const Timeline& t = timelines[channel.turn_times];
    const Timeline& s = timelines[channel.size_times];
    return {mix(channel.positions[p.key], channel.positions[p.next], p.between),
            between_keys(channel.turns[t.key], channel.turns[t.next], t.between),
            mix(channel.sizes[s.key], channel.sizes[s.next], s.between)};
}

bool ClipBinding::bones_changed() const {
    return std::any_of(_bound.targets.begin(), _bound.targets.end(), [](const Target& target) {
        return target.node && target.skeleton && target.skeleton->revision() != target.revision;
    });
}

void ClipBinding::pose(float time, float share) {
    if (bones_changed()) {
        bind();
    }
    for (size_t i = 1; i < _bound.timelines.size(); ++i) {
        _bound.timelines[i].move_to(time);
    }
    for (Target& target : _bound.targets) {
        if (target.node) {
            pose(target, share);
        }
    }
    _share = share;
}

void ClipBinding::pose(Target& target, float share) const {
    std::span<Placement> bones = target.skeleton ? target.skeleton->begin_posing() : std::span<Placement>();
    for (size_t i = 0; i < target.channels.size(); ++i) {
        const Channel& channel = target.channels[i];
        PoseParts parts = _bound.sample(channel);
        if (share < 1 && target.before[i].known) {
            parts = mix(target.before[i].parts, parts, share);
        }
        if (channel.bone < 0) {
            target.node->set_placement(parts.placement());
        } else {
            bones[size_t(channel.bone)] = parts.placement();
        }
    }
}

}  // namespace engine
