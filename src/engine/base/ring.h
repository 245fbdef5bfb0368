// A ring of waiting things. Each member can leave at any moment, also while the ring is being walked,
// and leaves by itself when it dies.
#pragma once

namespace engine {

class Link {
public:
    Link() = default;
    Link(const Link&) = delete;
    Link& operator=(const Link&) = delete;
    ~Link() { leave(); }

    bool alone() const { return next == this; }

    void leave() {
        prev->next = next;
        next->prev = prev;
        prev = next = this;
    }
    // Stands before `place`; with the ring's own head that is the end of the ring.
    void enter_before(Link& place) {
        leave();
        prev = place.prev;
        next = &place;
        prev->next = this;
        place.prev = this;
    }
    // Takes over all members of another ring, in their order; this ring must be empty.
    void take(Link& ring) {
        if (ring.alone()) {
            return;
        }
        next = ring.next;
        prev = ring.prev;
        next->prev = this;
        prev->next = this;
        ring.prev = ring.next = &ring;
    }

    Link* prev = this;
    Link* next = this;
};

}  // namespace engine
