#include "items/pc_classes.h"

#include <array>
#include <bit>

namespace velkor {
namespace {

constexpr std::array<std::string_view, CLASS_COUNT> NAMES{
    "หมัด",  "ดาบ",  "ธนู",   "พลังจิต", "เอ็กซ์ตรีม",  "เอ็กซ์ตรีม",  "หมัด", "ดาบ", "ธนู",     "พลังจิต",
    "มือปืน", "มือปืน", "นินจา", "นินจา",  "นักมายากล", "นักมายากล", "",    "",    "นักแสดง", "นักแสดง"};

}  // namespace

int cls_idx(uint32_t mask) { return std::has_single_bit(mask) ? std::countr_zero(mask) : 0; }

std::string_view cls_th(uint32_t mask) {
    bool known = std::has_single_bit(mask) && cls_idx(mask) < CLASS_COUNT;
    return known ? NAMES[size_t(cls_idx(mask))] : std::string_view();
}

}  // namespace velkor
