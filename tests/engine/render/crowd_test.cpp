/*
 * Checks how figures with bones are merged into one crowd when a scene exceeds its limits. Each
 * figure carries an ordinary surface and a crowd surface in a colour of its own, so a pixel can
 * show which of the two was drawn. The limits live in one global object: tests set them before
 * drawing, and the fixture resets them afterwards so that later tests are not affected.
 */
#include "engine/render/crowd.h"

#include "world.h"

namespace engine {
namespace {

constexpr Color RED{1, 0, 0}, GREEN{0, 1, 0}, BLUE{0, 0, 1};

class CrowdTest : public WorldTest {
protected:
    ~CrowdTest() override { crowd_rules() = {}; }

    // A square that shows its material, and in a crowd its own colour instead.
    MeshInstance figure(const MaterialPtr& material, Color in_crowd, Vec3 place, int coarse = 6) {
        MeshArrays arrays = quad_shape({2, 2});
        // Each vertex hangs fully on bone 0, the only one in the palette given below.
        arrays.weights.assign(arrays.positions.size(), {{0}, {1}});
        MeshPtr mesh = make_mesh(arrays, material);
        arrays.colors.assign(arrays.positions.size(), in_crowd);
        arrays.normals.clear();
        arrays.uv.clear();
        Surface crowd(arrays, material);
        // A square has 6 indices: 6 keeps it whole, 3 leaves one triangle. More than 6 would read
        // past the end.
        crowd.coarse = {crowd.indices.begin(), crowd.indices.begin() + coarse};
        mesh->add(std::move(crowd));
        MeshInstance figure(space, mesh);
        auto pose = std::make_shared<Palette>();
        pose->bones = {Placement()};
        figure.set_palette(std::move(pose));
        figure.place(Placement::moved(place));
        return figure;
    }
};

TEST_F(CrowdTest, who_is_farthest_away_joins_it) {
    MaterialPtr white = plain({1, 1, 1}), dyed = plain({1, 0.5f, 1}), ghost = plain({1, 1, 1});
    ghost->transparency = Transparency::BLEND;
    MeshInstance left = figure(white, RED, {-3, 0, 0}), middle = figure(dyed, GREEN, {0, 0, -0.01f}),
                 right = figure(ghost, BLUE, {3, 0, -0.02f});
    // The crowd's green times the material's (1, 0.5, 1).
    const Color dark_green{0, 0.5f, 0};
    struct {
        const char* when;
        CrowdRules rules;
        Color left, middle;
        int draw_calls;
    } const table[] = {
        {"there is no limit", {}, white->base_color, dyed->base_color, 3},
        {"there are too many drawing calls", {.draw_calls = 2}, RED, dark_green, 2},
        {"there are too many triangles", {.triangles = 30}, RED, dark_green, 2},
        {"one of them is wanted", {.draw_calls = 2, .wanted = {{-3, 0, 0}}}, white->base_color, dark_green, 3},
    };
    // The see-through ghost stays out of the crowd in each row. When the two solid figures join,
    // they share one call; a wanted figure keeps its own, even if that makes 3 with a limit of 2.
    for (const auto& row : table) {
        SCOPED_TRACE(row.when);
        crowd_rules() = row.rules;
        Image image = draw();
        expect_color(color_at(image, 12, 32), row.left, 0.02f);
        expect_color(color_at(image, 32, 32), row.middle, 0.02f);
        expect_color(color_at(image, 51, 32), white->base_color, 0.02f);  // one sees through it
        EXPECT_EQ(view.statistics().draw_calls, row.draw_calls);
    }
}

TEST_F(CrowdTest, shows_who_is_there_now) {
    MaterialPtr white = plain({1, 1, 1});
    MeshInstance left = figure(white, RED, {-3, 0, 0}), middle = figure(white, GREEN, {0, 0, 0}),
                 right = figure(white, BLUE, {3, 0, 0});
    crowd_rules() = {.draw_calls = 0};
    auto expect = [this](Color at_left, Color at_middle, Color at_right) {
        Image image = draw();
        expect_color(color_at(image, 12, 32), at_left, 0.02f);
        expect_color(color_at(image, 32, 32), at_middle, 0.02f);
        expect_color(color_at(image, 51, 32), at_right, 0.02f);
    };
    const Color nobody = color_at(draw(), 32, 2);
    expect(RED, GREEN, BLUE);
    // An empty handle takes the figure away; the others must keep their places and colours in the
    // crowd.
    right = MeshInstance();
    expect(RED, GREEN, nobody);
    left = MeshInstance();
    expect(nobody, GREEN, nobody);
    middle = figure(white, BLUE, {0, 0, 0});
    expect(nobody, BLUE, nobody);
}

TEST_F(CrowdTest, has_fewer_triangles_when_they_run_out) {
    MaterialPtr white = plain({1, 1, 1});
    MeshInstance near = figure(white, RED, {0, 0, 0}, 3), far = figure(white, RED, {0, 3, -1}, 3);
    // Whole squares take 2 + 2 triangles. A limit of 3 makes one of them coarse, 2 + 1, and a
    // limit of 1 both; 1 + 1 still exceeds it, but nobody is dropped.
    for (auto [triangles, drawn] : {std::pair{100, 4}, std::pair{3, 3}, std::pair{1, 2}}) {
        crowd_rules() = {.triangles = triangles};
        draw();
        EXPECT_EQ(view.statistics().primitives, drawn) << triangles;
    }
}

}  // namespace
}  // namespace engine
