// What people say: bubbles over their heads, the plate of whom the player chose, and a line that his thumb sends.
#include "core/current_world.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/ui/label.h"
#include "harness/scenes/fed_scene.h"
#include "harness/scenes/map_scene.h"
#include "hud/chat.h"
#include "hud/name_plate.h"
#include "hud/overlay_of.h"
#include "hud/performance.h"
#include "world/combat.h"
#include "world/targeting.h"
#include "world/world.h"

namespace velkor {
namespace {

class ChatProbe : FedScene {
public:
    explicit ChatProbe(App& a) : FedScene(a, "ui28_") {}

    Task<> all() {
        app.performance.toggle_overlay();  // it would lie over the bubbles
        co_await bubbles();
        co_await send_button();
        app.performance.toggle_overlay();
    }

private:
    static constexpr int64_t OTHER = 901;

    Task<> bubbles() {
        meet(OTHER, "สายฝน", {25, 0, -15}, {{"school", 1}});
        co_await frames(20);
        world().combat.target_nearest();
        constexpr int64_t AROUND = 2;
        feed({{"t", "chat"},
              {"type", AROUND},
              {"gaea", OTHER},
              {"name", "สายฝน"},
              {"text", "สวัสดีจ้า วันนี้มีใครไปล่าหมาป่าที่ทุ่งหน้าหมู่บ้านบ้าง ขอไปด้วยคนนะ กำลังหาปาร์ตี้อยู่พอดีเลย"}});
        app.chat.chat_send("ทดสอบฟองแชท");
        co_await picture("a");
        log_info(format("UI28 hc=%s target=%s tbox=%s", said(), bool(world().targeting.target),
                        app.phone->target.visible()));
    }

    Task<> send_button() {
        app.phone->sheet.write_to("ทดสอบปุ่มส่ง");
        co_await picture("b", 6);
        co_await press("ส่ง");
        co_await frames(6);
        std::string left = app.phone->sheet.written();
        app.phone->sheet.close();
        co_await picture("c", 3);
        const HudOverlay* overlay = overlay_of(app);
        log_info(format("UI28 send by touch: text left='%s' ov=%s hc=%s", left,
                        overlay ? Value(overlay->visible()) : Value(), said()));
    }

    // Over whose heads something stands.
    std::string said() const {
        std::vector<std::string> names;
        for (const SpeechBubble* bubble : app.phone->parent()->all<SpeechBubble>()) {
            names.push_back(bubble->first<Label>()->text());
        }
        return "[" + join(names, ", ") + "]";
    }
};

}  // namespace

Task<> chat_probe(App& app) {
    ChatProbe probe(app);
    co_await probe.all();
}

}  // namespace velkor
