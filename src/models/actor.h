// One moving figure of the world: a player, a villager, a monster or a pet. It walks to where it is told, plays the
// clip that suits what it does, and carries its name. It knows neither the network nor the world.
//
//     Actor& wolf = world.add<Actor>(Actor::MOB, gid);
//     wolf.set_model(model->instantiate(), 1.5f);
//     wolf.move_to(here, there, true);
//     ...
//     wolf.step(seconds);                                    // in each frame
//     wolf.anim_tick(seconds);
#pragma once

#include "engine/scene/animation_player.h"
#include "engine/scene/label_node.h"
#include "engine/scene/mesh_node.h"

#include <array>
#include <optional>
#include <string>
#include <string_view>

namespace velkor {

using namespace engine;

class Actor : public Node3D {
public:
    // The numbers are those of messages. Pets count as NPC, summoned creatures as MOB.
    enum Kind { PC, NPC, MOB };

    Actor(Kind its_kind, int64_t its_id) : kind(its_kind), id(its_id) {}

    // ---- who it is
    Kind kind;
    int64_t id;        // on the server
    bool own = false;  // the player's character
    std::string cid;   // "main,sub" of a monster or villager, "pet" for pets
    Record info;       // the last message that described it
    // Its name: of players what the server calls them, of all others what is written above their heads.
    std::string_view known_as(std::string_view otherwise = {}) const;
    float height = 18;  // that of monsters is measured as soon as their model is there
    float body_r = 5;
    std::array<int64_t, 2> hp{1, 1};  // now, and at most
    bool riding = false;

    // ---- walking
    std::optional<Vec3> tar;  // where it goes; none while it stands
    float speed = 36;         // at present, in units a second
    float walk_v = 12;
    float run_v = 36;
    float mv_rate = 1;  // slows and hastens; at 0 it stands
    bool running = true;

    bool moving() const { return tar.has_value(); }
    // What the server says: it is here and goes there. It only jumps when it is far from where it should be.
    void move_to(Vec3 here, std::optional<Vec3> there, bool run);
    void snap(Vec3 place);
    // Turns to a point, or in a direction on the ground.
    void face(Vec3 point);
    void turn(Vec3 direction);
    void step(double seconds);

    // ---- life and death
    bool dead = false;
    void kill();
    void revive();

    // ---- what it shows
    Ref<Node3D> model;
    Ref<AnimationPlayer> ap;
    // In place of the last one and of the placeholder; none leaves it without a model.
    void set_model(Own<Node3D> new_model, float scale = 1);
    void set_placeholder(MeshPtr mesh, MaterialPtr material);

    // ---- clips
    std::string cur_anim;     // the one that plays, with "#" in front when it is played once
    double attack_until = 0;  // a clip that is played once holds till then, unless the actor walks
    double atk_rate = 1;      // how fast clips of attacks run
    double anim_acc = 0;      // seconds that the pose lags behind, for those that are far away
    // Stands, walks or runs.
    void play_state();
    void play_once(std::string_view clip);
    // 1 for a clip that isn't there.
    double anim_len(std::string_view clip) const;
    void anim_tick(double seconds);

    // ---- seen from where the player stands
    int lod = 0;  // 0 is drawn in full, 3 not at all
    float dist2 = 0;
    // Hidden from the player altogether, as some game masters are: nothing of it is drawn, it is on no map, and no tap
    // reaches it. Never the own character.
    bool unseen = false;
    // The one question for maps, taps, names, bubbles, effects and the choice of targets.
    bool in_sight() const { return !unseen && lod < 3; }

    // ---- above its head
    Ref<LabelNode> label;  // hidden until somebody shows it
    Ref<LabelNode> shop_tag;
    Rect shop_sign;  // where the HUD wrote the same instead, in pixels; empty when it didn't
    void set_label(std::string text, FontPtr font, Color color);
    // The title of an open shop; an empty one takes it away.
    void set_shop(std::string_view title, FontPtr font);

private:
    void measure();
    void start(std::string_view clip);

    Ref<MeshNode> _placeholder;
};

}  // namespace velkor
