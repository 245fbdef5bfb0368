#include "play/pets/pet_colors.h"

#include "core/notices.h"
#include "style/sizes.h"
#include "windows/item_controls.h"
#include "windows/list_row.h"
#include "windows/until_gone.h"
#include "windows/win_layer.h"

#include <algorithm>
#include <memory>

namespace velkor {

std::vector<Color> pet_swatches() {
    std::vector<Color> colors;
    colors.reserve(std::size(PET_COLORS));
    for (int color : PET_COLORS) {
        colors.push_back(Color::rgb15(uint32_t(color)));
    }
    return colors;
}

int place_of_pet_color(int64_t color) {
    auto found = std::ranges::find(PET_COLORS, color);
    return found == PET_COLORS.end() ? -1 : int(found - PET_COLORS.begin());
}

Task<std::optional<int>> choose_pet_color(GameHost& game, int64_t current) {
    constexpr char NAME[] = "pet color";
    struct Choice {
        int place;
        Ref<Dialog> dialog;
        bool is_made = false;
    };
    auto choice = std::make_shared<Choice>(place_of_pet_color(current));
    auto build = [choice](Column& body) {
        add_swatches(body, pet_swatches(), choice->place, [choice](int place) {
            choice->place = place;
            choice->dialog->soon();
        });
        add_text(body, "บัตรจะถูกใช้ 1 ใบเมื่อกดยืนยัน", Sizes::NOTE);
    };
    auto confirm = [&game, choice] {
        choice->is_made = choice->place >= 0;
        if (!choice->is_made) {
            game.notices.toast("เลือกสีก่อน");
        }
        return !choice->is_made;
    };
    choice->dialog =
        &game.winl.dialog({.name = NAME, .title = "🎨 เลือกสีสัตว์เลี้ยง", .build = build, .buttons = {{"เปลี่ยนสี", confirm}}});
    co_await until_gone(choice->dialog);
    co_return choice->is_made ? std::optional(PET_COLORS[size_t(choice->place)]) : std::nullopt;
}

}  // namespace velkor
