#include "gateway/world/pet.h"

#include "engine/files/tables.h"
#include "gateway/world/world.h"

namespace gateway {
namespace {

constexpr int64_t NUMBERS = 2'000'000;  // added to the owner's
const Value ELEPHANT{64, 2}, FETCHES_EVERYTHING{26, 6}, NOTHING{65535, 65535};

}  // namespace

Pet::Pet(Hero& whose) : Thing(PET, NUMBERS + whose.number, whose.place), owner(&whose) {}

std::vector<Value> Pet::look() const {
    Record any = card();
    any["t"] = "petAny";
    any["flag"] = 0;
    return {std::move(any)};
}

Record Pet::card() const {
    const Value& type = at(tables().record("data/crows.json"), key_of(ELEPHANT));
    return {{"t", "petMe"},
            {"guid", number},
            {"dbnum", number - NUMBERS},
            {"petId", ELEPHANT},
            {"owner", owner ? owner->number : 0},
            {"name", at(type, "n")},
            {"full", _full},
            {"type", 0},
            {"style", 0},
            {"color", -1},
            {"maxSlot", 2},
            {"skin", ""},
            {"act", {FETCHES_EVERYTHING, NOTHING}},
            {"skills", List()},
            {"puton", {nullptr, nullptr}},
            {"walk", at(type, "wv")},
            {"run", at(type, "rv")},
            {"pos", triple(place)}};
}

void Pet::tick(double seconds) {
    constexpr double EVERY = 60;
    if (!owner || owner->gone) {
        vanish();
        return;
    }
    _until_hungrier -= seconds;
    if (_until_hungrier <= 0) {
        _until_hungrier = EVERY;
        _full = std::max<int64_t>(0, _full - 5);
        owner->say({{"t", "petFull"}, {"full", _full}});
    }
}

void Pet::go(Vec3 from, Vec3 to, int64_t how) {
    place = from;
    tell({{"t", "petGoto"}, {"guid", number}, {"pos", triple(from)}, {"tar", triple(to)}, {"flag", how}});
    place = to;
}

void Pet::stop(Vec3 where) {
    place = where;
    tell({{"t", "petStop"}, {"guid", number}, {"pos", triple(where)}});
}

// After a broken connection the old one may still be there, which belongs to the hero who left.
Pet* pet_of(const Hero& hero) {
    Pet* pet = hero.area->find<Pet>(Thing::PET, NUMBERS + hero.number);
    if (pet && pet->owner.get() != &hero) {
        pet->vanish();
        return nullptr;
    }
    return pet;
}

// ---- commands

namespace {

constexpr std::string_view CARD = "142,3";

void call_out(Hero& hero) {
    if (!pet_of(hero)) {
        hero.say(hero.area->add<Pet>(hero).card());
    }
}

void call_from_card(Hero& hero, const Value& command) {
    for (const Value& item : list(hero.character, "bag")) {
        bool meant = integer(item, "x") == integer(command, "x") && integer(item, "y") == integer(command, "y");
        if (meant && key_of(at(item, "id")) == CARD) {
            hero.character["petOut"] = true;
            call_out(hero);
        }
    }
}

void put_away(Hero& hero, const Value&) {
    hero.character["petOut"] = false;
    if (Pet* pet = pet_of(hero)) {
        hero.say({{"t", "petGone"}, {"guid", pet->number}});
        pet->vanish();
    }
}

}  // namespace

void add_pets(World& world) {
    world.on("petUse", call_from_card);
    world.on("petUnuse", put_away);
    world.on("petGoto", [](Hero& hero, const Value& m) {
        if (Pet* pet = pet_of(hero)) {
            pet->go(place_in(at(m, "pos")), place_in(at(m, "tar")), integer(m, "flag"));
        }
    });
    world.on("petStop", [](Hero& hero, const Value& m) {
        if (Pet* pet = pet_of(hero)) {
            pet->stop(place_in(at(m, "pos")));
        }
    });
    // It comes along to other maps.
    world.landed.connect([](Hero& hero) {
        if (truth(hero.character, "petOut", true)) {
            call_out(hero);
        }
    });
}

}  // namespace gateway
