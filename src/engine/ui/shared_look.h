// How a kind of control looks. Each kind has a struct for it (ButtonLook, FieldLook, ...) that begins as the engine's
// own neutral style, so that only what shall be different needs to be said. Controls that look alike share one.
//
//     FieldLook field;
//     field.normal.fill = "#141414"_color;
//     make_default(field);                                      // for all fields that are made from now on
//
//     static const SharedLook<ButtonLook> RED = ButtonLook("#8a3a3a"_color);
//     row.add<Button>("ลบ").set_look(RED);                      // for one
#pragma once

#include "engine/ui/style_box.h"

#include <memory>
#include <utility>

namespace engine {

template <class Look>
class SharedLook {
public:
    SharedLook() : _look(standard()) {}
    SharedLook(Look look) : _look(std::make_shared<const Look>(std::move(look))) {}

    const Look& operator*() const { return *_look; }
    const Look* operator->() const { return _look.get(); }

private:
    template <class L>
    friend void make_default(L look);

    static std::shared_ptr<const Look>& standard() {
        static auto look = std::make_shared<const Look>();
        return look;
    }

    std::shared_ptr<const Look> _look;
};

template <class L>
void make_default(L look) {
    SharedLook<L>::standard() = std::make_shared<const L>(std::move(look));
}

// The colours of the neutral style.
namespace neutral {

constexpr Color INK = "#eef1f6"_color;
constexpr Color DIM = "#a7b1c2"_color;
constexpr Color FAINT = "#76829a"_color;
constexpr Color ACCENT = "#5cadff"_color;
constexpr Color ON_ACCENT = "#06203c"_color;
constexpr Color WINDOW = "#1d222d"_color;
constexpr Color CARD = "#272d3a"_color;
constexpr Color CONTROL = "#3a4354"_color;
constexpr Color HOLLOW = "#141821"_color;  // what can be written into, or filled
constexpr Color EDGE = "#515c72"_color;

}  // namespace neutral

}  // namespace engine
