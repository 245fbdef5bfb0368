// All kinds of things in rows, to look at while they are made.
#include "assets/kit/forms.h"
#include "assets/maps/finds.h"
#include "assets/maps/maps.h"
#include "assets/maps/props.h"
#include "assets/maps/trees.h"

namespace maps {

void make_samples(const std::filesystem::path& folder) {
    SourceModel model("samples");
    int row = 0;
    auto show = [&](const char* name, Thing (*make)(Dice&), float apart) {
        for (int i = 0; i < 3; ++i) {
            Dice dice(std::string(name) + std::to_string(i));
            Shape shape = make(dice).matte;
            if (i == 0) {
                std::printf("%s: %d triangles\n", name, shape.triangle_count());
            }
            Placement at = Placement::moved({float(i % 3) * apart - apart, 0, float(row) * -62});
            model.place(model.mesh(name, shape), name, at);
        }
        ++row;
    };
    show("banana", banana, 30);
    show("bush", bush, 30);
    show("hibiscus", hibiscus, 30);
    show("round", round_tree, 46);
    show("palm", palm, 50);
    show("bamboo", bamboo, 40);
    show("jacaranda", jacaranda, 55);
    show("tall", tall_tree, 40);
    auto flame_tree = [](Dice& some) {
        Thing tree = flame_trunk();
        for (int i = 0; i < FLAME_BRANCHES; ++i) {
            tree.add(flame_branch(some), standing({}, 360 * float(i) / FLAME_BRANCHES));
        }
        return tree;
    };
    show("flame", flame_tree, 85);
    Dice dice("props");
    std::vector<Thing> props{barrel(),
                             crate(),
                             sack(),
                             jar(),
                             bucket(),
                             bench(),
                             stool(),
                             flower_pot(dice),
                             pumpkin(),
                             log_pile(dice),
                             haystack(dice),
                             basket(dice, {"#c0632f"_color, "#f2a24e"_color}),
                             cart(dice),
                             signpost(),
                             washing_line(40, {"#bb4a3b"_color, "#dfa63d"_color, "#fbf3e2"_color}, dice),
                             boat(),
                             kite({"#bb4a3b"_color, "#f07a4e"_color}, "#fbf3e2"_color),
                             fence(),
                             lantern_post(),
                             well(),
                             lantern(3)};
    for (size_t i = 0; i < props.size(); ++i) {
        size_t line = i / 7;
        Placement at = Placement::moved({float(i % 7) * 30 - 90, 0, 60 + float(line) * 40});
        std::printf("prop %zu: %d triangles\n", i, props[i].matte.triangle_count());
        model.place(model.mesh("prop", props[i].matte), "prop", at);
        if (!props[i].glow.faces.empty()) {
            model.place(model.mesh("glow", props[i].glow), "glow", at);
        }
    }
    Cottage form;
    std::printf("cottage: %d, roof %d, walls %d, window %d, door %d, lantern %d\n",
                cottage(form, dice).matte.triangle_count(), roof_on(form, dice).triangle_count(),
                walls({56, 30, 42}).triangle_count(), window(9, 10).matte.triangle_count(),
                door().matte.triangle_count(), wall_lantern().matte.triangle_count());
    Dice chance("finds");
    std::vector<Find> finds = meadow_finds(chance);
    std::ranges::copy(forest_finds(chance), std::back_inserter(finds));
    for (size_t i = 0; i < finds.size(); ++i) {
        const auto& [name, thing, room] = finds[i];
        std::printf("%s: %d triangles\n", name.c_str(), thing.matte.triangle_count() + thing.glow.triangle_count());
        size_t line = i / 6;
        Placement at = Placement::moved({float(i % 6) * 34 - 85, 0, 200 + float(line) * 34});
        model.place(model.mesh(name, Shape(thing.matte).add(thing.glow)), name, at);
    }
    model.save(folder / "samples.glb");

    // Somebody to compare sizes with.
    SourceModel person("person");
    Shape body = lathe({{0, 0}, {2.2f, 0}, {2.6f, 5}, {2.2f, 10.5f}, {1, 11.8f}, {0, 12}}, 10).paint("#bb4a3b"_color);
    person.place(person.mesh("body", body.add(ball(3).move({0, 14.8f, 0}).paint("#f4cba3"_color))), "body");
    person.save(folder / "person.glb");
}

}  // namespace maps
