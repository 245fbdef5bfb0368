// Dungeons that one enters with a party, led by its leader: the server asks every member whether he comes along.
//
//     Dungeons& dungeons = game.part<Dungeons>();
//     for (const Dungeon& one : DUNGEONS) deeds.btn("เข้า", "enter", [&] { return dungeons.lead_in(one); });
//     if (const Dungeons::Inside* inside = dungeons.inside()) show(inside->stage, inside->left.text());
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "play/events/names.h"
#include "service/packet.h"
#include "service/time_left.h"

#include <array>
#include <optional>
#include <string>

namespace velkor {

struct Dungeon {
    int64_t map, gate;
    std::string_view name;
    int64_t level;    // at least
    int64_t members;  // of the party, at least
    int64_t daily;    // so often a day
    std::string_view about;
};
constexpr std::array<Dungeon, 2> DUNGEONS = {{
    {233, 2, STAGE_DUNGEON, 190, 5, 2,
     "ดันเจี้ยนปาร์ตี้แบบผ่านด่าน (Lv 190–230) ผ่านด่านครบรับ EXP เงิน และมีโอกาสได้อาวุธ Lv 210 ระดับฮีโร่จากบอส"},
    {245, 2, DEFENCE_DUNGEON, 210, 2, 1, "ปกป้องกำแพงเมืองจากคลื่นศัตรู (Lv 210+) ปาร์ตี้ 2 คนขึ้นไป"},
}};

class Dungeons {
public:
    explicit Dungeons(GameHost& game);

    struct Inside {
        std::string present, all;  // players
        std::string stage;
        TimeLeft left;
    };
    // Null outside.
    const Inside* inside() const;
    // That in which the player is; one that isn't known here counts as the first.
    const Dungeon& here() const;

    // How often the character was in it today; none before the server has said so.
    std::optional<int64_t> used(const Dungeon& dungeon) const;
    void ask_how_often() const;

    // Nothing but a word to the player when he can't. Otherwise he is asked again.
    Task<> lead_in(const Dungeon& dungeon);
    Task<> leave() const;

private:
    std::string why_not(const Dungeon& dungeon) const;
    void enter(const Dungeon& dungeon);

    void take_table(const Packet& p);
    void take_offer(const Packet& p);
    void ask_player();
    void take_refusal(const Packet& p);
    void take_state(const Packet& p);
    void begin_stage(const Packet& p);
    void tell_result(const Packet& p);
    void end(const Packet& p);
    int64_t own_id() const;

    GameHost& _game;
    std::optional<Value> _table;
    std::optional<Inside> _inside;
    double _first = 0;                     // when it was first spoken of
    int64_t _instance = 0;                 // the one that was offered last
    const Dungeon* _leads_into = nullptr;  // until the server has offered it
    Life _life;
};

// The window of both.
void open_dungeons(GameHost& game);

}  // namespace velkor
