// Sparks on the bones of what a character wears: stars that run along a blade, flames between the tips of wings.
//
//     if (PartChain::wanted(model)) gear.add<PartChain>(fx, model);
//
// All characters together have so many a frame; the own one always has all of its own.
#pragma once

#include "models/effects/fx.h"
#include "models/gear/sparks.h"

namespace velkor {

class Actor;

class PartChain : public Node3D {
public:
    static constexpr size_t BUDGET = 1200;

    // Whether any part of the model has such sparks.
    static bool wanted(const Node3D& model);

    PartChain(Ref<Fx> fx, Node3D& model);

    // What its parts have, and how many sparks are alive.
    size_t chains() const { return _chains; }
    size_t layers() const { return _sparks.size() - _chains; }
    size_t count() const;

    Own<Node> copy_self() const override;
    void relink(const Copies& copies) override;

protected:
    void update(double seconds) override;
    void shown_changed() override { visible_in_tree() ? void() : clear(); }

private:
    void build();
    // Whoever is near enough, while there is room.
    bool may_show() const;
    void clear();

    Ref<Fx> _fx;
    Ref<Node3D> _model;
    std::vector<std::unique_ptr<PartSparks>> _sparks;
    size_t _chains = 0;
    bool _built = false;
};

}  // namespace velkor
