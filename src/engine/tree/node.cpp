#include "engine/tree/node.h"

#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/tree/tree.h"

#include <cxxabi.h>

#include <algorithm>
#include <cassert>
#include <cstdlib>
#include <unordered_map>

namespace engine {

void FreeNode::operator()(Node* node) const { node->free(); }

Node::~Node() = default;

// ---- the tree

size_t Node::index() const {
    const auto& siblings = _parent->_children;
    return size_t(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

bool Node::below(const Node& ancestor) const {
    for (const Node* node = _parent; node; node = node->_parent) {
        if (node == &ancestor) {
            return true;
        }
    }
    return false;
}

void Node::attach(Node& child, size_t at) {
    assert(!child._parent && &child != this && !below(child));
    if (_freed) {
        child.free();
        return;
    }
    at = std::min(at, _children.size());
    _children.insert(_children.begin() + ptrdiff_t(at), &child);
    child._parent = this;
    ++_changes;
    count_updaters(child._updaters);
    children_changed();
    if (_in_tree) {
        child.enter_tree();
    }
}

void Node::detach_from_parent() {
    if (!_parent) {
        return;
    }
    Node& old_parent = *_parent;
    old_parent._children.erase(old_parent._children.begin() + ptrdiff_t(index()));
    _parent = nullptr;
    ++old_parent._changes;
    old_parent.count_updaters(-_updaters);
    old_parent.children_changed();
}

Own<Node> Node::remove() {
    leave_tree();
    detach_from_parent();
    return Own<Node>(this);
}

void Node::move_to(size_t new_index) {
    auto& siblings = _parent->_children;
    siblings.erase(siblings.begin() + ptrdiff_t(index()));
    new_index = std::min(new_index, siblings.size());
    siblings.insert(siblings.begin() + ptrdiff_t(new_index), this);
    ++_parent->_changes;
    _parent->children_changed();
}

void Node::move_under(Node& new_parent, size_t at) { new_parent.insert(at, remove()); }

void Node::enter_tree() {
    if (_in_tree) {
        return;
    }
    _in_tree = true;
    entered();
    // `entered` may add, move and free children; those added since are in the tree already.
    for (size_t i = 0; _in_tree && i < _children.size(); ++i) {
        _children[i]->enter_tree();
    }
}

void Node::leave_tree() {
    if (!_in_tree) {
        return;
    }
    for (size_t i = 0; i < _children.size(); ++i) {
        _children[i]->leave_tree();
    }
    leaving();
    _in_tree = false;
}

void Node::free() {
    if (_freed) {
        return;
    }
    _freed = true;
    leave_tree();
    detach_from_parent();
    end_branch();
    Tree::main()._graves.push_back(this);
}

void Node::free_children() {
    while (!_children.empty()) {
        _children.back()->free();
    }
}

void Node::end_branch() {
    _freed = true;
    forget();
    life.end();
    for (size_t i = 0; i < _children.size(); ++i) {
        _children[i]->end_branch();
    }
}

void Node::delete_branch() {
    for (Node* node : std::exchange(_children, {})) {
        node->_parent = nullptr;
        node->delete_branch();
    }
    delete this;
}

// ---- finding

Node* Node::child(std::string_view child_name) const {
    for (Node* node : _children) {
        if (node->name == child_name) {
            return node;
        }
    }
    return nullptr;
}

Node* Node::find(std::string_view any_name) const {
    for (Node* node : _children) {
        if (node->name == any_name) {
            return node;
        }
        if (Node* found = node->find(any_name)) {
            return found;
        }
    }
    return nullptr;
}

std::vector<Node*> Node::find_all(std::string_view pattern) const {
    std::vector<Node*> found = all<Node>();
    std::erase_if(found, [&](Node* node) { return !matches(node->name, pattern); });
    return found;
}

std::string_view Node::class_name() const {
    static std::unordered_map<std::type_index, std::string> names;
    std::string& known = names[typeid(*this)];
    if (known.empty()) {
        char* full = abi::__cxa_demangle(typeid(*this).name(), nullptr, nullptr, nullptr);
        known = full ? full : typeid(*this).name();
        std::free(full);
        known.erase(0, known.rfind(':') + 1);
    }
    return known;
}

// ---- visibility

bool Node::visible_in_tree() const {
    if (!_in_tree) {
        return false;
    }
    for (const Node* node = this; node; node = node->_parent) {
        if (!node->_visible) {
            return false;
        }
    }
    return true;
}

void Node::set_visible(bool visible) {
    if (_visible != visible) {
        _visible = visible;
        visibility_changed();
    }
}

// ---- frames

void Node::count_updaters(int by) {
    if (by == 0) {
        return;
    }
    for (Node* node = this; node; node = node->_parent) {
        node->_updaters += by;
    }
}

void Node::set_updating(bool on) {
    if (_updating != on) {
        _updating = on;
        count_updaters(on ? 1 : -1);
    }
}

void Node::update_branch(double seconds) {
    _updated_in = frame_number();
    if (_updating) {
        update(seconds);
    }
    // An update may change this very list. Then it is walked again, past those that had their turn.
    uint32_t changes = _changes;
    for (size_t i = 0; i < _children.size(); ++i) {
        Node& node = *_children[i];
        if (node._updaters == 0 || node._updated_in == frame_number()) {
            continue;
        }
        node.update_branch(seconds);
        if (changes != _changes) {
            changes = _changes;
            i = SIZE_MAX;
        }
    }
}

// ---- tags

const Value& Node::tag(std::string_view key) const { return at(tags(), key); }

const Record& Node::tags() const {
    static const Record none;
    return _tags ? *_tags : none;
}

void Node::set_tag(std::string_view key, Value value) {
    if (!_tags) {
        _tags = std::make_unique<Record>();
    }
    set(*_tags, key, std::move(value));
}

bool Node::remove_tag(std::string_view key) { return _tags && engine::remove(*_tags, key); }

}  // namespace engine
