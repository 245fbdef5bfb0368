// What a hero sold to merchants since he came, which he may buy back.
#pragma once

#include "gateway/world/hero.h"

namespace gateway {

void remember_sale(Hero& hero, const Record& item, int64_t price);

}  // namespace gateway
