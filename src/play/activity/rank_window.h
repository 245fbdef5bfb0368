// Who is ahead on this server: by level, by won duels, by wealth, and by level within each class.
//
// The server sends all lists as one stream of rows, up to a hundred for each of them. They stay for as long as the game
// runs, and are asked for again when they are older than a minute.
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "windows/game_window.h"

#include <string>
#include <vector>

namespace velkor {

class RankWindow final : public GameWindow {
public:
    explicit RankWindow(GameHost& game);

    std::string_view name() const override { return "rank"; }
    Heading heading() const override { return {"🏆 อันดับผู้เล่น"}; }
    void opened() override;
    void build(Column& body) override;

private:
    struct Ranked {
        int64_t cha = 0;  // the character's number
        std::string name;
        int64_t level = 0, school = 0;
        uint32_t cls = 0;  // as one bit
        bool online = false;
        bool by_level = false, by_kills = false, by_money = false;  // the lists that it stands in
        int64_t kills = 0, deaths = 0, money = 0;

        static Ranked from(const Value& r);
    };

    void ask();
    void take(const Value& m);
    std::vector<Ranked> listed() const;
    void add_row(Column& to, const Ranked& one, int place) const;
    std::string value_of(const Ranked& one) const;

    GameHost& _game;
    std::vector<Ranked> _rows;
    std::string _tab = "lv";
    double _asked = 0;
    bool _loading = false;
    Life _life;
};

}  // namespace velkor
