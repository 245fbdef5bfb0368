// Cuts shapes into pieces that lie nearly flat, and packs these into a square.
#include "assets/kit/edges.h"
#include "assets/kit/paint_on.h"

#include <deque>
#include <numeric>

namespace assets {
namespace {

struct Piece {
    std::vector<size_t> faces;
    Vec3 normal;
    Vec3 right, up;  // of its flat picture
    Vec2 low, size;
    Vec2 place;
};

class Pieces {
public:
    Pieces(const Shape& shape, float bend)
        : _shape(shape), _least(std::cos(radians(bend))), _taken(shape.faces.size()) {
        for (size_t f = 0; f < shape.faces.size(); ++f) {
            const Face& face = shape.faces[f];
            _normals.push_back(shape.normal(face));
            for (int i = 0; i < face.size(); ++i) {
                _beside[edge_key(face.point(i), face.point((i + 1) % face.size()))].push_back(f);
            }
        }
    }

    std::vector<Piece> make() {
        std::vector<Piece> pieces;
        for (size_t f = 0; f < _taken.size(); ++f) {
            if (!_taken[f]) {
                pieces.push_back(grow(f));
                lay_flat(pieces.back());
            }
        }
        return pieces;
    }

private:
    // Takes neighbours for as long as they look the same way.
    Piece grow(size_t first) {
        Piece piece{.faces = {}, .normal = _normals[first]};
        std::deque<size_t> waiting{first};
        Vec3 sum;
        _taken[first] = true;
        while (!waiting.empty()) {
            size_t f = waiting.front();
            waiting.pop_front();
            piece.faces.push_back(f);
            sum += _normals[f];
            piece.normal = normalized(sum);
            const Face& face = _shape.faces[f];
            for (int i = 0; i < face.size(); ++i) {
                for (size_t next : _beside[edge_key(face.point(i), face.point((i + 1) % face.size()))]) {
                    if (!_taken[next] && dot(_normals[next], piece.normal) > _least) {
                        _taken[next] = true;
                        waiting.push_back(next);
                    }
                }
            }
        }
        return piece;
    }

    void lay_flat(Piece& piece) const {
        Vec3 up = std::abs(piece.normal.y) < 0.9f ? Vec3{0, 1, 0} : Vec3{0, 0, 1};
        piece.right = normalized(cross(up, piece.normal));
        piece.up = cross(piece.normal, piece.right);
        Box box;
        for (size_t f : piece.faces) {
            for (int i = 0; i < _shape.faces[f].size(); ++i) {
                Vec3 at = _shape.points[size_t(_shape.faces[f].point(i))].at;
                box.add(Vec3{dot(at, piece.right), -dot(at, piece.up), 0});
            }
        }
        piece.low = {box.low.x, box.low.y};
        piece.size = {box.size().x, box.size().y};
    }

    const Shape& _shape;
    float _least;
    std::vector<bool> _taken;
    std::vector<Vec3> _normals;
    Edges<std::vector<size_t>> _beside;
};

// In rows, the highest first. False when they don't fit into a square of this size.
bool pack(std::vector<Piece>& pieces, const std::vector<size_t>& order, float size, float margin) {
    Vec2 at{margin, margin};
    float row = 0;
    for (size_t i : order) {
        Piece& piece = pieces[i];
        if (at.x + piece.size.x + margin > size) {
            at = {margin, at.y + row + 2 * margin};
            row = 0;
        }
        piece.place = at;
        at.x += piece.size.x + 2 * margin;
        row = std::max(row, piece.size.y);
        if (piece.size.x + 2 * margin > size) {
            return false;
        }
    }
    return at.y + row + margin <= size;
}

}  // namespace

void unwrap(Shape& shape, const UnwrapOptions& options) {
    std::vector<Piece> pieces = Pieces(shape, options.bend).make();
    std::vector<size_t> order(pieces.size());
    std::iota(order.begin(), order.end(), size_t(0));
    std::sort(order.begin(), order.end(), [&](size_t a, size_t b) {
        return pieces[a].size.y != pieces[b].size.y ? pieces[a].size.y > pieces[b].size.y : a < b;
    });
    // The smallest square, in units of the shape, that holds them all with their margins.
    float low = 0, high = 1;
    auto fits = [&](float size) {
        return pack(pieces, order, size, size * float(options.margin) / float(options.size));
    };
    while (!fits(high) && high < 1e9f) {
        high *= 2;
    }
    for (int i = 0; i < 20; ++i) {
        float half = (low + high) / 2;
        (fits(half) ? high : low) = half;
    }
    fits(high);
    for (const Piece& piece : pieces) {
        for (size_t f : piece.faces) {
            for (int i = 0; i < shape.faces[f].size(); ++i) {
                Corner& corner = shape.faces[f].corners[size_t(i)];
                Vec3 at = shape.points[size_t(corner.point)].at;
                Vec2 flat{dot(at, piece.right), -dot(at, piece.up)};
                (options.second ? corner.uv2 : corner.uv) = (flat - piece.low + piece.place) / high;
            }
        }
    }
}

// ---- simple places in a picture

void project(Shape& shape, Vec3 middle, Vec3 direction, Vec3 up, Vec2 size) {
    Vec3 right = normalized(cross(direction, up));
    up = normalized(cross(right, direction));
    for (Face& face : shape.faces) {
        for (int i = 0; i < face.size(); ++i) {
            Vec3 away = shape.points[size_t(face.point(i))].at - middle;
            face.corners[size_t(i)].uv = Vec2{dot(away, right), -dot(away, up)} / size + Vec2{0.5f, 0.5f};
        }
    }
}

void project_box(Shape& shape, float size) {
    for (Face& face : shape.faces) {
        Vec3 normal = shape.normal(face), wide{std::abs(normal.x), std::abs(normal.y), std::abs(normal.z)};
        for (int i = 0; i < face.size(); ++i) {
            Vec3 at = shape.points[size_t(face.point(i))].at / size;
            face.corners[size_t(i)].uv = wide.y > wide.x && wide.y > wide.z ? Vec2{at.x, at.z}
                                         : wide.x > wide.z ? Vec2{std::copysign(1.f, -normal.x) * at.z, -at.y}
                                                           : Vec2{std::copysign(1.f, normal.z) * at.x, -at.y};
        }
    }
}

}  // namespace assets
