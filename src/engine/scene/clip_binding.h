// A clip on its way into a skeleton: knows which track moves which bone, and writes their poses. A part of the player.
#pragma once

#include "engine/scene/clip.h"
#include "engine/scene/pose_parts.h"
#include "engine/scene/skeleton.h"

#include <memory>
#include <unordered_map>
#include <vector>

namespace engine {

class ClipBinding {
public:
    void start(ClipPtr clip, Node* root);
    // `share` is how much the clip counts against the poses that were written before it started.
    void pose(float time, float share);

private:
    // Where a time lies between the keys of all tracks that were recorded together.
    struct Timeline {
        std::shared_ptr<const std::vector<float>> times;
        size_t key = 0, next = 0;
        float between = 0;

        void move_to(float time);
    };
    // Parts without keys have one, from the rest pose, on timeline 0, which stands still.
    struct Channel {
        const Vec3* positions;
        const Quat* turns;
        const Vec3* sizes;
        uint32_t position_times = 0, turn_times = 0, size_times = 0;
        int bone = -1;
    };
    struct Before {
        bool known = false;
        PoseParts parts;
    };
    // What moves one skeleton, or one other node.
    struct Target {
        Ref<Node3D> node;
        Skeleton* skeleton = nullptr;  // the same node, when its bones are meant
        uint32_t revision = 0;
        std::vector<Channel> channels;
        std::vector<Before> before;  // one for each of them
    };
    struct Bound {
        std::vector<Timeline> timelines{1};
        std::unordered_map<const void*, uint32_t> timeline_numbers;
        std::vector<std::shared_ptr<const void>> values;  // kept while channels point into them
        std::vector<PoseParts> rests;
        std::vector<Target> targets;

        void add_track(const Track& track, Node& root);
        Target* target_for(Node& root, std::string_view node_path, bool bones);
        template <class T>
        void add_keys(const Keys<T>& keys, const T*& first, uint32_t& timeline);
        PoseParts sample(const Channel& channel) const;
        // Where a channel left its bone.
        Before last(const Target& target, size_t channel, float share) const;
    };

    void bind();
    void remember(Target& target, const Bound& old) const;
    bool bones_changed() const;
    void pose(Target& target, float share) const;

    ClipPtr _clip;
    Ref<Node> _root;
    Bound _bound;
    float _share = -1;  // of the last pose; negative when there was none since the start
};

}  // namespace engine
