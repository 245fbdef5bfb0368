// Sparks that hang on the bones of a part, as its table describes them. Two kinds: those that travel from point to
// point during their life, and upright flames that are born along lines between bones.
#pragma once

#include "models/effects/fx_batch.h"
#include "models/effects/fx_node.h"
#include "models/gear/part_bones.h"

#include <memory>
#include <string>
#include <vector>

namespace velkor {

// From the least to the most.
struct FromTo {
    float from = 0, to = 0;

    static FromTo of(const Value& pair) { return {float(as_real(at(pair, size_t(0)))), float(as_real(at(pair, 1)))}; }
    float any() const { return float(random_real(from, to)); }
    float at_part(float part) const { return from + (to - from) * part; }
};

class PartSparks {
public:
    // What an entry of the table makes on this model; nothing where its bones are missing.
    static std::unique_ptr<PartSparks> chain(const Value& entry, const Node3D& model, const MeshNode& mesh);
    static std::vector<std::unique_ptr<PartSparks>> lines(const Value& entry, const Node3D& model,
                                                          const MeshNode& mesh);

    virtual ~PartSparks() = default;

    // In the scene's own coordinates. The middle is where the model stands.
    struct View {
        float dt = 0;
        Vec3 right, up, back;
        Vec3 middle;
    };
    virtual void draw(const View& view, FxBatch& to) = 0;
    virtual size_t count() const = 0;
    virtual void clear() = 0;

    // The path of its picture.
    const std::string& picture() const { return _picture; }
    int capacity() const { return _capacity; }

protected:
    PartSparks(const Value& entry, std::string_view texture);

    // How many are born now, with so many alive.
    int births(float dt, size_t alive);
    FxCorners frame(float part) const;
    // Grows older, and forgets those whose life is over.
    template <class Spark>
    static void age(std::vector<Spark>& sparks, float dt) {
        for (Spark& spark : sparks) {
            spark.age += dt;
        }
        std::erase_if(sparks, [](const Spark& spark) { return spark.age >= spark.life; });
    }
    float any_life() const { return std::max(_life.any(), LEAST_LIFE); }

    static constexpr float LEAST_LIFE = 0.05f;

    FromTo _life, _size;
    Color _color;
    float _rate;  // a second
    int _capacity = 0;

private:
    std::string _picture;
    SheetDef _sheet;
    float _due;  // parts of a spark
};

}  // namespace velkor
