// The list of an open DropDown. It covers the whole screen, so that a tap beside it closes it and does nothing else.
#pragma once

#include "engine/ui/drop_down.h"

namespace engine {

class DropDownList : public Control {
public:
    explicit DropDownList(DropDown& owner);

    // When its window was built anew, and may lie above it now.
    void set_owner(DropDown& owner);

    bool acts() const override { return true; }

protected:
    void pointer(PointerEvent& event) override;
    void update(double seconds) override;

private:
    void add_rows(Control& column);
    void choose(int index);

    Ref<DropDown> _owner;
    uint64_t _owned_in;  // the last frame in which it had a visible owner
};

}  // namespace engine
