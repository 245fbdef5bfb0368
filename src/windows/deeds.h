// Buttons that set something going which takes its time: until it has ended they sleep, also when the window is built
// anew meanwhile. So a second tap never turns a success into a refusal.
//
//     row.add(deeds.btn("รับ", "take " + id, [this, id] { return take(id); }));
//
//     Task<> PostBox::take(std::string id) {
//         std::optional<Value> answer = co_await ask({{"c", "postTake"}, {"id", id}}, "postTakeFb", "id");
//         ...
//     }
//
// The key says what is done to what: it is also the button's name, so that a press that is down never passes to the
// next row when the list closes up. Across a `co_await` keep values only.
#pragma once

#include "engine/base/event.h"
#include "style/ui_kit.h"

#include <functional>
#include <set>
#include <string>

namespace velkor {

class Deeds {
public:
    using Deed = std::function<Task<>()>;

    // What can't be done now has no deed, and its button sleeps until the window is built anew.
    Own<KitButton> btn(std::string text, std::string key, Deed deed, BoxKind kind = BoxKind::BTN, float font_size = 13,
                       float min_height = 40);
    // The same for what isn't a button. Nothing happens while it runs already.
    void start(const std::string& key, const Deed& deed);
    bool running(const std::string& key) const { return _running.contains(key); }
    // One has begun or ended: for whatever else shows it than its button.
    Event<> changed;

private:
    struct Running;
    Task<> run(std::string key, Task<> deed);

    std::set<std::string> _running;
    Life _life;
};

}  // namespace velkor
