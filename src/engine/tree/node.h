// The tree that everything visible hangs in. A node belongs to its parent; everyone else holds a Ref to it.
//
//     auto& row = window.add<Row>();                    // makes a node and hangs it in
//     Own<Label> label = make<Label>("ราคา");            // or in two steps, with fields set in between
//     row.insert(0, std::move(label));
//     row.free();                                       // gone for everyone at once; memory goes with the frame
//
// The order of children is the order of drawing (later on top) and of updating. Parents update before children.
#pragma once

#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "engine/base/ref.h"
#include "engine/base/value.h"

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

namespace engine {

class Node;

struct FreeNode {
    void operator()(Node* node) const;
};
// A node that hangs nowhere yet.
template <class T>
using Own = std::unique_ptr<T, FreeNode>;

template <class T, class... A>
Own<T> make(A&&... arguments) {
    return Own<T>(new T(std::forward<A>(arguments)...));
}

class Node : public Tracked {
public:
    // What the walks of other rooms must know of each node that they pass, without asking the type system.
    enum class Kind : uint8_t { PLAIN, CONTROL, PLACED };

    Node() = default;
    Node(const Node&) = delete;
    Node& operator=(const Node&) = delete;

    // Flows started and connections made here end when the node is freed.
    Life life;
    std::string name;

    // ---- the tree
    Node* parent() const { return _parent; }
    std::span<Node* const> children() const { return _children; }
    // The place among the parent's children.
    size_t index() const;
    bool in_tree() const { return _in_tree; }
    // From the moment at which `free` was called on it or on a node above.
    bool freed() const { return _freed; }
    bool below(const Node& ancestor) const;

    template <class T>
    T& add(Own<T> child) {
        return insert(_children.size(), std::move(child));
    }
    template <class T, class... A>
    T& add(A&&... arguments) {
        return add(make<T>(std::forward<A>(arguments)...));
    }
    template <class T>
    T& insert(size_t at, Own<T> child) {
        T* node = child.release();
        attach(*node, at);
        return *node;
    }
    // Directly above this node, among its siblings.
    template <class T>
    T& add_above(Own<T> sibling) {
        return _parent->insert(index() + 1, std::move(sibling));
    }
    // The child leaves with everything that it holds; nothing is freed. None when it was freed before.
    Own<Node> remove();
    void move_to(size_t index);
    // Hangs below another parent.
    void move_under(Node& new_parent, size_t at = SIZE_MAX);

    // Ends the whole branch: leave hooks run, Refs read null, flows end, and nobody updates, hits or draws it.
    // Nothing can be saved out of it from then on.
    void free();
    void free_children();

    // ---- finding; always depth first, in the order of children
    Node* child(std::string_view child_name) const;
    Node* find(std::string_view any_name) const;
    // "Ext*" or "slot?"; with regard to case.
    std::vector<Node*> find_all(std::string_view pattern) const;
    template <class T>
    T* first() const;
    template <class T>
    std::vector<T*> all() const;
    template <class T>
    T* above() const;
    // The name of the node's class, without its namespace.
    std::string_view class_name() const;
    Kind kind() const { return _kind; }

    // ---- visibility
    bool visible() const { return _visible; }
    bool visible_in_tree() const;
    void set_visible(bool visible);
    void show() { set_visible(true); }
    void hide() { set_visible(false); }

    // ---- frames
    // `update` is called once a frame while this is on. The time is real and uncapped.
    void set_updating(bool on);
    bool updating() const { return _updating; }

    // ---- what modules hang on a node. A record of a type of their own...
    template <class T>
    T& attached();
    template <class T>
    T* find_attached() const;
    template <class T>
    void detach();
    // ... or a named value, null when absent.
    const Value& tag(std::string_view key) const;
    void set_tag(std::string_view key, Value value);
    const Record& tags() const;

protected:
    explicit Node(Kind kind) : _kind(kind) {}
    // Only `free` ends a node.
    ~Node() override;

    // Run at once, also when an ancestor enters or leaves. Parents enter first and leave last. They may add, move
    // and free whatever they like.
    virtual void entered() {}
    virtual void leaving() {}
    virtual void update(double /*seconds*/) {}
    virtual void visibility_changed() {}
    virtual void children_changed() {}
    // Right before `entered` and `leaving`, for the rooms that build on nodes: a class of theirs has its work done
    // here, so that classes below it may override those two without a thought.
    virtual void in_tree_changed() {}

private:
    friend class Tree;

    struct Attachment {
        std::type_index type;
        std::shared_ptr<void> record;
    };

    void attach(Node& child, size_t at);
    void detach_from_parent();
    void enter_tree();
    void leave_tree();
    void mark_freed();
    void forget_branch();
    void end_lives();
    void delete_branch();
    void update_branch(double seconds, uint64_t pass);
    void count_updaters(int by);
    template <class Wanted, class Visit>
    void visit_children(Wanted wanted, Visit visit);

    Node* _parent = nullptr;
    std::vector<Node*> _children;
    std::vector<Attachment> _attachments;
    std::unique_ptr<Record> _tags;
    uint64_t _updated_in = 0;  // the last pass in which it had its turn
    int _updaters = 0;         // in this branch, this node included
    uint32_t _changes = 0;     // of the list of children
    Kind _kind = Kind::PLAIN;
    bool _in_tree = false;
    bool _freed = false;
    bool _visible = true;
    bool _updating = false;
};

template <class T>
T* Node::first() const {
    for (Node* node : _children) {
        if (auto* found = dynamic_cast<T*>(node)) {
            return found;
        }
        if (T* found = node->first<T>()) {
            return found;
        }
    }
    return nullptr;
}

template <class T>
std::vector<T*> Node::all() const {
    std::vector<T*> found;
    auto walk = [&](auto& self, const Node& at) -> void {
        for (Node* node : at._children) {
            if (auto* match = dynamic_cast<T*>(node)) {
                found.push_back(match);
            }
            self(self, *node);
        }
    };
    walk(walk, *this);
    return found;
}

template <class T>
T* Node::above() const {
    for (Node* node = _parent; node; node = node->_parent) {
        if (auto* found = dynamic_cast<T*>(node)) {
            return found;
        }
    }
    return nullptr;
}

template <class T>
T* Node::find_attached() const {
    for (const Attachment& a : _attachments) {
        if (a.type == typeid(T)) {
            return static_cast<T*>(a.record.get());
        }
    }
    return nullptr;
}

template <class T>
T& Node::attached() {
    if (T* found = find_attached<T>()) {
        return *found;
    }
    auto record = std::make_shared<T>();
    T& result = *record;
    _attachments.push_back({typeid(T), std::move(record)});
    return result;
}

template <class T>
void Node::detach() {
    std::erase_if(_attachments, [](const Attachment& a) { return a.type == typeid(T); });
}

}  // namespace engine
