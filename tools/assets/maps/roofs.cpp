#include "assets/maps/roofs.h"

#include "assets/kit/forms.h"

namespace maps {

Vec3 Roof::at(float along, float down, float side) const {
    float bend = along * along * along * along;
    float height = rise * std::pow(std::max(0.f, 1 - down), steep) + rise * swing * bend * (1 - 0.35f * down);
    // Longer at the ridge than at the eaves.
    float out = along * length / 2 * (1 + 0.05f * (1 - down));
    return {out, height, side * down * span / 2};
}

Shape Roof::shape(Dice& dice) const {
    Shape shape;
    add_tiles(shape, dice, 1);
    add_tiles(shape, dice, -1);
    add_boards(shape);
    return shape;
}

void Roof::add_tiles(Shape& shape, Dice& dice, float side) const {
    constexpr float THICK = 0.9f;
    float slope = distance(at(0, 0, 1), at(0, 0.5f, 1)) + distance(at(0, 0.5f, 1), at(0, 1, 1));
    int rows = std::max(3, int(std::lround(slope / tile))), columns = std::max(4, int(std::lround(length / tile)));
    for (int row = 0; row < rows; ++row) {
        float top = std::max(0.f, (float(row) - 0.25f) / float(rows)), bottom = (float(row) + 1.12f) / float(rows);
        float shift = row % 2 ? 0.5f : 0;
        for (int column = row % 2 ? -1 : 0; column < columns; ++column) {
            auto along = [&](float share) {
                return std::clamp((float(column) + shift + share) / float(columns), 0.f, 1.f) * 2 - 1;
            };
            if (along(1) - along(0) < 0.01f) {
                continue;
            }
            float tone = 0.3f + 0.35f * float(rows - row) / float(rows) + dice.real(-0.22f, 0.22f);
            auto point = [&](float share, float down, float lift) {
                Vec3 p = at(along(share), std::min(down, 1.06f), side);
                return shape.add_point(p + normalized(Vec3{0, span, side * rise * 1.5f}) * lift, tone);
            };
            float edge = mix(top, bottom, 0.78f);
            int a = point(0, top, 0.15f), b = point(1, top, 0.15f);
            std::array<int, 4> border{point(0, edge, THICK), point(0.27f, bottom, THICK), point(0.73f, bottom, THICK),
                                      point(1, edge, THICK)};
            std::array<int, 4> below{point(0, edge, 0), point(0.27f, bottom, 0), point(0.73f, bottom, 0),
                                     point(1, edge, 0)};
            size_t first = shape.faces.size();
            shape.add_face(a, border[0], border[1]);
            shape.add_face(a, border[1], border[2], b);
            shape.add_face(b, border[2], border[3]);
            for (size_t i = 0; i < 3 && row + 1 == rows; ++i) {
                shape.add_face(border[i], below[i], below[i + 1], border[i + 1]);
            }
            for (size_t f = first; f < shape.faces.size(); ++f) {
                Face& face = shape.faces[f];
                face.paint = paint;
                if (side < 0) {
                    std::reverse(face.corners.begin(), face.corners.begin() + face.size());
                }
            }
        }
    }
}

// The underside, boards along the ends, and the ridge.
void Roof::add_boards(Shape& shape) const {
    constexpr int PIECES = 6, EDGE_PIECES = 4;
    for (float side : {1.f, -1.f}) {
        Shape under;
        for (int i = 0; i <= PIECES; ++i) {
            for (int k = 0; k <= 8; ++k) {
                under.add_point(at(float(k) / 4 - 1, float(i) / PIECES, side) - Vec3{0, 0.5f, 0}, 0.2f);
            }
        }
        for (int i = 0; i < PIECES; ++i) {
            for (int k = 0; k < 8; ++k) {
                int a = i * 9 + k;
                under.add_face(a, a + 1, a + 10, a + 9);
            }
        }
        shape.add((side > 0 ? under : under.flip()).paint(wood));
        for (float end : {1.f, -1.f}) {
            std::vector<Vec3> line;
            for (int i = 0; i <= EDGE_PIECES; ++i) {
                line.push_back(at(end, float(i) / EDGE_PIECES * 1.04f, side) + Vec3{end * 0.5f, 0, 0});
            }
            shape.add(sweep({{-0.8f, -1.6f}, {0.8f, -1.6f}, {0.8f, 1.6f}, {-0.8f, 1.6f}}, line).paint(wood));
        }
    }
    std::vector<Vec3> ridge;
    for (int i = 0; i <= 6; ++i) {
        ridge.push_back(at(float(i) / 3 - 1, 0, 1) + Vec3{0, 0.8f, 0});
    }
    if (finials) {
        for (float end : {-1.f, 1.f}) {
            Vec3 tip = at(end, 0, 1);
            std::vector<Vec3> line = curve({tip - Vec3{end * 2, -0.5f, 0}, tip + Vec3{end * 2.5f, 2.5f, 0},
                                            tip + Vec3{end * 2.8f, 8, 0}, tip + Vec3{end * 5, 11, 0}},
                                           4);
            shape.add(tube(line, {1.7f, 1.5f, 1, 0}, 5).paint(paint).tone([](Vec3, Vec3) { return 0.7f; }));
        }
    }
    shape.add(tube(ridge, {1.7f}, 5).paint(paint).tone([](Vec3, Vec3) { return 0.55f; }));
}

Shape Roof::gable(float thickness, float inset) const {
    constexpr int PIECES = 6;
    std::vector<Vec2> outline;
    float along = 1 - 2 * inset / length;
    float lift = at(along, 1, 1).y;
    for (int i = PIECES; i >= -PIECES; --i) {
        Vec3 p = at(along, std::abs(float(i)) / PIECES, i < 0 ? -1.f : 1.f);
        outline.push_back({p.z, std::max(p.y - lift - 0.9f, i == PIECES || i == -PIECES ? -2.f : -1.f)});
    }
    Shape wall = plate(outline, thickness);
    return wall.turn({0, -90, 0}).move({0, lift, 0});
}

}  // namespace maps
