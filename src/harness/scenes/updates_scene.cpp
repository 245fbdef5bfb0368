#include "app/app.h"
#include "harness/shot_test.h"
#include "harness/snap.h"
#include "lobby/updates.h"

namespace velkor {
namespace {

// As the updater would say it.
Task<> ending(App& app, std::string name, bool ok, std::string message) {
    app.updates.updater.done(ok, message);
    co_await snap(app.program, name);
}

}  // namespace

Task<> updates_scene(App& app, std::string) {
    Updater& updater = app.updates.updater;
    app.updates.show();
    updater.ask(84);
    co_await snap(app.program, "updates_ask", 5);
    updater.progress(0.4, "กำลังดาวน์โหลดข้อมูลเกม 33.6 / 84.0 MB");
    co_await snap(app.program, "updates_progress", 5);
    updater.apk_name = "2.1";
    updater.apk_url = "https://velkor.example/app.apk";
    co_await ending(app, "updates_must", false, "มีแอปเวอร์ชันใหม่ กรุณาอัปเดตแอปจากสโตร์ / หน้าดาวน์โหลด");
    updater.apk_url.clear();
    updater.code_restart = true;
    co_await ending(app, "updates_restart", true, "ข้อมูลเกมล่าสุดแล้ว (เวอร์ชัน 31)");
}

}  // namespace velkor
