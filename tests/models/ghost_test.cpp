/*
 * Checks that a tint which ends while a figure is faded leaves the faded look too, and that fading
 * back to 1 restores the very material it had before.
 */
#include "models/ghost.h"

#include "engine/tree/tree.h"
#include "models/tint.h"

#include <gtest/gtest.h>

namespace velkor {
namespace {

TEST(Ghost, who_is_cured_while_hardly_seen_has_his_own_colours_again) {
    auto& figure = Tree::main().root().add<Node3D>();
    auto skin = std::make_shared<Material>();
    auto& mesh = figure.add<MeshNode>(make_mesh(plane_shape({1, 1}), skin));

    std::optional<Tint> poisoned(std::in_place, figure, Color{0.5f, 1, 0.5f});
    fade(figure, 0.4f);
    // Destroying the tint ends it, with the ghost material still in place.
    poisoned.reset();
    EXPECT_EQ(mesh.shown_material(0)->family, "ghost");
    EXPECT_EQ(mesh.shown_material(0)->base_color, skin->base_color);

    fade(figure, 1);
    EXPECT_EQ(mesh.shown_material(0), skin);
    Tree::main().clear();
}

}  // namespace
}  // namespace velkor
