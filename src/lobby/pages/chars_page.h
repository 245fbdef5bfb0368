// The page of the account's characters: which there are, who was chosen, and what to do with them.
#pragma once

#include "lobby/pages/pc_page.h"

namespace velkor {

class CharsPage final : public PcPage {
public:
    static constexpr int MOST = 6;

    CharsPage();

    Event<int64_t> start_req, delete_req;
    Event<> new_req, server_req;
    Event<> selected;  // another one, or the same one with another look

    void set_chars(const List& characters, int64_t preferred_id);
    void select(int index);
    int count() const { return int(_chars.size()); }
    int sel() const { return _sel; }
    // Null when there is nobody.
    const Value& selected_char() const { return char_at(_sel); }

    void paint();

private:
    const Value& char_at(int index) const;
    void tap(int index);
    void paint_slot(int index);
    void paint_info();
    void fill_exp(double part);

    List _chars;
    int _sel = 0;
};

}  // namespace velkor
