/*
 * Builds the equipment tab: two columns of slots with the figure between them, and the vehicle
 * below. Each slot is read from the own character's record when it is built and again when it is
 * tapped, so a tap deals with what is worn at that moment. The tap opens a dialog with the lines
 * about the piece, the buttons that other files have listed as WornAction, and one for taking it
 * off. Taking off only sends a request; the record is not changed here.
 */
#include "play/character/equipment_tab.h"

#include "core/bag.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "engine/ui/scroll.h"
#include "items/item_db.h"
#include "items/pc_classes.h"
#include "items/worn_item.h"
#include "models/turntable.h"
#include "service/net.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/item_controls.h"
#include "windows/list_row.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {
namespace {

// From the top down.
constexpr WornPlace EQ_L[] = {{Slot::HAT, "หมวก"},           {Slot::TOP, "เสื้อ"},          {Slot::TROUSERS, "กางเกง"},
                              {Slot::GLOVES, "ถุงมือ"},        {Slot::SHOES, "รองเท้า"},     {Slot::BELT, "เข็มขัด"},
                              {Slot::RIGHT_HAND, "อาวุธขวา"}, {Slot::LEFT_HAND, "อาวุธซ้าย"}};
constexpr WornPlace EQ_W2[] = {{Slot::SECOND_RIGHT_HAND, "อาวุธขวา 2"}, {Slot::SECOND_LEFT_HAND, "อาวุธซ้าย 2"}};
constexpr WornPlace EQ_R[] = {{Slot::NECKLACE, "สร้อยคอ"},      {Slot::BRACELET, "กำไล"},
                              {Slot::LEFT_EARRING, "ต่างหูซ้าย"}, {Slot::RIGHT_EARRING, "ต่างหูขวา"},
                              {Slot::LEFT_RING, "แหวนซ้าย"},    {Slot::RIGHT_RING, "แหวนขวา"},
                              {Slot::LEFT_CHARM, "ประดับซ้าย"},  {Slot::RIGHT_CHARM, "ประดับขวา"}};

// Serves twice: as the least height of the frame around the figure, and as the least height of the
// figure itself when the view is lower than that.
constexpr float LEAST_FIGURE = 230;

// Beside a long list: what it holds stays in view, however far one scrolls, and is as high as the view.
class InView final : public Control {
public:
    InView() {
        set_pointer_mode(PointerMode::IGNORE);
        set_least_size({0, LEAST_FIGURE});
        resized.connect([this] { place(); });
    }

    // Until this is called, place() does nothing. The connections hang on the life of this
    // control, since the scroll area may outlast it.
    void follow(ScrollArea& area) {
        _area = &area;
        area.scrolled.connect(life, [this] { place(); });
        area.resized.connect(life, [this] { place(); });
    }

private:
    // Puts the children where the view is now. With a view 600 high, margins of 10 above and below
    // and a frame 1000 high, the figure is 580 high. If the view begins 150 screen pixels below
    // the top of the frame at a scale of 1.5, that is 100 + 10 = 110 down, within the 0 to 420
    // allowed.
    void place() {
        if (!_area || size().y <= 0) {
            return;
        }
        // Positions on the screen are divided by the scale to get the units of the layout; the
        // lower bound prevents a division by zero.
        float scale = std::max(screen_scale(), 0.01f), edges = _area->margins().height();
        // The inner min keeps the lower bound from exceeding the upper one in a frame lower than
        // LEAST_FIGURE, as std::clamp requires.
        float height = std::clamp(_area->size().y - edges, std::min(LEAST_FIGURE, size().y), size().y);
        float scrolled_off = (_area->screen_rect().y - screen_rect().y) / scale + _area->margins().top;
        for (Control& child : shown()) {
            // The upper limit stops the figure at the lower end of the frame when the list is
            // scrolled further.
            child.set_rect({0, std::clamp(scrolled_off, 0.f, size().y - height), size().x, height});
        }
    }

    Ref<ScrollArea> _area;
};

// The search begins with the node itself and goes up through its parents; null if none of them
// scrolls.
ScrollArea* area_around(Node& node) {
    for (Node* at = &node; at; at = at->parent()) {
        if (auto* area = dynamic_cast<ScrollArea*>(at)) {
            return area;
        }
    }
    return nullptr;
}

// What is said of a worn piece: its own values, whatever upgrades add to them.
std::vector<std::string> lines_of(const OwnedItem& item) {
    // First come the values that all pieces of this id share, then those of this one piece:
    // resistances, random options and costume. Values of zero get no line.
    const Item& kind = item_db().get_def(item.id);
    std::vector<std::string> lines;
    if (kind.dmg && *kind.dmg != std::array{0, 0}) {
        lines.push_back(format("โจมตี %d ~ %d", (*kind.dmg)[0], (*kind.dmg)[1]));
    }
    if (kind.def != 0) {
        lines.push_back(format("ป้องกัน %d", kind.def));
    }
    if (kind.level != 0) {
        lines.push_back(format("เลเวลที่ต้องการ %d", kind.level));
    }
    std::ranges::move(item_db().opt_lines(item.id), std::back_inserter(lines));
    // The resistances may be absent or all zero, and both give no line. The order of the five
    // numbers must match that of the words in the format.
    if (item.gres && *item.gres != Resistances{}) {
        const Resistances& r = *item.gres;
        lines.push_back(
            format("ต้านทาน (เจีย) ไฟ %d / น้ำแข็ง %d / ไฟฟ้า %d / พิษ %d / วิญญาณ %d", r[0], r[1], r[2], r[3], r[4]));
    }
    for (const OwnedItem::Random& option : item.ro) {
        lines.push_back(item_db().rand_opt(option.type, option.value));
    }
    if (item.dis) {
        lines.push_back("ชุดแฟชั่น: " + std::string(item_db().name_of(item.dis)));
    }
    return lines;
}

}  // namespace

// ---- how it looks

void EquipmentTab::build(Column& body) {
    constexpr float VEHICLE_WIDTH = 260;
    Worn worn = _game.own_character.worn();
    auto& columns = body.add<Row>(8);
    auto add_column = [&]() -> Column& {
        auto& column = columns.add<Column>(Sizes::GAP);
        column.set_share(1);
        return column;
    };
    // The order of adding is the order on the screen: left slots, figure, right slots.
    Column& left = add_column();
    add_slots(left, EQ_L);
    // The second set of weapons takes up room only if at least one of its two places is filled;
    // then both are shown, so that the empty one can be seen too.
    if (worn[Slot::SECOND_RIGHT_HAND] || worn[Slot::SECOND_LEFT_HAND]) {
        add_slots(left, EQ_W2);
    }
    add_figure(columns);
    add_slots(add_column(), EQ_R);

    add_line(body);
    constexpr std::string_view VEHICLE = "ยานพาหนะ";
    body.add(UiKit::label(std::string(VEHICLE), Sizes::SMALL, UiKit::GOLD, true));
    auto& vehicle = body.add(slot_btn({Slot::VEHICLE, VEHICLE}));
    // Only the width is fixed; the height stays the one that the button asks for itself.
    vehicle.set_least_size({VEHICLE_WIDTH, vehicle.own_least_size().y});
    vehicle.set_fit(Fit::START, Fit::FILL);
}

void EquipmentTab::add_slots(Column& to, std::span<const WornPlace> places) {
    for (const WornPlace& place : places) {
        to.add(slot_btn(place));
    }
}

// A costume hides the piece that it is laid over, but not its name.
Own<Control> EquipmentTab::slot_btn(const WornPlace& place) {
    // An empty slot has an id of zero and shows a dash. The picture is that of the costume if
    // there is one, while the title stays that of the piece beneath.
    OwnedItem item = worn_item(_game.own_character.me, place.slot);
    ItemCell shown{item.dis ? item.dis : item.id, item.grade()};
    std::string title = item.id ? std::string(item_db().name_of(item.id)) : "—";
    // The deed keeps a copy of the place, because the one given for the vehicle is a temporary
    // that is gone before anybody taps.
    auto button =
        item_btn(shown, std::move(title), std::string(place.label), false, [this, place] { slot_tap(place); });
    button->name = "slot " + std::to_string(int(place.slot));
    // In a column, a share would be one of the height.
    button->set_share(0);
    return button;
}

void EquipmentTab::add_figure(Row& to) {
    // The side columns have a share of 1 each, so of 560 units between them the figure gets 160
    // and each column 200, as far as least sizes permit.
    constexpr float SHARE = 0.8f, TEXT_HEIGHT = 38;
    const Record& me = _game.own_character.me;
    auto& place = to.add<InView>();
    place.set_share(SHARE);
    auto& view = place.add<Turntable>(Vec2{});
    view.name = "figure";
    // World, player and model may each be missing, for instance before the world stands. The name
    // and level are then shown without a figure.
    World* world = _game.now.shown();
    const Actor* player = world ? world->actors.player.get() : nullptr;
    if (player && player->model) {
        // A copy, since the turntable takes ownership and the model in the world must stay where
        // it is.
        Own<Node3D> figure = copy_of(*player->model);
        // As large as it is in the world, but upright in the middle, whatever it rides on.
        const Placement& stands = player->model->placement();
        // The length of an axis is the scale along it, whatever its direction: (0, 0, 1.2) gives
        // 1.2. So the size is kept, while rotation and position are dropped.
        figure->set_placement(Placement::sized({length(stands.x), length(stands.y), length(stands.z)}));
        view.show(std::move(figure), player->height);
    }
    // The room above the head is for hats.
    auto& texts = view.add<Column>(-2);
    // A strip along the lower edge, as wide as the view and TEXT_HEIGHT high.
    texts.set_anchors({0, 1, 1, 1, 0, -TEXT_HEIGHT, 0, 0});
    auto add_one = [&texts](std::string text, float size, Color color, bool bold) {
        auto& label = texts.add(UiKit::label(std::move(text), size, color, bold));
        label.set_align(TextAlign::CENTRE);
        label.set_overflow(Overflow::ELLIPSIS);
    };
    add_one(std::string(text(me, "name")), Sizes::TEXT, {1, 1, 1}, true);
    add_one(format("Lv.%d %s", integer(me, "level", 1), cls_th(uint32_t(integer(me, "cls", 1)))), Sizes::NOTE,
            UiKit::GOLD, false);
    if (ScrollArea* area = area_around(to)) {
        place.follow(*area);
    }
}

// ---- one piece

void EquipmentTab::slot_tap(const WornPlace& place) {
    OwnedItem item = worn_item(_game.own_character.me, place.slot);
    if (!item.id) {
        return _game.notices.say_sys("ช่องนี้ว่าง — ใส่ไอเทมได้จากกระเป๋า (แตะไอเทม > สวมใส่)");
    }
    std::vector<DialogButton> buttons;
    for (const WornAction* action : WornAction::all()) {
        buttons.push_back({std::string(action->label), [this, action, slot = place.slot] { action->deed(_game, slot); },
                           BoxKind::BTN});
    }
    // Holds the piece as it was when the dialog opened, to compare it with what is worn when the
    // button is pressed.
    auto take_it_off = [this, item, slot = place.slot] {
        // Something else may be worn there by now.
        if (worn_item(_game.own_character.me, slot).is_piece(item)) {
            take_off(slot);
        }
    };
    buttons.push_back({"ถอด", take_it_off, BoxKind::MAIN});
    auto show = [item](Column& body) {
        add_item_head(body, item);
        for (std::string& line : lines_of(item)) {
            add_text(body, std::move(line), Sizes::SMALL);
        }
    };
    constexpr float WIDTH = 420;
    _game.winl.dialog({.name = "worn piece",
                       .title = std::string(place.label),
                       .build = show,
                       .buttons = std::move(buttons),
                       .width = WIDTH});
}

// The request must name a cell of the bag, so without a free one nothing is sent and the player is
// told that the bag is full.
void EquipmentTab::take_off(Slot slot) {
    std::optional<BagCell> cell = _game.bag.free_cell();
    if (!cell) {
        return _game.notices.toast("ช่องเก็บของเต็ม");
    }
    net().send({{"c", "unequip"}, {"slot", int(slot)}, {"x", cell->x}, {"y", cell->y}});
}

}  // namespace velkor
