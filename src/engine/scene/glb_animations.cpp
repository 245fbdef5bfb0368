/*
 * Builds a Clip from each glTF animation, up to a fixed number. ClipReader goes through the
 * channels, finds the path that each one moves, reads its times and then its values, and gathers
 * positions, turns and sizes of the same path in one Track. Step and cubic keys are rewritten as
 * plain keys with more times, so that a Clip needs no mark for the kind. One reader serves all
 * animations: its cache of times is shared between clips, while the track numbers start afresh for
 * each.
 */
#include "engine/scene/glb_animations.h"

#include <algorithm>
#include <array>
#include <bit>
#include <unordered_map>

namespace engine {
namespace {

using Times = std::shared_ptr<const std::vector<float>>;

class ClipReader {
public:
    ClipReader(const GlbNodes& nodes, GlbAccessors& numbers) : _nodes(nodes), _numbers(numbers) {}

    ClipPtr read(const Value& animation) {
        auto clip = std::make_shared<Clip>();
        _clip = clip.get();
        _track_numbers.clear();
        clip->name = text(animation, "name");
        const List& channels = list(animation, "channels");
        for (const Value& channel : std::span(channels.begin(), std::min(channels.size(), GLB_MOST_CHANNELS))) {
            const Value& sampler = at(at(animation, "samplers"), size_t(integer(channel, "sampler", -1)));
            add(at(channel, "target"), sampler);
        }
        const Value& extras = at(animation, "extras");
        // Has to come after the channels, which raise the length to their last key. A length in
        // the extras replaces that, even with a shorter one, and the result is kept from 0 to 1e6.
        clip->length = std::clamp(real(extras, "length", clip->length), 0.0, 1e6);
        clip->loops = truth(extras, "loops");
        return clip;
    }

private:
    void add(const Value& target, const Value& sampler) {
        std::optional<std::string> path;
        // A path in the extras wins over the node number, so a track can move something that isn't
        // a node of the file.
        if (const Value& own = at(at(target, "extras"), "path"); own.is_string()) {
            path = as_text(own);
        } else {
            path = _nodes.path_of(integer(target, "node", -1));
        }
        Times times = read_times(integer(sampler, "input", -1));
        // Paths are made of many names, so that a small file could hold gigabytes of them.
        if (!path || times->empty() || !_numbers.take(sizeof(Track) + path->size())) {
            return;
        }
        // The number offered here is the index that the next push_back will fill, so a new path
        // must get its track at once. A known path leads back to its track: translation and
        // rotation of one node end up side by side.
        auto [known, is_new] = _track_numbers.try_emplace(*path, _clip->tracks.size());
        if (is_new) {
            _clip->tracks.push_back({.path = *path});
        }
        Track& track = _clip->tracks[known->second];
        std::string_view what = text(target, "path");
        if (what == "translation") {
            track.positions = read_keys<Vec3>(times, sampler);
        } else if (what == "rotation") {
            track.turns = read_keys<Quat>(times, sampler);
        } else if (what == "scale") {
            track.sizes = read_keys<Vec3>(times, sampler);
        }
        _clip->length = std::max(_clip->length, double(times->back()));
    }

    // Tracks that were recorded together share their times, whatever the file makes of them.
    Times read_times(int64_t accessor) {
        // A new accessor gets a null entry here, which is filled at the end. Broken or unsorted
        // times are kept as an empty vector, not as null, so they aren't read again.
        if (Times known = _times[accessor]) {
            return known;
        }
        std::vector<float> times = _numbers.read<float>(accessor);
        if (!std::is_sorted(times.begin(), times.end())) {
            times.clear();
        }
        // Different accessors with equal numbers get the same pointer, as long as they are read
        // one after the other.
        bool same_as_last = _last_times && *_last_times == times;
        _last_times = same_as_last ? _last_times : std::make_shared<std::vector<float>>(std::move(times));
        return _times[accessor] = _last_times;
    }

    template <class T>
    Keys<T> read_keys(const Times& times, const Value& sampler) {
        std::vector<T> values = _numbers.read<T>(integer(sampler, "output", -1));
        std::string_view way = text(sampler, "interpolation");
        // A cubic sampler has three values for each time, so 4 times need 12 values.
        size_t each = way == "CUBICSPLINE" ? 3 : 1;
        if (values.size() < times->size() * each) {
            return {};
        }
        if (each == 3) {
            return curve(*times, values);
        }
        return way == "STEP" ? steps(*times, values)
                             : Keys<T>{times, std::make_shared<std::vector<T>>(std::move(values))};
    }

    // Every key holds until right before the next.
    template <class T>
    Keys<T> steps(const std::vector<float>& times, const std::vector<T>& values) {
        constexpr float MOMENT = 1e-4f;
        std::vector<float> new_times;
        std::vector<T> new_values;
        for (size_t i = 0; i < times.size(); ++i) {
            if (i > 0) {
                // The old value is repeated just before the new key, but no earlier than the
                // previous time, so that the times stay sorted. Keys A at 0 and B at 1 become A at
                // 0, A at 0.9999 and B at 1.
                new_times.push_back(std::max(times[i] - MOMENT, times[i - 1]));
                new_values.push_back(values[i - 1]);
            }
            new_times.push_back(times[i]);
            new_values.push_back(values[i]);
        }
        return keys<T>(std::move(new_times), std::move(new_values));
    }

    // Each key has the slopes on both sides around its value. Straight pieces look the same when they are short.
    template <class T>
    Keys<T> curve(const std::vector<float>& times, const std::vector<T>& values) {
        constexpr float PIECE = 1.f / 30;
        constexpr int MOST_PIECES = 30;
        std::vector<float> new_times;
        std::vector<T> new_values;
        for (size_t i = 0; i + 1 < times.size(); ++i) {
            float length = times[i + 1] - times[i];
            // A span of 0.25 comes to 7.5 and is cut into 7 pieces. Two equal times still give one
            // piece, and a span of 2 stops at 30.
            int pieces = int(std::clamp(length / PIECE, 1.f, float(MOST_PIECES)));
            if (!_numbers.take(size_t(pieces) * sizeof(T))) {
                return {};
            }
            for (int piece = 0; piece < pieces; ++piece) {
                float t = float(piece) / float(pieces);
                new_times.push_back(times[i] + length * t);
                new_values.push_back(on_curve(&values[i * 3 + 1], length, t));
            }
        }
        // The loop writes only the start of each span, so the last key is added here. Its value is
        // the middle one of the last three: with 4 times, values[10].
        new_times.push_back(times.back());
        new_values.push_back(values[times.size() * 3 - 2]);
        return keys<T>(std::move(new_times), std::move(new_values));
    }

    // `at` is followed by the slope behind it, the slope before the next value, and that value.
    template <class T>
    static T on_curve(const T* at, float length, float t) {
        using Numbers = std::array<float, sizeof(T) / sizeof(float)>;
        float t2 = t * t, t3 = t2 * t;
        // The cubic Hermite weights. At t = 0 they are 1, 0, 0, 0 and give the first value, at t =
        // 1 they are 0, 0, 0, 1 and give the last. The slopes are per unit of time, hence the
        // factor `length`.
        const float shares[] = {2 * t3 - 3 * t2 + 1, (t3 - 2 * t2 + t) * length, (t3 - t2) * length, 3 * t2 - 2 * t3};
        Numbers sum{};
        for (size_t i = 0; i < 4; ++i) {
            Numbers part = std::bit_cast<Numbers>(at[i]);
            for (size_t k = 0; k < sum.size(); ++k) {
                sum[k] += part[k] * shares[i];
            }
        }
        return std::bit_cast<T>(sum);
    }

    const GlbNodes& _nodes;
    GlbAccessors& _numbers;
    std::unordered_map<int64_t, Times> _times;
    Times _last_times;

    Clip* _clip = nullptr;
    std::unordered_map<std::string, size_t> _track_numbers;  // by path
};

}  // namespace

std::vector<ClipPtr> read_clips(const Value& json, const GlbNodes& nodes, GlbAccessors& numbers) {
    ClipReader reader(nodes, numbers);
    std::vector<ClipPtr> clips;
    const List& animations = list(json, "animations");
    for (const Value& animation : std::span(animations.begin(), std::min(animations.size(), GLB_MOST_CLIPS))) {
        clips.push_back(reader.read(animation));
    }
    return clips;
}

}  // namespace engine
