// Between the status and the menu, while there is something to tell: how the own pet is, a button to the activity of
// the day, which blinks as long as nobody has read the latest, and for game masters one to their tools.
#pragma once

#include "core/game_host.h"
#include "engine/base/flow.h"
#include "engine/ui/containers.h"
#include "engine/ui/progress_bar.h"
#include "style/ui_kit.h"

namespace velkor {

class Activity;
class PetCare;

class NewsRow {
public:
    explicit NewsRow(GameHost& game);

private:
    Task<> keep_up();
    void draw();
    WrappingRow* row();
    void place();

    // ---- the pet
    void draw_pet();
    void build_pet(WrappingRow& to);

    // ---- the activity
    Task<> keep_asking();
    bool reads_activity() const;
    void draw_activity();
    void build_activity(WrappingRow& to);

    void draw_gm();

    GameHost& _game;
    Activity& _activity;
    PetCare& _pet_care;
    Ref<WrappingRow> _row;

    Ref<Panel> _pet;
    Label *_pet_name = nullptr, *_full = nullptr;  // of that box
    ProgressBar* _bar = nullptr;

    Ref<KitButton> _button;
    float _button_width = 0;  // with all of its text
    bool _blinks = false;     // at this moment
    bool _has_dot = false;    // as it was painted last

    Ref<KitButton> _gm;
    Life _life, _asking;
};

}  // namespace velkor
