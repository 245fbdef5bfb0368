#include "windows/deeds.h"

namespace velkor {

Own<KitButton> Deeds::btn(std::string text, std::string key, Deed deed, BoxKind kind, float font_size,
                          float min_height) {
    auto made = UiKit::btn(std::move(text), kind, font_size, min_height);
    KitButton* button = made.get();
    button->name = key;
    auto follow = [this, key, button] { button->set_disabled(running(key)); };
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

Task<> Deeds::run(std::string key, Task<> deed) {
    _running.insert(key);
    _changed();
    co_await std::move(deed);
    _running.erase(key);
    _changed();
}

}  // namespace velkor
