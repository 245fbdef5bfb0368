/*
 * Shows one map with views for its tiers and its places. The constructor looks up the record,
 * starts loading the model, adds the views and starts show_map, which waits for the model and puts
 * it into the world. _tier links the two: a tier chosen while loading is used once the model is
 * there.
 */
#include "showroom/map_page.h"

#include "engine/files/tables.h"

namespace showroom {
namespace {

struct Place {
    std::string_view map, title;
    Vec3 middle;  // as on the server: z grows to the north
    float away, turn, above;
};
// The first of each map is where players arrive.
constexpr Place PLACES[] = {
    {"village", "ลานโคม", {0, 12, -30}, 130, 15, 16},       {"village", "บ้านผู้ใหญ่", {0, 20, 190}, 130, -25, 14},
    {"village", "สะพาน", {-428, 6, 30}, 130, 50, 16},       {"village", "เนินศาล", {-720, 45, 120}, 110, 75, 10},
    {"village", "ทุ่งตะวันรอน", {620, 12, 110}, 150, -60, 14}, {"village", "นาขั้นบันได", {150, 10, -420}, 170, 30, 22},
    {"village", "ซุ้มตะเกียง", {900, 30, 965}, 110, 10, 12},   {"forest", "ทางเข้า", {0, 14, -740}, 95, 0, 10},
    {"forest", "ต้นตะเกียง", {0, 30, 60}, 190, 20, 12},       {"forest", "ลานเห็ด", {-260, 12, -450}, 120, 40, 16},
    {"forest", "ซากปราสาท", {440, 12, 150}, 150, -30, 16},  {"forest", "วงหิน", {0, 25, 650}, 150, 10, 16},
};

const Value& record_of(std::string_view id) {
    // Static, because MapPage keeps a reference to the result for as long as it lives.
    static const Value NONE;
    for (const Value& map : list(tables().record("data/maps.json"), "maps")) {
        if (text(map, "id") == id) {
            return map;
        }
    }
    return NONE;
}

}  // namespace

MapPage::MapPage(std::string_view id)
    : _record(record_of(id)), _loading(load_model("data/maps/" + std::string(id) + "/map.glb")) {
    for (int tier = 0; tier < Gfx::TIERS; ++tier) {
        add_view(std::string(Gfx::NAMES[tier]), [this, tier] { set_map_tier(tier); });
    }
    for (const Place& place : PLACES) {
        if (place.map != id) {
            continue;
        }
        // The scene's z runs the other way, so -30 becomes 30.
        Sight sight{{place.middle.x, place.middle.y, -place.middle.z}, place.away, place.turn, place.above};
        // True for the first matching place alone, while the tiers are the only views; so the
        // camera starts there.
        if (view_count() == Gfx::TIERS) {
            look_at(sight);
        }
        add_view(std::string(place.title), [this, sight] { look_at(sight); });
    }
    set_map_tier(2);
    life.start(show_map());
}

Task<> MapPage::show_map() {
    std::shared_ptr<const Model> model = co_await _loading;
    if (model) {
        _map = Gfx::upgrade_map(_world.add(model->instantiate()), _tier);
    } else {
        lacks(text(_record, "name"));
    }
    // Set even without a model, or complete() would stay false and a picture would be waited for
    // without end.
    _shown = true;
}

void MapPage::set_map_tier(int tier) {
    _tier = tier;
    set_tier(tier, _record);
    Gfx::apply_ranges(_map, tier);
    Gfx::apply_shaders(_map, tier);
}

}  // namespace showroom
