/*
 * Draws the sparks that a table lists for the parts of a model. The first update builds them from
 * the model's meshes, and later ones draw each set into a batch of the shared player, as long as
 * the node is visible and may_show agrees. Otherwise the live sparks are dropped. All chains share
 * one count per frame, which keeps other characters within a budget.
 */
#include "models/gear/part_chain.h"

#include "engine/base/prof.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/files/tables.h"
#include "engine/scene/camera_node.h"
#include "engine/scene/stage.h"
#include "models/actor.h"
#include "models/gear/gear.h"

#include <set>

namespace velkor {
namespace {

// Light that is added, however far away.
constexpr FxBlend SHINING{.mode = FxBlend::ADD, .fog = false};

// How many all of them drew in this frame.
size_t& drawn() {
    static size_t count = 0;
    static uint64_t frame = 0;
    // The first call in a new frame starts the count again, so nobody has to reset it.
    if (std::exchange(frame, frame_number()) != frame_number()) {
        count = 0;
    }
    return count;
}

const Value& sparks_of(std::string_view part) { return at(tables().record("data/partchain.json"), part); }

std::string part_of(const MeshNode& mesh) { return lower_case(as_text(mesh.tag("part"))); }

}  // namespace

bool PartChain::wanted(const Node3D& model) {
    return std::ranges::any_of(model.all<MeshNode>(), [](const MeshNode* mesh) {
        std::string part = part_of(*mesh);
        return !part.empty() && !sparks_of(part).is_null();
    });
}

PartChain::PartChain(Ref<Fx> fx, Node3D& model) : _fx(std::move(fx)), _model(&model) { set_updating(true); }

// Once it stands in the tree, where the bones have their pose.
void PartChain::build() {
    std::set<std::string> known;
    for (const MeshNode* mesh : _model->all<MeshNode>()) {
        std::string part = part_of(*mesh);
        // Several meshes may carry the same part; only the first one gets its sparks, or they
        // would be doubled.
        if (part.empty() || !known.insert(part).second) {
            continue;
        }
        for (const Value& entry : list(sparks_of(part), "c")) {
            if (auto chain = PartSparks::chain(entry, *_model, *mesh)) {
                _sparks.push_back(std::move(chain));
                // Chains are counted apart because layers() is the rest of `_sparks`.
                ++_chains;
            }
        }
        for (const Value& entry : list(sparks_of(part), "l")) {
            std::ranges::move(PartSparks::lines(entry, *_model, *mesh), std::back_inserter(_sparks));
        }
    }
}

bool PartChain::may_show() const {
    const Actor* wearer = above<Actor>();
    // The check comes before drawing, so the last one let in may take the sum past BUDGET. Sparks
    // of the own character count too, but never hold it back.
    return !wearer || wearer->own || (wearer->lod == 0 && drawn() <= BUDGET);
}

void PartChain::update(double seconds) {
    Prof::Span span("part_chain");
    if (!_model || !_fx) {
        return;
    }
    if (!std::exchange(_built, true)) {
        build();
    }
    const CameraNode* camera = stage().camera();
    if (!camera || !visible_in_tree() || !may_show()) {
        clear();
        return;
    }
    // A hitch is a short one.
    PartSparks::View view{float(std::min(seconds, 0.1)), camera->right(), camera->up(), -camera->forward(),
                          _model->global_position()};
    for (const auto& sparks : _sparks) {
        sparks->draw(view, _fx->batch_of(sparks->picture(), SHINING));
        drawn() += sparks->count();
    }
}

size_t PartChain::count() const {
    size_t sum = 0;
    for (const auto& sparks : _sparks) {
        sum += sparks->count();
    }
    return sum;
}

void PartChain::clear() {
    for (const auto& sparks : _sparks) {
        sparks->clear();
    }
}

// The copy starts unbuilt with the old model and player. relink has to replace both before its
// first update, as build reads the model only once.
Own<Node> PartChain::copy_self() const { return _model ? make<PartChain>(_fx, *_model) : nullptr; }

void PartChain::relink(const Copies& copies) {
    _model = copies.of(_model.get());
    _fx = Gear::fx_for(*this);
}

}  // namespace velkor
