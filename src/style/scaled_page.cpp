/*
 * Scales the content on each change of size and divides its room by the same factor, so that once
 * scaled it covers the page exactly.
 */
#include "style/scaled_page.h"

#include <algorithm>

namespace velkor {

ScaledPage::ScaledPage() : content(add<Control>()) {
    set_anchors(Anchors::fill());
    set_pointer_mode(PointerMode::IGNORE);
    content.set_pointer_mode(PointerMode::IGNORE);
    content.set_pivot({0, 0});
    resized.connect([this] { fit(); });
}

void ScaledPage::fit() {
    constexpr Vec2 LEAST{1024, 576};
    // 2400 x 1080 gives min(2.34, 1.875), so the content is 1280 x 576 units. The floor keeps a
    // page without a size from dividing by zero.
    float scale = std::max(std::min(size().x / LEAST.x, size().y / LEAST.y), 0.01f);
    content.set_scale(scale);
    content.set_rect({0, 0, size().x / scale, size().y / scale});
}

}  // namespace velkor
