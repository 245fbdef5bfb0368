// The player's lockers beside his bag. A tap sends a thing to the other side.
#pragma once

#include "core/game_host.h"
#include "engine/base/flow.h"
#include "play/bag/locker.h"
#include "windows/game_window.h"

namespace velkor {

class LockerWindow final : public GameWindow {
public:
    explicit LockerWindow(GameHost& game);

    std::string_view name() const override { return "locker"; }
    Heading heading() const override { return {"คลังเก็บของ", "", {}}; }
    void build(Column& body) override;
    void closed() override { _locker.leave(); }
    void left_for(GameWindow&) override { _locker.leave(); }

private:
    void add_money(Column& body);
    void add_items(Column& to);
    void add_bag(Column& to);
    void withdraw(BagCell cell);
    static Task<> split(LockerWindow& window, int channel, BagCell cell, OwnedItem stack);
    // The same piece still lies there.
    bool holds(int channel, BagCell cell, const OwnedItem& item) const;

    GameHost& _game;
    Locker& _locker;
    int _channel = 0;
    Life _life;
};

}  // namespace velkor
