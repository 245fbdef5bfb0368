// One choice out of a list, which opens above everything else and is as high as the screen allows.
//
//     auto& channel = row.add<DropDown>(std::vector<std::string>{"ทั่วไป", "ปาร์ตี้", "คลับ"}, 0);
//     channel.chosen.connect(life, [this](int index) { send_to(index); });
#pragma once

#include "engine/ui/button.h"

#include <string>
#include <vector>

namespace engine {

class DropDownList;

// That of the list; how the closed control looks is told by its ButtonLook.
struct DropDownLook {
    StyleBox box;
    SharedLook<ButtonLook> row, selected_row;
    float row_height = 44;

    DropDownLook();
};

class DropDown : public Button {
public:
    explicit DropDown(std::vector<std::string> entries = {}, int selected = -1);

    // By the player, also when it is the same entry again; what the program selects is no event.
    Event<int> chosen;

    void set_entries(std::vector<std::string> entries, int selected = -1);
    const std::vector<std::string>& entries() const { return _entries; }
    // -1 when nothing is.
    void select(int index);
    int selected() const { return _selected; }
    // Stands there while nothing is selected.
    void set_placeholder(std::string text);

    void open();
    void close();
    bool is_open() const { return bool(_list); }
    // Whichever list is open on the screen, for the way back. False when none is.
    static bool close_any();

protected:
    float inner_width() override;
    void draw(Canvas& canvas) override;
    void clicked() override;
    void take_over(Control& old) override;

private:
    friend class DropDownList;

    void choose(int index);

    std::vector<std::string> _entries;
    std::string _placeholder;
    int _selected = -1;
    float _widest = -1;  // entry, in parts of the font size; negative while not known
    SharedLook<DropDownLook> _list_look;
    Ref<DropDownList> _list;
};

}  // namespace engine
