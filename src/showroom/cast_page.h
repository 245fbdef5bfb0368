// Everyone side by side and in motion: all classes in their own clothes, or all that live in the world.
#pragma once

#include "engine/scene/animation_player.h"
#include "models/character_look.h"
#include "showroom/scene_page.h"

namespace showroom {

class CastPage : public ScenePage {
public:
    bool complete() const override { return _waiting == 0; }
    std::string report() const override;

protected:
    CastPage();

    // Somebody is going to stand there.
    Node3D& add_place(Vec3 position);
    // Here they are; null when there are none.
    void arrived(Node3D& place, Own<Node3D> model, std::string_view name);

    void update(double seconds) override;

private:
    void show(int tier, std::string_view clip);
    void light(Node3D& place) const;
    void play(AnimationPlayer& player) const;

    std::vector<Node3D*> _places;
    std::vector<AnimationPlayer*> _players;
    std::string _clip = "stay";
    int _waiting = 0;
    int _tier = 2;
};

class ClassesPage : public CastPage {
public:
    ClassesPage();

protected:
    void update(double seconds) override;

private:
    struct Student {
        Node3D* place;
        Look look;
    };
    std::vector<Student> _undressed;
};

class CreaturesPage : public CastPage {
public:
    // "mob" or "npc", as the table has it.
    explicit CreaturesPage(std::string_view kind);

private:
    Task<> fetch(Node3D* place, std::string file, std::string name);
};

}  // namespace showroom
