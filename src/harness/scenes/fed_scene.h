// What scenes have in common that play the server for the client: they tell it what a server would tell, open windows,
// and save pictures.
//
//     class PetScene : FedScene {
//         explicit PetScene(App& app) : FedScene(app, "pt_") {}
//         Task<> all() {
//             feed({{"t", "petFood"}, {"full", 150}});
//             packet("NET_MSG_CTF_READY_AC", ByteRecord(16).u32(12, 5));
//             co_await show("PET", "window");                       // pt_window.png
//         }
//     };
#pragma once

#include "app/app.h"
#include "engine/base/byte_record.h"
#include "engine/base/flow.h"
#include "engine/base/math.h"
#include "engine/base/value.h"

#include <set>
#include <string>
#include <string_view>

namespace engine {
class Control;
}

namespace velkor {

class Skills;

// What became of the skills that were sent.
std::string answers_to(const Skills& skills);

class FedScene {
protected:
    // Each picture's name begins with it.
    FedScene(App& a, std::string prefix);

    static constexpr int64_t SELF = 101;  // the own character

    void feed(const Value& message);
    // Answers about cards, clubs and the rest come by their kind in one of three messages.
    void feed(std::string_view type, std::string_view kind, Record message);
    // What the game's servers say beyond the gateway's own messages.
    void packet(std::string_view name, const ByteRecord& bytes);
    void packet(std::string_view name, List values);
    // Another player comes, or the own pet, so far from the own character. `more` is what else is known of them.
    void meet(int64_t number, std::string_view name, Vec3 away, const Record& more = {});
    void call_pet(int64_t number, Vec3 away, const Record& more = {});
    // Of those packets as many names as anybody listens to.
    size_t heard() const;

    Task<> picture(std::string name, int after_frames = 8) const;
    // Opens what stands in the menu by this key, and closes it again.
    Task<> show(std::string_view entry, std::string name, int after_frames = 8);
    // Says so when there is nothing of that name.
    Task<> press(std::string what);
    Task<> type(std::string field, std::string words);
    // In the uppermost list of things.
    Task<> choose(int cell) const;

    World& world() const;
    // So far from the own character, in the server's coordinates.
    List beside(Vec3 away) const;
    void own(std::string_view what, Value value) const;
    int64_t gaea() const;  // its number in the world
    // All that is written in it, also while it makes room for something else.
    static std::string words_in(const Control& control);

    App& app;

private:
    void complain(std::string_view what) const;

    std::string _prefix;
    std::set<std::string, std::less<>> _packets;
};

}  // namespace velkor
