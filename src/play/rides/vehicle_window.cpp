// The own vehicle: to mount it, to make it faster, and to put parts into it.
#include "core/bag.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "engine/base/text.h"
#include "hud/hud_actions.h"
#include "items/item_db.h"
#include "play/rides/boost.h"
#include "play/rides/vehicle_parts.h"
#include "windows/choose_item.h"
#include "windows/form.h"
#include "windows/item_controls.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"
#include "world/actors.h"
#include "world/world.h"

namespace velkor {
namespace {

class VehicleWindow final : public GameWindow {
public:
    explicit VehicleWindow(GameHost& game) : _game(game), _parts(game.part<VehicleParts>()) {}

    std::string_view name() const override { return "veh"; }
    Heading heading() const override { return {"ยานพาหนะ"}; }

    void opened() override {
        if (!_parts.are_known()) {
            _parts.announce();
        }
    }

    void build(Column& body) override {
        Column& all = add_scroll_body(body);
        Column& card = add_card(all, "ยานพาหนะที่สวม", "🏍");
        Id vehicle = _parts.worn_vehicle();
        if (!vehicle) {
            add_text(card, "ยังไม่ได้สวมยานพาหนะ — ใส่ที่ช่องยานพาหนะในหน้าต่างตัวละคร");
            return;
        }
        std::string type = VehicleParts::type_name(vehicle);
        std::string about =
            (type.empty() ? "ยานพาหนะ" : type) + (VehicleParts::takes_parts(vehicle) ? "" : " · ใส่ชิ้นส่วนไม่ได้");
        add_item_head(card, ItemCell{vehicle}, about);
        add_ride_buttons(card);

        auto& places = add_card(all, "ชิ้นส่วน (แตะช่องเพื่อใส่ / ถอด)", "🔧").add<Grid>(2, 6.f);
        for (int place = 1; place < int(VehicleParts::VPART.size()); ++place) {  // nobody sees the skin
            add_place(places, place);
        }
    }

private:
    void add_ride_buttons(Column& card) {
        const World* world = _game.now.shown();
        bool rides = world && world->actors.riding();
        std::vector<FormButton> buttons{
            {.label = rides ? "ลงจากรถ" : "ขึ้นรถ", .pressed = [this] { _game.hud_actions.open("VEHICLE"); }}};
        if (_game.part<Boost>().boost_id != 0) {
            buttons.push_back({.label = "⚡ บูสต์", .pressed = [this] { _game.part<Boost>().boost_use(); }});
        }
        add_buttons(card, buttons);
    }

    void add_place(Grid& places, int place) {
        std::string where = VehicleParts::VPART[size_t(place)];
        Id part = _parts.part_at(place);
        if (!part) {
            auto& button = places.add(UiKit::btn("＋ " + where, [this, place] { _life.start(choose(place)); }));
            button.set_share(1);
            button.set_disabled(!VehicleParts::takes_parts(_parts.worn_vehicle()));
            return;
        }
        std::string title(item_db().name_of(part));
        places.add(item_btn({part}, title, where, true, [this, place, title = where + ": " + title] {
            _game.winl.confirm(title, {{"ถอดใส่กระเป๋า", [this, place] { _parts.vpart_off(place); }},
                                       {"เปลี่ยนชิ้นส่วน…", [this, place] { _life.start(choose(place)); }}});
        }));
    }

    // Those for this place that don't fit say why.
    Task<> choose(int place) {
        std::string where = VehicleParts::VPART[size_t(place)];
        std::vector<BagSpot> spots =
            spots_of(_game.bag, [place](const OwnedItem& item) { return VehicleParts::place_of(item.id) == place; });
        std::vector<WinLayer::PickRow> rows;
        bool any_fits = false;
        for (const BagSpot& spot : spots) {
            std::string why = _parts.vpart_why(spot.item().id);
            any_fits |= why.empty();
            rows.push_back({.title = item_title(spot.item()),
                            .about = why.empty() ? "" : "ใส่ไม่ได้ — " + why,
                            .item = cell_of(spot.item()),
                            .can = why.empty()});
        }
        if (!any_fits) {
            _game.notices.toast(rows.empty() ? format("ไม่มีชิ้นส่วน%sที่ใส่ได้ในกระเป๋า", where)
                                             : _parts.vpart_why(spots.front().item().id));
            co_return;
        }
        std::optional<size_t> chosen = co_await _game.winl.pick("🏍 ใส่" + where, std::move(rows));
        if (chosen) {
            _parts.vpart_put(spots[*chosen]);
        }
    }

    GameHost& _game;
    VehicleParts& _parts;
    Life _life;
};

const WindowEntry<VehicleWindow> ENTRY{"VEHPARTS"};

}  // namespace
}  // namespace velkor
