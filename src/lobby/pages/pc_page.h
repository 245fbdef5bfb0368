// A page of the lobby, built from `ui/lobby/pages.json`: what stands where, in a design of 844 x 390 units, which is a
// phone held sideways. Code finds the parts by their paths and gives them their texts and their purpose.
//
//     PcPage page("login");
//     page.hit("LOGIN_PAGE_OK", [this] { sign_in(); });
//     page.show_path("LOGIN_PAGE_IDSAVE_BUTTON_F", saves);
//     page.set_text("LOBY_TITLE_TEXT", "เลือกตัวละคร");
//
// A path names the windows that something lies in, and itself: "CARD/LOGIN_PAGE_OK". Its end is enough to find it. What
// isn't in the file is found nowhere: showing it does nothing, and whoever wants the thing itself gets null.
//
// Parts belong to groups, which move as a whole where the screen has another shape than the design: a group at an edge
// of the design stays at that edge of the screen, one that reaches from edge to edge is stretched, and all others keep
// to the middle.
#pragma once

#include "engine/base/value.h"
#include "engine/ui/button.h"
#include "engine/ui/text_field.h"
#include "style/fit_text.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

class PcPage : public Control {
public:
    static constexpr Vec2 DESIGN{844, 390};

    enum Kind : uint8_t { SPRITE = 1, TEXT = 2, INPUT = 4, ANY = 7 };
    // A part of the design, the group that it moves with, and the path that it belongs to.
    struct Place {
        Rect rect;
        std::string group;
        std::string path;
    };

    explicit PcPage(std::string_view page);
    // False when the file has nothing for this page.
    bool complete() const { return !_items.empty(); }

    // ---- finding
    std::vector<Control*> nodes(std::string_view path_end, int kinds = ANY) const;
    // With everything that lies in it.
    std::vector<Control*> nodes_under(std::string_view path, int kinds = ANY) const;
    std::optional<Place> box(std::string_view path_end) const;
    TextField* edit(std::string_view path_end) const;

    // ---- changing
    void show_path(std::string_view path_end, bool on);
    void show_under(std::string_view path, bool on);
    // Where there is only a box for a text, it makes one.
    FitText* set_text(std::string_view path_end, std::string text, std::optional<Color> color = {});
    // Of pictures, for what grows and shrinks.
    void set_width(std::string_view path_end, float width);

    // ---- adding, on top of the page
    template <class T, class... A>
    T& add_extra(Place place, A&&... arguments) {
        auto& extra = add<T>(std::forward<A>(arguments)...);
        _extras.push_back({&extra, std::move(place)});
        return extra;
    }
    // Makes a box something to press: larger by `pad` than it looks.
    Button* hit(std::string_view path_end, std::function<void()> pressed, float pad = 0);

    // ---- places
    // From the design to this page's own units.
    Rect to_page(const Place& place) const;
    // What notches and round corners leave free.
    void set_safe_area(Rect area);

    // After a change of the theme.
    void paint_anew();

protected:
    void arrange() override;

private:
    struct Item {
        int kind = 0;  // 0 is a box
        std::string path, group;
        Rect rect;
        std::string color;
        Control* node = nullptr;
        float font_size = 12;
        TextAlign align = TextAlign::LEFT;
        int lines = 1;
        bool from_top = false;
    };
    struct Extra {
        Ref<Control> node;
        Place place;
    };
    // To which edges a group keeps.
    enum class Keeps : uint8_t { MIDDLE, START, END, BOTH };
    struct Group {
        Rect rect;
        Keeps across = Keeps::MIDDLE, down = Keeps::MIDDLE;
    };

    // What "{slot}" and the like stand for in a repeated part.
    using Words = std::map<std::string, std::string>;

    void read(const List& items, const Words& words, Vec2 moved);
    void read_each(const Value& loop, Words words, Vec2 moved);
    void add_item(const Value& record, const Words& words, Vec2 moved);
    Control* make_node(const Item& item, const Value& record, const Words& words);
    FitText& make_text(const Item& item, std::string text);
    void find_edges();
    const Item* find(std::string_view path_end, int kinds) const;

    std::vector<Item> _items;
    std::map<std::string, Group> _groups;
    std::vector<Extra> _extras;
    std::map<std::string, FitText*, std::less<>> _made_texts;
    Rect _safe;
};

}  // namespace velkor
