// Cards that change the pet that is out: its pattern, its colour, its skin, its name, and how many skills it may use at
// once.
//
//     auto& cards = game.part<PetCards>();
//     row.add(deeds.btn("สี", "color", [&cards] { return cards.decorate(Item::PET_PAINT); }));
//
// The server decides, and a success is seen at once in the pet's record, which is the world's.
#pragma once

#include "core/answers.h"
#include "core/bag_spot.h"
#include "core/game_host.h"
#include "engine/base/flow.h"
#include "engine/base/value.h"

#include <string>
#include <vector>

namespace velkor {

class PetCare;

class PetCards {
public:
    explicit PetCards(GameHost& game);
    PetCards(const PetCards&) = delete;
    PetCards& operator=(const PetCards&) = delete;

    // By a card of that type. It says by itself when there is none.
    Task<> decorate(int type);
    Task<> paint(int color);
    Task<> change_skin(BagSpot card);
    Task<> rename(BagSpot card);

private:
    Task<> choose_pattern();
    void allow_two_skills();
    Task<> use_one(int type, std::string op, Record more = {});
    Task<> use(BagSpot card, std::string op, Record more);
    // What has changed stands in the answer, or beside it.
    void hear(const char* op, Answers answers, std::vector<int64_t> successes, Record change = {});

    GameHost& _game;
    PetCare& _care;
    Life _life;
};

}  // namespace velkor
