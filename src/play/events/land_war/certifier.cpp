// The machine into which clubs put their discs in the war for land: what a villager says elsewhere, it shows in a
// dialog.
#include "core/current_world.h"
#include "play/attention/free_moment.h"
#include "play/events/land_war/land_war.h"
#include "play/events/names.h"
#include "service/net.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/list_row.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/world.h"

namespace velkor {
namespace {

constexpr std::string_view RULES =
    "เครื่องยืนยันพื้นที่ (ห้องคอม) — ระหว่างสงครามชิงพื้นที่ หัวหน้าคลับหรือสมาชิกที่ได้รับสิทธิ์ที่มีแผ่น CD ยืนยันในกระเป๋า เสียบแผ่นที่นี่ "
    "แล้วยืนใกล้เครื่องจนครบเวลา คลับที่ยืนยันสำเร็จเป็นผู้ครองพื้นที่";

class Certifier {
public:
    explicit Certifier(GameHost& game) : _game(game) {
        game.now.created.connect(_life, [this](World& world) {
            world.host.cd_open = [this](Actor& machine) {
                _coming.cut();
                _coming.start(reach(&machine));
            };
        });
    }

private:
    // He may have begun something else on the way, and gone on before it was done.
    Task<> reach(Ref<Actor> machine) {
        constexpr float NEAR = 40;
        co_await free_screen(_game);
        const World* world = _game.now.shown();
        if (world && machine && flat(world->actors.player->position(), machine->position()) < NEAR) {
            open(*machine);
        }
    }

    void open(const Actor& machine) {
        const World& world = *_game.now.world;
        auto certify = [id = machine.id] { net().send({{"c", "cdCertify"}, {"npc", id}}); };
        _game.winl.dialog({.name = "certifier",
                           .title = std::string(text(at(world.tables.crow_tab, machine.cid), "n", CERTIFIER)),
                           .build =
                               [&war = _game.part<LandWar>()](Column& body) {
                                   add_text(body, std::string(RULES), Sizes::SMALL);
                                   add_text(body, war.runs ? "ตอนนี้สงครามกำลังดำเนินอยู่" : "ตอนนี้ยังไม่ใช่เวลาสงคราม",
                                            Sizes::NOTE, war.runs ? "#7ef0a8"_color : UiKit::DIM);
                               },
                           .buttons = {{"ปิด", {}, BoxKind::BTN}, {"เสียบแผ่นยืนยัน", certify}},
                           .is_here = true});
    }

    GameHost& _game;
    Life _coming;
    Life _life;
};

const GamePart<Certifier> MADE;

}  // namespace
}  // namespace velkor
