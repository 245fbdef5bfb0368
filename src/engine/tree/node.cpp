/*
 * Keeps the tree in order while hooks change it under way. A change to a list of children first
 * brings the list, `_changes` and the counts of updaters up to date and only then calls
 * `children_changed`, so hooks find a finished state. Walks that run hooks go through
 * `visit_children`, which starts again when the list has changed. Freeing only takes a branch out
 * of use and lays it in the graves of the main Tree; `delete_branch` gives the memory back.
 */
#include "engine/tree/node.h"

#include "engine/base/text.h"
#include "engine/tree/tree.h"

#include <cxxabi.h>

#include <algorithm>
#include <cassert>
#include <cstdlib>
#include <unordered_map>

namespace engine {

// An Own that is dropped before it was hung in takes the same way as any other freed node.
void FreeNode::operator()(Node* node) const { node->free(); }

Node::~Node() = default;

// ---- the tree

size_t Node::index() const {
    // Needs a parent, and searches the siblings one by one.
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
    // A freed branch takes nobody in: the newcomer is freed too, and the caller's reference then
    // points to a freed node.
    if (_freed || child._freed) {
        child.free();
        return;
    }
    at = std::min(at, _children.size());
    _children.insert(_children.begin() + ptrdiff_t(at), &child);
    child._parent = this;
    ++_changes;
    count_updaters(child._updaters);
    children_changed();
    // The hook may have taken the child out again or hung it elsewhere, where that call has seen
    // to its entering.
    if (_in_tree && child._parent == this) {
        child.enter_tree();
    }
}

void Node::detach_from_parent() {
    if (!_parent) {
        return;
    }
    Node& old_parent = *_parent;
    // Must come before `_parent` is cleared, because `index` reads it.
    old_parent._children.erase(old_parent._children.begin() + ptrdiff_t(index()));
    _parent = nullptr;
    ++old_parent._changes;
    // The whole branch leaves the count: with three updating nodes in it, each former ancestor
    // loses 3.
    old_parent.count_updaters(-_updaters);
    old_parent.children_changed();
}

Own<Node> Node::remove() {
    if (_freed) {
        return nullptr;
    }
    // Comes before the detaching, so that leave hooks still see the parent.
    leave_tree();
    detach_from_parent();
    return Own<Node>(this);
}

// The index counts without this node: in A B C D, moving A to 2 gives B C A D. It stays in the
// tree, so no enter or leave hooks run.
void Node::move_to(size_t new_index) {
    auto& siblings = _parent->_children;
    siblings.erase(siblings.begin() + ptrdiff_t(index()));
    new_index = std::min(new_index, siblings.size());
    siblings.insert(siblings.begin() + ptrdiff_t(new_index), this);
    ++_parent->_changes;
    _parent->children_changed();
}

void Node::move_under(Node& new_parent, size_t at) {
    if (Own<Node> self = remove()) {
        new_parent.insert(at, std::move(self));
    }
}

// Visits all wanted children while hooks add, move and free them. Whoever had a turn must no longer be wanted.
template <class Wanted, class Visit>
void Node::visit_children(Wanted wanted, Visit visit) {
    uint32_t changes = _changes;
    for (size_t i = 0; i < _children.size(); ++i) {
        if (!wanted(*_children[i])) {
            continue;
        }
        visit(*_children[i]);
        if (changes != _changes) {
            changes = _changes;
            // The `++i` of the loop wraps this to 0. Children that had their turn are passed over
            // by `wanted`; without that the loop would never end.
            i = SIZE_MAX;
        }
    }
}

void Node::enter_tree() {
    if (_in_tree) {
        return;
    }
    // Set before the hooks, so that children which they add enter through `attach` at once and are
    // passed over below.
    _in_tree = true;
    in_tree_changed();
    entered();
    visit_children([this](Node& child) { return _in_tree && !child._in_tree; },
                   [](Node& child) { child.enter_tree(); });
}

void Node::leave_tree() {
    if (!_in_tree) {
        return;
    }
    // `_in_tree` is still set here, so a child that a hook adds meanwhile enters first and is then
    // found and taken out as well.
    visit_children([](Node& child) { return child._in_tree; }, [](Node& child) { child.leave_tree(); });
    _in_tree = false;
    in_tree_changed();
    leaving();
}

void Node::free() {
    if (_freed) {
        return;
    }
    // Marked before any hook runs: from here on `remove` gives nothing and a second `free` returns
    // at once, so the branch stays whole.
    mark_freed();
    leave_tree();
    detach_from_parent();
    forget_branch();
    end_lives();
    // Only the top node is laid down; the others still hang in it.
    Tree::main()._graves.push_back(this);
}

void Node::free_children() {
    // Each freed child detaches itself, which shortens the list. A hook may free this node too,
    // which ends the loop.
    while (!_freed && !_children.empty()) {
        _children.back()->free();
    }
}

void Node::mark_freed() {
    _freed = true;
    for (Node* child : _children) {
        child->mark_freed();
    }
}

void Node::forget_branch() {
    forget();
    for (Node* child : _children) {
        child->forget_branch();
    }
}

void Node::end_lives() {
    life.end();
    visit_children([](Node& child) { return !child.life.ended(); }, [](Node& child) { child.end_lives(); });
}

void Node::delete_branch() {
    // Taking the list away first means that each node has neither parent nor children left when
    // its destructor runs, and children go before their parent.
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

// Looks through the whole branch of one child before the next sibling; this node itself isn't
// tested.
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
    // The map never moves its strings, so the returned view stays valid.
    std::string& known = names[typeid(*this)];
    if (known.empty()) {
        char* full = abi::__cxa_demangle(typeid(*this).name(), nullptr, nullptr, nullptr);
        known = full ? full : typeid(*this).name();
        std::free(full);
        // "engine::Label" becomes "Label". Without a colon, npos + 1 is 0 and nothing is cut.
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
        // Called for this node only; those below aren't told.
        visibility_changed();
    }
}

// ---- frames

void Node::count_updaters(int by) {
    // `_updaters` is kept outside the tree too, so a branch brings its full count along when it is
    // hung in.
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

void Node::update_branch(double seconds, uint64_t pass) {
    // Noted before `update`, so that a node which moves to another parent during the pass doesn't
    // get a second turn. Branches with no updaters are skipped whole.
    _updated_in = pass;
    if (_updating) {
        update(seconds);
    }
    // Updates may take nodes out, this one too, and bring new ones in, which have their turn at once.
    visit_children([=, this](Node& child) { return _in_tree && child._updaters > 0 && child._updated_in != pass; },
                   [=](Node& child) { child.update_branch(seconds, pass); });
}

// ---- tags

const Value& Node::tag(std::string_view key) const { return at(tags(), key); }

const Record& Node::tags() const {
    // Nodes without tags share this empty record, so reading never makes one.
    static const Record none;
    return _tags ? *_tags : none;
}

void Node::set_tag(std::string_view key, Value value) {
    if (!_tags) {
        _tags = std::make_unique<Record>();
    }
    set(*_tags, key, std::move(value));
}

}  // namespace engine
