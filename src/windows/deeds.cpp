#include "windows/deeds.h"

#include "engine/base/time.h"

namespace velkor {

Own<KitButton> Deeds::btn(std::string text, std::string key, Deed deed, BoxKind kind, float font_size,
                          float min_height) {
    auto made = UiKit::btn(std::move(text), kind, font_size, min_height);
    KitButton* button = made.get();
    button->name = key;
    auto follow = [this, key, button, can = bool(deed)] { button->set_disabled(!can || running(key)); };
    follow();
    changed.connect(button->life, follow);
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
        deeds.changed();
    }
    ~Running() {
        deeds._running.erase(key);
        deeds.changed();
    }
    Deeds& deeds;
    std::string key;
};

// Who taps right after an answer that let him wait hasn't seen it yet: he means the deed that has just ended.
Task<> Deeds::run(std::string key, Task<> deed) {
    constexpr double LET_WAIT = 0.2, TO_SEE_IT = 0.3;
    Running running(*this, std::move(key));
    double began = now();
    co_await std::move(deed);
    if (now() - began > LET_WAIT) {
        co_await seconds(TO_SEE_IT);
    }
}

}  // namespace velkor
