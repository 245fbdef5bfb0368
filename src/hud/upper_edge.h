// Gives the boxes that come and go along the upper edge of the HUD their places, so that none lies over another, over a
// button or over the own character:
//
//     phone.edge.add(UpperEdge::GATE, card, [](Vec2 screen, Vec2 size) {
//         return Vec2{(screen.x - size.x) / 2, 0.3f * screen.y};
//     });
//
// Each says where it would stand if it were alone, and stands there while that is free, otherwise right below what is
// in its way. What has a free place keeps it while it shows, unless one that comes later would find none, or one much
// nearer to where it would stand becomes free. One that finds none waits behind its tag (`Vkh::set_crowded`). Without
// handles, or when the player has opened it there, it covers what never makes room, but no other box. What the player
// moved stays where he wants it, and the others make room.
#pragma once

#include "engine/base/ref.h"
#include "engine/ui/control.h"

#include <array>
#include <functional>
#include <optional>
#include <utility>
#include <vector>

namespace velkor {

using namespace engine;

class UpperEdge {
public:
    // In the order in which they choose: what has to be answered soon comes first, and the scores, which are high and
    // wide, before what fits anywhere. Of each kind there is one; the latest counts.
    enum Box : uint8_t { TRADE, NEWS, BUFFS, SCORES, EVENTS, LAND, RATES, QUESTS, WAR, BANNER, GATE, METER };

    using Wish = std::function<Vec2(Vec2 screen, Vec2 size)>;
    // For a control that hangs below the Phone, or below something that lies exactly over it. It has its place at once.
    void add(Box box, Control& control, Wish wish);
    // For one of a few seconds: it covers what can wait, and nobody moves when it comes or goes.
    void lay_over(Control& control, Wish wish);
    // Where that ends at present; 0 without it.
    float end_of_over() const;
    // The player wants it there, and it has no handles that know it. It holds until the box is gone.
    void put(Box box, Vec2 place);

    // Once a frame. `taken` is what never makes room.
    void arrange(Vec2 screen, const std::vector<Rect>& taken);

    // Where they are seen at present, with their handles.
    std::vector<Rect> boxes() const;
    // Where large words that come for a moment cover none of them, none of `others`, no button and not the own
    // character, as near as possible to where they would stand. Nobody makes room for them.
    Vec2 beside_all(const Rect& words, std::vector<Rect> others) const;

private:
    struct Entry {
        Ref<Control> control;
        Wish wish;
        std::optional<Vec2> aside = {};  // from its wish to the free place that it has
        std::optional<Vec2> put = {};    // by the player
        Vec2 to = {};
        bool has_room = false;
    };
    static void add_areas(const Entry& entry, std::vector<Rect>& all);
    void arrange();
    // All that decides who stands where.
    std::vector<Rect> situation() const;
    // Who stands somewhere stays, or all choose anew. Gives how many found none: those cover something, or wait behind
    // their tags.
    int find_places(bool keeping);
    bool keeps_place(Entry& entry, std::vector<Rect>& taken) const;
    // To where it would stand, as soon as that is free.
    void come_nearer(Entry& entry, std::vector<Rect>& taken) const;
    bool find_place(Entry& entry, std::vector<Rect>& taken) const;

    std::array<Entry, METER + 1> _boxes;
    Entry _over;
    Vec2 _screen;
    std::vector<Rect> _fixed;
    std::vector<Rect> _situation;  // for which everybody has his place
};

}  // namespace velkor
