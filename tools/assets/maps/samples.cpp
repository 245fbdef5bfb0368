// All kinds of things in rows, to look at while they are made.
#include "assets/maps/maps.h"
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
    show("round", round_tree, 46);
    show("palm", palm, 50);
    show("bamboo", bamboo, 40);
    show("jacaranda", jacaranda, 55);
    show("tall", tall_tree, 40);
    show("flame", flame_tree, 85);
    model.save(folder / "samples.glb");
}

}  // namespace maps
