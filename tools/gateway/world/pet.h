// A pet that is out with its owner. The owner's client says where it goes.
#pragma once

#include "gateway/world/hero.h"

namespace gateway {

class Pet : public Thing {
public:
    explicit Pet(Hero& whose);

    // For others; its owner hears more.
    std::vector<Value> look() const override;
    // What the owner's client knows of it.
    Record card() const;
    void tick(double seconds) override;

    // As a client says it.
    void go(Vec3 from, Vec3 to, int64_t how);
    void stop(Vec3 where);

    const Ref<Hero> owner;

private:
    double _until_hungrier = 60;
    int64_t _full = 800;  // of 1000
};

// None when it isn't out.
Pet* pet_of(const Hero& hero);

}  // namespace gateway
