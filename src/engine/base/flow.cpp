#include "engine/base/flow.h"

#include "engine/base/timers.h"

namespace engine {

void Flow::run(std::coroutine_handle<> at) {
    if (_ended) {
        return;
    }
    Flow* outer = std::exchange(_current, this);
    ++_depth;
    at.resume();
    --_depth;
    _current = outer;
    if (_depth == 0 && (_ended || _root.done())) {
        destroy();
    }
}

void Flow::end() {
    _ended = true;
    _in_life.leave();
    if (_depth == 0) {
        destroy();
    }
}

void Flow::destroy() {
    _ended = true;
    _in_life.leave();
    // Destructors in the frame may end other flows, and even look at this one.
    ++_depth;
    _root.destroy();
    delete this;
}

void Life::start_handle(std::coroutine_handle<> root) {
    auto* flow = new Flow(root);
    flow->_in_life.flow = flow;
    flow->_in_life.enter_before(_flows);
    flow->run(root);
}

void Life::cut() {
    // What is cut may take this life's owner with it.
    Link connections, flows;
    connections.take(_connections);
    flows.take(_flows);
    while (!connections.alone()) {
        static_cast<Connection*>(connections.next)->cut();
    }
    while (!flows.alone()) {
        static_cast<Flow::InLife*>(flows.next)->flow->end();
    }
}

void seconds::arm() { Timers::main().add(*this, _length); }

void frames::await_suspend(std::coroutine_handle<> at) {
    wait(at);
    Timers::main().add_frames(*this, _count);
}

}  // namespace engine
