// The order in which the parts of the practice world are made is nobody's choice, so all of these tests run once more
// with the reverse of it (see cmake/gateway.cmake).
#include "gateway/gateway.h"
#include "gateway/world/world.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

namespace gateway {
namespace {

template <class Host>
void reverse_parts() {
    std::ranges::reverse(const_cast<std::vector<const ListedPart<Host>*>&>(ListedPart<Host>::all()));
}

struct ReversedParts : testing::Environment {
    void SetUp() override {
        if (std::getenv("REVERSED_PARTS")) {
            reverse_parts<Gateway>();
            reverse_parts<World>();
        }
    }
};

const auto* const MADE = testing::AddGlobalTestEnvironment(new ReversedParts);

}  // namespace
}  // namespace gateway
