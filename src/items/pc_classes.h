// The classes of players. Records of the service carry one as a bit; its number also says whether it is a man or a
// woman.
//
//     label.set_text(std::string(cls_th(uint32_t(integer(character, "cls")))));
#pragma once

#include <cstdint>
#include <string_view>

namespace velkor {

constexpr int CLASS_COUNT = 20;

// 0 for what isn't exactly one bit.
int cls_idx(uint32_t mask);
// The Thai name; empty for a class that nobody has.
std::string_view cls_th(uint32_t mask);

}  // namespace velkor
