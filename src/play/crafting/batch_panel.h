// The small panel that shows how far a batch is. Only its button takes the finger.
#pragma once

#include "engine/ui/control.h"
#include "play/crafting/batch.h"

namespace engine {
class Label;
class ProgressBar;
}  // namespace engine

namespace velkor {

class BatchPanel final : public Control {
public:
    BatchPanel(GameHost& game, Batch& batch);

    void refresh();

private:
    void update(double) override { refresh(); }
    void place();
    bool dialog_is_open() const;

    GameHost& _game;
    const Batch& _batch;
    Control* _box;
    Label *_name, *_count;
    ProgressBar *_one, *_all;
};

}  // namespace velkor
