// All that lies over the world for playing with two thumbs, as on a phone. Each part of it is a class of its own:
//
//     auto& phone = root.add<Phone>();
//     phone.setup();
//     phone.status.update_me(own_character.me);
//     phone.act.connect(life, [this](const std::string& name, const Value& argument) { do_it(name, argument); });
//
// Its buttons take no finger. Whoever reads the touches asks, in this order:
//
//     if (phone.takes_finger(pixel)) return leave_it_to_the_controls();      // the chat, the layout, small handles
//     if (std::optional<HudHit> button = phone.hit_at(pixel)) phone.press(*button);
//
// What belongs behind everything else, such as the numbers of a fight, goes in as its first child:
// `phone.insert(0, make<DamageNumbers>(phone))`. It stays when the HUD is built anew.
#pragma once

#include "hud/chat_log.h"
#include "hud/chat_sheet.h"
#include "hud/hud_editor.h"
#include "hud/mini_chat.h"
#include "hud/minimap_frame.h"
#include "hud/party_rows.h"
#include "hud/potion_slots.h"
#include "hud/quest_helper.h"
#include "hud/side_toggles.h"
#include "hud/skill_wheel.h"
#include "hud/status_panel.h"
#include "hud/target_box.h"
#include "hud/top_menu.h"
#include "hud/upper_edge.h"
#include "hud/walk_stick.h"
#include "windows/hud_below.h"

#include <initializer_list>
#include <optional>
#include <utility>
#include <vector>

namespace velkor {

class Phone final : public Control, public HudFrame, public HudBelow {
    ChatLog _chat;
    HudLayout _layout;

public:
    Phone();

    // Once, when the fonts are loaded. From then on it follows the size of the screen.
    void setup();
    // In the colours of the theme and for the size of the screen, with all that it shows.
    void rebuild();

    // ---- its parts, from back to front
    TargetBox& target;
    StatusPanel& status;
    MinimapFrame& minimap;
    MiniChat& mini_chat;
    TopMenu& top;
    SkillWheel& wheel;
    PotionSlots& potions;
    SideToggles& toggles;
    WalkStick& stick;
    QuestHelper& quests;
    PartyRows& party;
    ChatSheet& sheet;
    HudEditor& editor;

    // Whatever else comes and goes along the upper edge asks here for a place.
    UpperEdge edge;
    // Where these parts can be pressed at present, in the HUD's units.
    std::vector<Rect> areas(std::initializer_list<const HudPart*> parts) const;
    // Where a name over somebody's head couldn't be read, as words or pictures lie over it.
    std::vector<Rect> covered_areas() const;

    // ---- for what lies above it
    float unit() const override { return k; }
    // A high box would lie over the own character there.
    bool is_low() const { return css.y < 440; }
    Rect room() const override { return {position().x / k, 0, css.x, css.y}; }
    void make_way() override { hide(); }
    void come_back() override { show(); }
    std::vector<Rect> fixed_areas() const override;

    // `kind` is "chat", "party", "club", "whisper" or "sys".
    void add_chat(std::string text, std::string kind, const List& links = {}, std::string with = {});
    void clear_chat() { _chat.clear(); }

    // ---- for whoever reads the touches; positions in pixels of the screen
    // There lies a control that takes the finger by itself.
    bool takes_finger(Vec2 pixel) const;
    // The button there, or else the nearest one that is close.
    std::optional<HudHit> hit_at(Vec2 pixel) const;
    // Shows that it was pressed, and raises `act`. What is switched on isn't switched off by a double tap.
    void press(const HudHit& button);

private:
    void update(double) override { arrange_edge(); }
    void arrange_edge();
    void choose_hand();
    void fit();

    std::vector<HudPart*> _parts;  // in the order in which they lie above each other
};

}  // namespace velkor
