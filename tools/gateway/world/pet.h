// A pet that is out with its owner. The owner's client says where it goes. What becomes of it is kept with the owner,
// by the card from which it came.
#pragma once

#include "gateway/world/hero.h"

namespace gateway {

class Pet : public Thing {
public:
    Pet(Hero& whose, std::string card);

    // For others; its owner hears more.
    std::vector<Value> look() const override;
    // What the owner's client knows of it.
    Record card() const;
    void tick(double seconds) override;

    // As a client says it.
    void go(Vec3 from, Vec3 to, int64_t how);
    void stop(Vec3 where);

    // {"full", "style", "color", "maxSlot", "act", "skills", "puton"}, see `kept_pet`. Only while the owner is here.
    Record& kept() const;

    const Ref<Hero> owner;
    const std::string card_key;  // of the kind of card: "142,3"

private:
    bool has_card() const;

    double _until_hungrier = 60;
    bool _had_card;  // by the last step
};

// None when it isn't out.
Pet* pet_of(const Hero& hero);
// Also of one that is in its card.
Record& kept_pet(Hero& owner, const std::string& card_key);
void put_away(Hero& owner);

}  // namespace gateway
