// What lies behind the handles of space.h: the arrays that views walk through.
#pragma once

#include "engine/render/label.h"
#include "engine/render/space.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {

// Items that keep their number; the places of removed ones are used again.
template <class T>
class Numbered {
public:
    int add(T item) {
        if (_free.empty()) {
            _items.push_back(std::move(item));
            return int(_items.size()) - 1;
        }
        int number = _free.back();
        _free.pop_back();
        _items[size_t(number)] = std::move(item);
        return number;
    }
    void remove(int number) {
        _items[size_t(number)] = T();
        _free.push_back(number);
    }
    T& operator[](int number) { return _items[size_t(number)]; }
    size_t size() const { return _items.size(); }
    auto begin() { return _items.begin(); }
    auto end() { return _items.end(); }

private:
    std::vector<T> _items;
    std::vector<int> _free;
};

struct Lettering {
    FontPtr font;
    std::string text;
    LabelLook look;
    int page_clearings = -1;  // when the sprites were made
};

struct Showing {
    bool visible = true;
    uint32_t layers = 1;
    float range = 0;
    float margin = 0;
};

class SpaceArrays {
public:
    // All that is needed to leave a thing out. One that was removed has no layers.
    struct Bounds {
        Vec3 centre;
        float radius = 0;
        float range = 0;
        uint32_t layers = 0;

        Bounds() = default;
        Bounds(const Box& box, const Showing& showing);
    };

    struct MeshThing {
        MeshPtr mesh;
        Placement placement;
        PalettePtr palette;
        Placements copies;
        std::vector<MaterialPtr> surface_materials;
        MaterialPtr material;
        MaterialPtr overlay;
        Vec3 numbers;
        Showing showing;

        uint32_t mesh_version = 0;
        Box box;  // before it is placed, around all copies
        bool mirrored = false;
        bool copies_mirrored = false;

        void measure();
        const MaterialPtr& material_of(size_t surface) const;
    };

    struct QuadsThing {
        MaterialPtr material;
        Quads::List list;
        Showing showing;
    };

    struct SpritesThing {
        MaterialPtr material;
        std::vector<Sprite> sprites;
        Vec3 origin;
        Facing facing = Facing::CAMERA;
        Showing showing;
        std::unique_ptr<Lettering> lettering;  // of a label, whose letters the sprites are
    };

    Numbered<MeshThing> meshes;
    std::vector<Bounds> mesh_bounds;  // one for each of them
    Numbered<std::unique_ptr<QuadsThing>> quads;
    Numbered<std::unique_ptr<SpritesThing>> sprites;
    Numbered<Light> lights;

    // After the placement or anything else changed that decides where the mesh can be seen.
    void update_bounds(int mesh);
};

// Makes the sprites of labels that changed.
void write_labels(SpaceArrays& space);

}  // namespace engine
