// What a hero carries, kept in his character's record. See shelf.h.
#pragma once

#include "gateway/world/hero.h"
#include "gateway/world/shelf.h"

namespace gateway {

class Bag : public Shelf {
public:
    explicit Bag(Hero& whose) : _hero(whose) {}

    int64_t lines() const override;
    List& items() override;

    // ---- the purse
    int64_t money() const { return integer(_hero.character, "money"); }
    void earn(int64_t more);
    // False when there is less.
    bool pay(int64_t price);

protected:
    void tell_item(const Record& item, bool is_news) override;
    void tell_count(Cell cell, int64_t n) override;
    void tell_empty(Cell cell) override;

private:
    Hero& _hero;
};

}  // namespace gateway
