#include "windows/deeds.h"

namespace velkor {

Own<KitButton> Deeds::btn(std::string text, std::string key, Deed deed, BoxKind kind, float font_size,
                          float min_height) {
    auto made = UiKit::btn(std::move(text), kind, font_size, min_height);
    KitButton* button = made.get();
    button->name = key;
    // Only its own deed wakes it again: it may sleep because it can't be done at all.
    auto follow = [this, key, button, sleeps = false]() mutable {
        if (sleeps != running(key)) {
            sleeps = !sleeps;
            button->set_disabled(sleeps);
        }
    };
    follow();
    _changed.connect(button->life, follow);
    button->pressed.connect([this, key, deed = std::move(deed)] { start(key, deed); });
    return made;
}

void Deeds::start(const std::string& key, const Deed& deed) {
    if (!running(key)) {
        _life.start(run(key, deed()));
    }
}

// A deed may end before its time, and its buttons wake all the same.
struct Deeds::Running {
    Running(Deeds& of, std::string what) : deeds(of), key(std::move(what)) {
        deeds._running.insert(key);
        deeds._changed();
    }
    ~Running() {
        deeds._running.erase(key);
        deeds._changed();
    }
    Deeds& deeds;
    std::string key;
};

Task<> Deeds::run(std::string key, Task<> deed) {
    Running running(*this, std::move(key));
    co_await std::move(deed);
}

}  // namespace velkor
