// The root of all nodes, and the steps of a frame that concern them.
#pragma once

#include "engine/tree/node.h"

#include <functional>

namespace engine {

class Tree {
public:
    static Tree& main();

    // Whatever hangs below it is "in the tree".
    Node& root() { return *_root; }

    // Calls `update` on every node that wants it.
    void update(double seconds);
    // Runs the deferred calls in the order in which they were asked, then lets go of what was freed.
    void end_frame();
    // Frees everything; the end of the program, and of each test.
    void clear();

    Event<> letting_go;  // the memory of what was freed in this frame goes right after this

private:
    friend class Node;
    friend void defer(std::function<void()>);

    Tree();

    Node* _root = nullptr;
    std::vector<std::function<void()>> _deferred;
    std::vector<Node*> _graves;
    uint64_t _pass = 0;
};

// Runs a function at the end of this frame, after all handlers.
void defer(std::function<void()> function);
// The same, unless the life ended before.
void defer(Life& life, std::function<void()> function);

}  // namespace engine
