/*
 * Shows one page at a time under a row of tabs and, in a headless run, saves pictures of them.
 * open loads the item table, picks the theme, adds a Showroom and may start a task:
 * leave_after_first_picture, or save_pictures, which goes through window sizes and pages, calls
 * show_page and leaves a ScenePage to save_views. Both tasks end by quitting the app. What a page
 * contains comes from the build function in its PAGES entry.
 */
#include "showroom/showroom.h"

#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/os/device.h"
#include "engine/scene/stage.h"
#include "engine/ui/button.h"
#include "engine/ui/containers.h"
#include "engine/ui/picture_box.h"
#include "engine/ui/ui.h"
#include "items/item_db.h"
#include "showroom/cast_page.h"
#include "showroom/drawing_page.h"
#include "showroom/effects_page.h"
#include "showroom/grades_page.h"
#include "showroom/hud_page.h"
#include "showroom/map_page.h"
#include "showroom/walk_page.h"
#include "showroom/wardrobe_page.h"
#include "showroom/widget_page.h"
#include "showroom/world_page.h"
#include "style/vk_theme.h"

#include <array>
#include <string>

namespace showroom {

using namespace engine;

namespace {

struct Page {
    const char* name;
    const char* title;
    void (*build)(Control& into);
    bool in_world = true;  // shows the main 3D view, not a window
    bool whole = false;    // needs the upper edge too, and looks different on every screen
};

// The names go into the picture files and are what VK_PAGE is compared with. The first entry is
// the page shown at the start.
constexpr std::array PAGES{
    Page{"controls", "ปุ่มและช่องกรอก", build_widget_page, false},
    Page{"drawing", "การวาด", build_drawing_page, false},
    Page{"world", "สามมิติ", [](Control& into) { into.add(make_world()); }},
    Page{"village", "หมู่บ้าน", [](Control& into) { into.add<MapPage>("village"); }},
    Page{"forest", "ป่า", [](Control& into) { into.add<MapPage>("forest"); }},
    Page{"walk", "เดินเล่น", [](Control& into) { into.add<WalkPage>("village"); }},
    Page{"hud", "HUD", [](Control& into) { into.add<HudPage>(); }, true, true},
    Page{"classes", "ทุกอาชีพ", [](Control& into) { into.add<ClassesPage>(); }},
    Page{"monsters", "มอนสเตอร์", [](Control& into) { into.add<CreaturesPage>("mob"); }},
    Page{"villagers", "ชาวบ้าน", [](Control& into) { into.add<CreaturesPage>("npc"); }},
    Page{"effects", "เอฟเฟกต์", [](Control& into) { into.add<EffectsPage>(); }},
    Page{"grades", "ตีบวก", [](Control& into) { into.add<GradesPage>(); }},
    Page{"wardrobe", "แต่งตัว", [](Control& into) { into.add<WardrobePage>(); }},
};

// Holds one page at a time, in units of which a phone held sideways has 412 from top to bottom.
class Showroom : public Control {
public:
    Showroom() {
        set_pointer_mode(PointerMode::IGNORE);
        _page = &add<Control>();
        _tabs = &add<Row>(6);
        for (const Page& page : PAGES) {
            // A reference to page may be kept, since PAGES lasts as long as the program.
            _tabs->add<Button>(page.title, 12.f).pressed.connect(life, [this, &page] { show_page(page); });
        }
        _unfold = &add<Button>("☰", 10.f);
        _unfold->set_scale(0.5f);
        _unfold->set_anchors({0.5f, 0, 0.5f, 0, -70, -6, -30, 34});
        _unfold->pressed.connect(life, [this] { fold_tabs(false); });
        Ui::main().resized.connect(life, [this](Vec2) { fit(); });
        fit();
        show_page(PAGES[0]);
    }

    void show_page(const Page& page) {
        // The old page goes before the new one is built, so that scene_page() can't find the wrong
        // one.
        _page->free_children();
        fold_tabs(page.whole);
        // The environment belongs to the stage and not to the page, so what the last page set
        // would otherwise remain.
        Stage::main().view.environment = {};
        if (!page.in_world) {
            _page->add<ColorBox>("#161c28"_color).set_anchors(Anchors::fill());
        }
        auto& room = _page->add<Control>();
        room.set_pointer_mode(PointerMode::IGNORE);
        // A window leaves 56 units at the top for the tabs.
        room.set_anchors(page.in_world ? Anchors::fill() : Anchors{0, 0, 1, 1, 12, 56, -12, -8});
        page.build(room);
    }
    // Null on pages of other kinds.
    ScenePage* scene_page() const { return _page->first<ScenePage>(); }

private:
    void fold_tabs(bool fold) {
        _tabs->set_visible(!fold);
        _unfold->set_visible(fold);
    }

    void fit() {
        Vec2 pixels = Ui::main().root().size();
        // A window of 1600 by 720 gives a scale of about 1.75 and a page of about 916 by 412
        // units. The lower bound keeps the divisions below from dividing by zero when the window
        // has no height.
        float scale = std::max(pixels.y / 412, 0.1f);
        set_pivot({0, 0});
        set_scale(scale);
        set_rect({0, 0, pixels.x / scale, pixels.y / scale});
        _page->set_anchors(Anchors::fill());
        _page->set_pointer_mode(PointerMode::IGNORE);
        _tabs->set_position({12, 6});
    }

    Control* _page;
    Row* _tabs;
    Button* _unfold;
};

Task<> save_picture(App& app, std::string name, std::string about) {
    co_await app.save_picture(name);
    log_info(name + ".png: " + std::to_string(Ui::main().draw_calls()) + " draw calls for controls" + about);
}

// A picture of each view, once everything in it was loaded.
Task<> save_views(App& app, Ref<ScenePage> page, std::string name) {
    // page is tested again after the waits, because it may be gone by then.
    for (size_t view = 0; page && view < page->view_count(); ++view) {
        page->show_view(view);
        co_await frames(1);
        // There is no time limit, so complete() has to become true even when files are missing.
        while (page && !page->complete()) {
            co_await frames(1);
        }
        co_await seconds(0.4);
        // The number is that of the view: showroom_village_1600_0 is the first.
        co_await save_picture(app, name + "_" + std::to_string(view), page ? ", " + page->report() : "");
    }
    if (page && !page->missing().empty()) {
        log_warn(name.append(" lacks ").append(join(page->missing(), ", ")));
    }
}

// VK_PAGE takes only one of them; with VK_TURN=90 everything is seen from its left side.
Task<> save_pictures(App& app, Showroom& room) {
    std::string only = environment("VK_PAGE");
    constexpr Vec2 PHONE{1600, 720}, TABLET{1280, 800}, LONG_PHONE{2400, 1080}, SQUARE_TABLET{2048, 1536};
    for (Vec2 size : {PHONE, TABLET, LONG_PHONE, SQUARE_TABLET}) {
        app.window().resize(size);
        for (const Page& page : PAGES) {
            // The world looks the same on all of them.
            bool looks_different = page.whole || size == PHONE || (size == TABLET && !page.in_world);
            // At 1600 all pages are taken, at 1280 controls, drawing and hud, and at the other two
            // sizes hud alone, as it is the one marked whole.
            if ((!only.empty() && only != page.name) || !looks_different) {
                continue;
            }
            room.show_page(page);
            std::string name = std::string("showroom_") + page.name + "_" + std::to_string(int(size.x));
            if (ScenePage* scene = room.scene_page()) {
                co_await save_views(app, scene, name);
                continue;
            }
            // Other pages have no complete() to ask, so they get a fixed time.
            co_await seconds(2);
            int in_world = Stage::main().view.statistics().draw_calls;
            co_await save_picture(app, name, ", " + std::to_string(in_world) + " for the world");
        }
    }
    app.quit();
}

// For whoever times the start.
Task<> leave_after_first_picture(App& app) {
    co_await app.capture();
    app.quit();
}

}  // namespace

// Unlike open, this neither loads the item table nor sets a theme.
void add_pages() { Ui::main().root().add<Showroom>(); }

void open(App& app) {
    // Done before the Showroom is added, because pages read the table, HudPage for its potions for
    // example.
    item_db().load_all();
    VkTheme::use(environment("VK_THEME"));
    auto& room = Ui::main().root().add<Showroom>();
    // VK_FIRST_PICTURE wins over the pictures of a headless run.
    if (!environment("VK_FIRST_PICTURE").empty()) {
        room.life.start(leave_after_first_picture(app));
    } else if (app.headless()) {
        room.life.start(save_pictures(app, room));
    }
}

}  // namespace showroom
