// A question about downloads, over everything else: there is a newer app, or new code waits for a restart.
//
//     screens.root->add<UpdateBox>({.title = "...", .text = "...", .action = "ปิดแอปเพื่ออัปเดต", .act = restart});
#pragma once

#include "engine/ui/control.h"
#include "style/vk_theme.h"

#include <functional>
#include <string>

namespace velkor {

using namespace engine;

struct UpdateQuestion {
    std::string icon;  // of the menu's; none when empty
    std::string title, text;
    std::string action;
    std::function<void()> act;
    BoxKind kind = BoxKind::MAIN;
    // Otherwise there is no way past it.
    bool can_wait = true;
    std::string otherwise = "ภายหลัง";
};

class UpdateBox final : public Control {
public:
    explicit UpdateBox(const UpdateQuestion& question);
};

}  // namespace velkor
