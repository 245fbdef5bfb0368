#include "showroom/showroom.h"

#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/scene/stage.h"
#include "engine/ui/button.h"
#include "engine/ui/containers.h"
#include "engine/ui/picture_box.h"
#include "engine/ui/ui.h"
#include "showroom/drawing_page.h"
#include "showroom/widget_page.h"
#include "showroom/world_page.h"

#include <array>
#include <string>

namespace showroom {

using namespace engine;

namespace {

struct Page {
    const char* name;
    const char* title;
    void (*build)(Control& into);
};

void build_world_page(Control& into) { into.add(make_world()); }

constexpr std::array PAGES{
    Page{"controls", "ปุ่มและช่องกรอก", build_widget_page},
    Page{"drawing", "การวาด", build_drawing_page},
    Page{"world", "โลกสามมิติ", build_world_page},
};

// Holds one page at a time, in units of which a phone held sideways has 412 from top to bottom.
class Showroom : public Control {
public:
    Showroom() {
        set_pointer_mode(PointerMode::IGNORE);
        _page = &add<Control>();
        _tabs = &add<Row>(6);
        for (const Page& page : PAGES) {
            _tabs->add<Button>(page.title, 12.f).pressed.connect(life, [this, &page] { show_page(page); });
        }
        Ui::main().resized.connect(life, [this](Vec2) { fit(); });
        fit();
        show_page(PAGES[0]);
    }

    void show_page(const Page& page) {
        _page->free_children();
        if (page.build != build_world_page) {
            _page->add<ColorBox>("#161c28"_color).set_anchors(Anchors::fill());
        }
        auto& room = _page->add<Control>();
        room.set_pointer_mode(PointerMode::IGNORE);
        room.set_anchors(page.build == build_world_page ? Anchors::fill() : Anchors{0, 0, 1, 1, 12, 56, -12, -8});
        page.build(room);
    }

private:
    void fit() {
        Vec2 pixels = Ui::main().root().size();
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
};

Task<> save_pictures(App& app, Showroom& room) {
    for (Vec2 size : {Vec2{1600, 720}, Vec2{1280, 800}}) {
        app.window().resize(size);
        for (const Page& page : PAGES) {
            room.show_page(page);
            co_await seconds(2);
            std::string name = std::string("showroom_") + page.name + "_" + std::to_string(int(size.x));
            co_await app.save_picture(name);
            const ViewStatistics& view = Stage::main().view.statistics();
            log_info(name + ".png: " + std::to_string(Ui::main().draw_calls()) + " draw calls for controls, " +
                     std::to_string(view.draw_calls) + " for the world");
        }
    }
    app.quit();
}

}  // namespace

void open(App& app) {
    auto& room = Ui::main().root().add<Showroom>();
    if (app.headless()) {
        room.life.start(save_pictures(app, room));
    }
}

}  // namespace showroom
