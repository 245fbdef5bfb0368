#include "showroom/widget_page.h"

#include "engine/ui/button.h"

namespace showroom {

void build_widget_page(engine::Control& into) { into.add<engine::Button>("ซื้อ"); }

}  // namespace showroom
