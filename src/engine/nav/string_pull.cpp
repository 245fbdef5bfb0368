#include "engine/nav/string_pull.h"

namespace engine {
namespace {

// How far the way may run above or below the ground.
constexpr float height_error = 0.25f;

struct Corner {
    Vec3 point;
    int gate;  // at which the string touches it
};

// Two strings that start at the same point and lie tight along the left and the right ends of the gates so far. All
// points stand in one row: the left string's end first, then the common start, then on to the right string's end.
// Each point enters and leaves once, so that a long way costs no more than its length.
class Funnel {
public:
    Funnel(Vec3 start, size_t gates) : _row(2 * gates + 3), _start(int(gates) + 1), _left(_start), _right(_start) {
        _row[_start] = {start, -1};
    }

    void add_left(Corner c) { add(c, _left, _right, -1); }
    void add_right(Corner c) { add(c, _right, _left, 1); }

    std::vector<Corner> take_right_string() {
        for (int i = _start; i <= _right; ++i) {
            _passed.push_back(_row[i]);
        }
        return std::move(_passed);
    }

private:
    // `side` is 1 for the right string and -1 for the left one.
    void add(Corner c, int& end, int& other_end, int side) {
        // What bulges away from the new point no longer touches the string.
        while (end != _start && turn(_row[end - side], _row[end], c) * float(side) >= 0) {
            end -= side;
        }
        // The new point lies beyond the other string: both now run along that one first.
        while (end == _start && _start != other_end && is_beyond(_row[_start - side], c, side)) {
            _passed.push_back(_row[_start]);
            _start -= side;
            end = _start;
        }
        if (_row[end].point != c.point) {
            end += side;
            _row[end] = c;
        }
    }
    // From a start that stands in a gate, its two ends lie in opposite directions: neither is beyond the other.
    bool is_beyond(const Corner& other, const Corner& c, int side) const {
        Vec3 start = _row[_start].point, a = other.point - start, b = c.point - start;
        return turn(_row[_start], other, c) * float(side) >= 0 && a.x * b.x + a.z * b.z > 0;
    }
    static float turn(const Corner& a, const Corner& b, const Corner& c) { return left_of(a.point, b.point, c.point); }

    std::vector<Corner> _row;
    std::vector<Corner> _passed;
    int _start, _left, _right;
};

// Adds the end of a straight part, and before it the points without which it would leave the ground.
void add_straight(std::vector<Vec3>& way, Vec3 to, std::span<const Gate> crossed) {
    constexpr float any = std::numeric_limits<float>::infinity();
    // A line from the last point with a slope between these two keeps close to all that was passed since.
    float flattest = -any, steepest = any;
    auto slope_to = [&](Vec3 next, float more) {
        return (next.y + more - way.back().y) / std::max(ground_distance(way.back(), next), 1e-3f);
    };
    Vec3 start = way.back(), last = start;
    auto pass = [&](Vec3 next) {
        float slope = slope_to(next, 0);
        if (slope < flattest || slope > steepest) {
            way.push_back(last);
            flattest = -any;
            steepest = any;
        }
        flattest = std::max(flattest, slope_to(next, -height_error));
        steepest = std::min(steepest, slope_to(next, height_error));
        last = next;
    };
    for (const Gate& gate : crossed) {
        float a = std::abs(left_of(start, to, gate.a)), b = std::abs(left_of(start, to, gate.b));
        pass(mix(gate.a, gate.b, a + b > 0 ? a / (a + b) : 0.5f));
    }
    pass(to);
    way.push_back(to);
}

}  // namespace

std::vector<Vec3> pull_string(Vec3 from, Vec3 to, std::span<const Gate> gates) {
    Funnel funnel(from, gates.size());
    for (size_t i = 0; i < gates.size(); ++i) {
        if (i == 0 || gates[i].a != gates[i - 1].a) {
            funnel.add_left({gates[i].a, int(i)});
        }
        if (i == 0 || gates[i].b != gates[i - 1].b) {
            funnel.add_right({gates[i].b, int(i)});
        }
    }
    funnel.add_right({to, int(gates.size())});
    std::vector<Corner> corners = funnel.take_right_string();
    std::vector<Vec3> way{from};
    for (size_t i = 1; i < corners.size(); ++i) {
        int first = corners[i - 1].gate + 1, end = corners[i].gate;
        add_straight(way, corners[i].point, end > first ? gates.subspan(first, end - first) : std::span<const Gate>());
    }
    if (way.size() == 1) {
        way.push_back(to);  // the same place
    }
    return way;
}

}  // namespace engine
