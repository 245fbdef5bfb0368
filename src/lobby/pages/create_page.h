// The page on which a new character is put together.
#pragma once

#include "lobby/pages/creation.h"
#include "lobby/pages/pc_page.h"

namespace velkor {

class CreatePage final : public PcPage {
public:
    CreatePage();

    Event<const Record&> create_req;
    Event<> back, server_req;
    Event<> changed;  // the look
    Event<std::string, Color> said;

    int64_t remain = 0;    // so many can still be created
    bool extreme = false;  // that class too

    // With nothing chosen, or as it was left.
    void open(bool as_it_was);
    const Creation& creation() const { return _creation; }
    void pick_school(int school);
    void pick_sex(int sex);
    void pick_class(int place);
    void shift(Creation::Style style, int by);

private:
    // A text about what was chosen, beside the character.
    struct Info {
        std::string_view window;
        bool shown = false;
        std::string title, description;
        std::string mark;
    };

    void picked(bool changed);
    void paint();
    void paint_choices();
    void paint_choice(const std::string& button, bool chosen);
    void paint_steps();
    void paint_styles();
    void paint_infos();
    void paint_info(const Info& info);
    void create_ok();
    // What still stands in the way of creating it; empty when nothing does.
    std::string missing(const std::string& name) const;

    Creation _creation;
    TextField* _name_in = nullptr;
};

}  // namespace velkor
