// Plays clips on the skeletons and nodes around it.
//
//     AnimationPlayer& player = *model.first<AnimationPlayer>();
//     player.set_library(library);
//     player.default_blend = 0.12;
//     player.play("walk");                          // goes on by itself...
//
//     player.set_self_running(false);               // ... or by hand
//     player.play("att01", 0.1);
//     player.advance(0);                            // stands in the first pose at once
//     player.advance(seconds * rate);
//
// A clip that has ended holds its last pose. A player touches only those bones that its clip has tracks for, so that
// several can move one skeleton.
#pragma once

#include "engine/scene/clip.h"
#include "engine/scene/copies.h"
#include "engine/tree/node.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class ClipBinding;

class AnimationPlayer : public Node, public Copyable {
public:
    static constexpr std::string_view DEFAULT_NAME = "AnimationPlayer";

    AnimationPlayer();
    ~AnimationPlayer() override;

    // ---- clips: those of the default library by their names, those of others as "library/clip"
    void set_library(ClipLibraryPtr library, std::string_view library_name = {});
    ClipLibraryPtr library(std::string_view library_name = {}) const;
    // What plays goes on until something else is played.
    void remove_libraries() { _libraries.clear(); }

    // All names in order.
    std::vector<std::string> clips() const;
    ClipPtr clip(std::string_view clip_name) const;
    bool has(std::string_view clip_name) const { return clip(clip_name) != nullptr; }

    // ---- playing
    double default_blend = 0;
    // Played when the player enters the tree for the first time.
    std::string autoplay;

    // From its beginning; the pose goes over to it within `blend` seconds. False when there is no such clip: what
    // plays then plays on.
    bool play(std::string_view clip_name) { return play(clip_name, default_blend); }
    bool play(std::string_view clip_name, double blend);
    // Everything stays in the pose in which it is.
    void stop() { _playing = false; }
    // Not once a clip without loop has come to its end.
    bool playing() const { return _playing; }
    // The name by which it was played last.
    const std::string& current() const { return _current; }
    const ClipPtr& current_clip() const { return _clip; }
    double time() const { return _time; }

    // On by default.
    void set_self_running(bool on) { set_updating(on); }
    bool self_running() const { return updating(); }
    void advance(double seconds);

    // From which the paths of the tracks lead; the parent by default.
    void set_root(Node* root);
    Node* root() const { return _root ? _root.get() : parent(); }

    Own<Node> copy_self() const override;
    void relink(const Copies& copies) override;

protected:
    void in_tree_changed() override;
    void update(double seconds) override { advance(seconds); }

private:
    struct Library {
        std::string name;
        ClipLibraryPtr clips;
    };

    std::vector<Library> _libraries;
    Ref<Node> _root;

    ClipPtr _clip;
    std::string _current;
    double _time = 0;
    double _blend = 0;    // how long it takes to go over to the clip...
    double _blended = 0;  // ... and how much of that has passed
    bool _playing = false;
    std::unique_ptr<ClipBinding> _binding;  // none until the clip moves something
};

}  // namespace engine
