#include "harness/snap.h"

#include "app/app.h"
#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/workers.h"
#include "engine/files/folder.h"
#include "engine/os/device.h"
#include "hud/damage_meter.h"
#include "hud/phone.h"
#include "windows/win_layer.h"

namespace velkor {

Task<> settle(int frames) {
    for (int i = 0; i < frames; ++i) {
        finish_background_work();
        co_await next_frame();
    }
}

Task<> snap(engine::App& program, std::string name, int after_frames, std::string folder) {
    co_await settle(after_frames);
    if (folder.empty()) {
        co_await program.save_picture(name);
    } else if (Image image = co_await program.capture(); !image.empty()) {
        Folder(folder).write(name + ".png", encode_png(image));
    }
    if (environment("VK_UIAUDIT").empty()) {
        co_return;
    }
    constexpr size_t MOST = 40;
    List found = ui_audit();
    size_t count = found.size();
    found.resize(std::min(count, MOST));
    log_info(format("UIAUDIT %s.png n=%d %s", name, count, write_json(found)));
}

void clear_screen(App& app) {
    app.winl.leave_world();
    app.phone->sheet.close();
    app.phone->editor.close();
    if (auto& meter = app.part<DamageMeter>(); meter.shown()) {
        meter.toggle();
    }
}

}  // namespace velkor
