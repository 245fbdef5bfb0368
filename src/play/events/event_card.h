// What the windows of events are made of, beside windows/form.h.
//
//     Column& card = add_event_card(body, {"เปิดให้เข้า", UiKit::GOLD}, "หอคอยร้อยด่าน", "ผ่านด่านครบรับ EXP");
//     add_fact(card, "ปาร์ตี้", "5 คนขึ้นไป");
//     add_needs(card, {{"มีปาร์ตี้", party.joined()}, {"เข้าได้วันละครั้ง"}});
#pragma once

#include "engine/ui/containers.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor {

using namespace engine;

// What runs or is as it should be, what is about to begin, and what isn't enough.
struct EventColor {
    static constexpr Color GOOD = "#7ef0a8"_color, SOON = "#ffd75a"_color, BAD = "#ff7b7b"_color;
};

// How it stands, in a word.
struct Badge {
    std::string text;
    Color color;
};
// Whatever else is said about it goes into the card.
Column& add_event_card(Control& to, const Badge& badge, std::string title, std::string about = {});

// What one needs to take part. Of some it isn't known here whether they are met.
struct Need {
    std::string text;
    std::optional<bool> met = {};
};
void add_needs(Control& to, const std::vector<Need>& needs);

}  // namespace velkor
