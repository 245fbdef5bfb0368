#include "engine/nav/path_finder.h"

#include "engine/nav/string_pull.h"

namespace engine {
namespace {

// Where the line from one point through another crosses the gate, as a part of the way from its left to its right end.
float crossing(const Gate& gate, Vec3 from, Vec3 through) {
    float a = std::abs(left_of(from, through, gate.a)), b = std::abs(left_of(from, through, gate.b));
    return a + b > 0 ? a / (a + b) : 0.5f;
}

// The same for the shortest way from one point to another that touches the gate's line.
float best_crossing(const Gate& gate, Vec3 from, Vec3 to) {
    Vec3 along = gate.b - gate.a, p = from - gate.a, q = to - gate.a;
    float squared = along.x * along.x + along.z * along.z;
    if (squared <= 0) {
        return 0;
    }
    float p_off = std::abs(left_of(gate.a, gate.b, from)), q_off = std::abs(left_of(gate.a, gate.b, to));
    float p_at = (p.x * along.x + p.z * along.z) / squared, q_at = (q.x * along.x + q.z * along.z) / squared;
    return p_off + q_off > 0 ? (p_at * q_off + q_at * p_off) / (p_off + q_off) : p_at;
}

// Whoever stands in a gate, or at its side, sees all that lies beyond.
bool stands_in_gate(Vec3 place, Vec3 left, Vec3 right) {
    float apart = (left.x - place.x) * (right.x - place.x) + (left.z - place.z) * (right.z - place.z);
    return apart <= 0 && left_of(place, right, left) <= 0;
}

}  // namespace

PathFinder::PathFinder(std::span<const Triangle> triangles, float margin)
    : _links(triangles, margin), _nodes(triangles.size()) {}

PathFinder::Node PathFinder::pass(const Node& node, int number, Vec3 goal) const {
    Gate last;
    if (node.gate >= 0) {
        last = _links.gate(node.gate, node.turned);
    }
    Node next = node;
    next.gate = number;
    next.turned = _links.is_turned(number, node.gate >= 0 ? &last : nullptr);
    Gate gate = _links.gate(number, next.turned);
    float first = 0, end = 1;
    auto see_all = [&](Vec3 corner) {
        next.length += ground_distance(next.corner, corner);
        next.corner = corner;
        next.left = gate.a;
        next.right = gate.b;
    };
    if (node.gate < 0 || stands_in_gate(node.corner, node.left, node.right)) {
        see_all(node.corner);
    } else if (left_of(node.corner, node.right, gate.a) <= 0) {
        see_all(node.right);
    } else if (left_of(node.corner, node.left, gate.b) >= 0) {
        see_all(node.left);
    } else {
        if (left_of(node.corner, node.left, gate.a) <= 0) {
            next.left = gate.a;
        } else {
            first = crossing(gate, node.corner, node.left);
        }
        if (left_of(node.corner, node.right, gate.b) >= 0) {
            next.right = gate.b;
        } else {
            end = crossing(gate, node.corner, node.right);
        }
    }
    float at = std::max(first, std::min(end, best_crossing(gate, next.corner, goal)));
    next.entry = mix(gate.a, gate.b, at);
    // Only what is steeper than a stair costs its height: a walker's speed is measured on the map.
    next.length += std::max(0.f, std::abs(next.entry.y - node.entry.y) - ground_distance(node.entry, next.entry));
    // An estimate never falls along a way. So no way can come back to a triangle that it led through.
    next.estimate = std::max(
        node.estimate, next.length + ground_distance(next.corner, next.entry) + ground_distance(next.entry, goal));
    return next;
}

bool PathFinder::search(const TriangleGrid::Place& from, const TriangleGrid::Place& to) {
    ++_search;
    Node start;
    start.corner = start.entry = from.point;
    start.search = _search;
    _nodes[from.triangle] = start;
    _open.assign(1, {0, from.triangle});
    auto later = [](const Open& a, const Open& b) { return a.estimate > b.estimate; };
    while (!_open.empty()) {
        std::pop_heap(_open.begin(), _open.end(), later);
        Open best = _open.back();
        _open.pop_back();
        if (best.triangle == to.triangle) {
            return true;
        }
        Node node = _nodes[best.triangle];
        if (best.estimate > node.estimate) {
            continue;  // a shorter way to it was found since
        }
        _links.each_way(best.triangle, [&](int triangle, int gate) {
            Node& known = _nodes[triangle];
            if (known.search == _search && known.estimate <= node.estimate) {
                return;  // this way can't be shorter
            }
            Node next = pass(node, gate, to.point);
            if (known.search == _search && known.estimate <= next.estimate) {
                return;
            }
            known = next;
            _open.push_back({next.estimate, triangle});
            std::push_heap(_open.begin(), _open.end(), later);
        });
    }
    return false;
}

std::vector<Vec3> PathFinder::find(const TriangleGrid::Place& from, const TriangleGrid::Place& to) {
    if (_links.part(from.triangle) != _links.part(to.triangle) || !search(from, to)) {
        return {};
    }
    std::vector<Gate> gates;
    for (int triangle = to.triangle; triangle != from.triangle;) {
        const Node& node = _nodes[triangle];
        gates.push_back(_links.gate(node.gate, node.turned));
        triangle = _links.start_of(node.gate);
    }
    std::reverse(gates.begin(), gates.end());
    return pull_string(from.point, to.point, gates);
}

}  // namespace engine
