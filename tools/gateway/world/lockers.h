// Where heroes keep what they don't carry: five lockers and a money box.
#pragma once

#include "gateway/world/bag.h"

namespace gateway {

class Locker : public Shelf {
public:
    static constexpr int64_t COUNT = 5;
    // The number is one of `COUNT`.
    Locker(Hero& whose, int64_t number) : _hero(whose), _number(number) {}

    int64_t lines() const override { return 4; }
    List& items() override;

protected:
    void tell_item(const Record& item, bool is_news) override;
    void tell_count(Cell cell, int64_t n) override;
    void tell_empty(Cell cell) override;

private:
    Hero& _hero;
    const int64_t _number;
};

}  // namespace gateway
