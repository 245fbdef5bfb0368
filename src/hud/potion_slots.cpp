#include "hud/potion_slots.h"

namespace velkor {
namespace {

constexpr float SIDE = 42, STEP = 50;

}  // namespace

// What lies in a slot, and how much of it.
class PotionSlots::Content final : public Control {
public:
    explicit Content(const Slot& slot) : _slot(slot) { set_pointer_mode(PointerMode::IGNORE); }

protected:
    void draw(Canvas& canvas) override {
        if (!_slot.icon) {
            return;
        }
        canvas.picture(_slot.icon, {4, 4, 34, 34}, {}, PictureFit::CONTAIN);
        if (_slot.count > 0 && default_font()) {
            canvas.text(*default_font(), 11, std::to_string(_slot.count), {0, 36},
                        {.outline = 1.5f, .outline_color = {0, 0, 0, 0.85f}}, TextAlign::RIGHT, 39);
        }
    }

private:
    const Slot& _slot;
};

void PotionSlots::build() {
    stand({frame().css.x - 396, frame().css.y - 54, 146, 44});
    for (size_t i = 0; i < SLOTS; ++i) {
        PcBox& box = add_box(*this, {4 + STEP * float(i), 2, SIDE, SIDE}, BoxKind::BTN, 10);
        _contents[i] = &box.add<Content>(_slots[i]);
        _contents[i]->set_rect({0, 0, SIDE, SIDE});
        add_hit(box, "potion", i);
        show_slot(i);
    }
}

void PotionSlots::set(int slot, const Picture& icon, int64_t count) {
    if (slot >= 0 && slot < SLOTS) {
        _slots[size_t(slot)] = {icon, count};
        show_slot(size_t(slot));
    }
}

void PotionSlots::show_slot(size_t i) {
    if (_contents[i]) {
        bool used_up = _slots[i].icon && _slots[i].count <= 0;
        static_cast<Control*>(_contents[i]->parent())->set_opacity(used_up ? 0.45f : 1);
        _contents[i]->redraw();
    }
}

}  // namespace velkor
