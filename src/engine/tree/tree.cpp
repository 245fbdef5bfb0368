#include "engine/tree/tree.h"

#include <utility>

namespace engine {

Tree& Tree::main() {
    // Never destroyed: nodes may be freed later than any static.
    static auto* tree = new Tree;
    return *tree;
}

Tree::Tree() : _root(make<Node>().release()) { _root->enter_tree(); }

void Tree::update(double seconds) { _root->update_branch(seconds, ++_pass); }

void Tree::end_frame() {
    // What a deferred call defers runs in the same frame, behind those that were asked before.
    for (size_t i = 0; i < _deferred.size(); ++i) {
        std::exchange(_deferred[i], {})();
    }
    _deferred.clear();
    letting_go();
    for (size_t i = 0; i < _graves.size(); ++i) {
        _graves[i]->delete_branch();
    }
    _graves.clear();
}

void Tree::clear() {
    _root->free_children();
    end_frame();
}

void defer(std::function<void()> function) { Tree::main()._deferred.push_back(std::move(function)); }

void defer(Life& life, std::function<void()> function) {
    // A connection ends with its life, which is all that is wanted here.
    auto call = std::make_shared<Event<>>();
    call->connect(life, std::move(function));
    defer([call] { (*call)(); });
}

}  // namespace engine
