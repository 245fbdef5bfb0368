// Mounts the vehicle that the character wears, or dismounts.
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/flow.h"
#include "engine/base/time.h"
#include "play/rides/vehicle_parts.h"
#include "service/net.h"
#include "windows/deeds.h"
#include "windows/menu_entry.h"
#include "world/actors.h"
#include "world/world.h"

namespace velkor {
namespace {

class Mounting {
public:
    explicit Mounting(GameHost& game) : _game(game), _parts(game.part<VehicleParts>()) {
        game.own_character.replaced.connect(_life, [this] { _told.clear(); });
        game.dispatcher.watch(_life, "vehicleUnget", [this](const Value& m) {
            if (truth(m, "self")) {
                _told.clear();
            }
        });
    }

    void toggle() {
        if (!_game.now.world->actors.riding() && !_parts.worn_vehicle()) {
            _game.notices.toast("ไม่ได้สวมใส่ยานพาหนะ (ช่องยานพาหนะในหน้าต่างตัวละคร)");
            return;
        }
        _deeds.start("ride", [this] { return toggle_vehicle(); });
    }

private:
    // The server has to know the vehicle before it lets anyone mount. Should it have forgotten, it is told once more.
    Task<> toggle_vehicle() {
        constexpr double TO_GET_READY = 0.7, TO_ANSWER = 1.5;
        Ref<World> here = _game.now.world;
        bool wanted = !here->actors.riding();
        bool announce = wanted && _told != _parts.worn_vehicle().key();
        for (int attempt = 0; attempt < 2; ++attempt) {
            if (announce) {
                _parts.announce();
                _told = _parts.worn_vehicle().key();
                co_await seconds(TO_GET_READY);
            }
            if (!here || here->actors.riding() == wanted) {
                co_return;
            }
            net().send({{"c", "vehicle"}, {"on", wanted}});
            for (double end = now() + TO_ANSWER; here && here->actors.riding() != wanted && now() < end;) {
                co_await next_frame();
            }
            if (!here || here->actors.riding() == wanted || !_parts.worn_vehicle()) {
                co_return;
            }
            announce = true;
        }
    }

    GameHost& _game;
    VehicleParts& _parts;
    std::string _told;  // the vehicle that the server was last told about
    Deeds _deeds;
    Life _life;
};

const GamePart<Mounting> MADE;
const MenuEntry ENTRY{"VEHICLE", [](GameHost& game) { game.part<Mounting>().toggle(); }};

}  // namespace
}  // namespace velkor
