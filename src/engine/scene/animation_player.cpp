#include "engine/scene/animation_player.h"

#include "engine/scene/clip_binding.h"

#include <cmath>

namespace engine {

AnimationPlayer::AnimationPlayer() {
    name = DEFAULT_NAME;
    set_self_running(true);
}

AnimationPlayer::~AnimationPlayer() = default;

// ---- clips

void AnimationPlayer::set_library(ClipLibraryPtr library, std::string_view library_name) {
    for (Library& known : _libraries) {
        if (known.name == library_name) {
            known.clips = std::move(library);
            return;
        }
    }
    _libraries.push_back({std::string(library_name), std::move(library)});
}

ClipLibraryPtr AnimationPlayer::library(std::string_view library_name) const {
    for (const Library& known : _libraries) {
        if (known.name == library_name) {
            return known.clips;
        }
    }
    return nullptr;
}

std::vector<std::string> AnimationPlayer::clips() const {
    std::vector<std::string> names;
    for (const Library& library : _libraries) {
        for (const ClipLibrary::Entry& entry : library.clips->entries()) {
            names.push_back(library.name.empty() ? entry.name : library.name + "/" + entry.name);
        }
    }
    return names;
}

ClipPtr AnimationPlayer::clip(std::string_view clip_name) const {
    for (const Library& library : _libraries) {
        std::string_view rest = clip_name;
        if (!library.name.empty()) {
            if (!rest.starts_with(library.name) || !rest.substr(library.name.size()).starts_with("/")) {
                continue;
            }
            rest.remove_prefix(library.name.size() + 1);
        }
        if (ClipPtr found = library.clips->find(rest)) {
            return found;
        }
    }
    return nullptr;
}

// ---- playing

bool AnimationPlayer::play(std::string_view clip_name, double blend) {
    ClipPtr found = clip(clip_name);
    if (!found) {
        return false;
    }
    _clip = std::move(found);
    _current = clip_name;
    _time = 0;
    _blend = blend;
    _blended = 0;
    _playing = true;
    if (_binding) {
        _binding->start(_clip, root());
    }
    return true;
}

void AnimationPlayer::advance(double seconds) {
    if (!_playing || !_clip || !root()) {
        return;
    }
    _time += std::max(0.0, seconds);
    _blended += std::max(0.0, seconds);
    if (_time >= _clip->length) {
        _playing = _clip->loops;
        _time = _clip->loops && _clip->length > 0 ? std::fmod(_time, _clip->length) : _clip->length;
    }
    if (!_binding) {
        _binding = std::make_unique<ClipBinding>();
        _binding->start(_clip, root());
    }
    // What has ended stays for good, so it must have arrived.
    float share = _playing && _blended < _blend ? float(_blended / _blend) : 1;
    _binding->pose(float(_time), share);
}

void AnimationPlayer::set_root(Node* root) {
    _root = root;
    _binding.reset();
}

void AnimationPlayer::in_tree_changed() {
    // A branch that only moved plays on.
    if (in_tree() && !autoplay.empty() && !_clip) {
        play(autoplay);
    }
}

// ---- copies

Own<Node> AnimationPlayer::copy_self() const {
    auto copy = make<AnimationPlayer>();
    copy->_libraries = _libraries;
    copy->_root = _root;
    copy->default_blend = default_blend;
    copy->autoplay = autoplay;
    copy->set_self_running(self_running());
    copy->_clip = _clip;
    copy->_current = _current;
    copy->_time = _time;
    copy->_playing = _playing;
    return copy;
}

void AnimationPlayer::relink(const Copies& copies) { _root = copies.of(_root.get()); }

}  // namespace engine
