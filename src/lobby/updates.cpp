#include "lobby/updates.h"

#include "core/tables.h"
#include "engine/app/app.h"
#include "engine/base/patience.h"
#include "engine/base/text.h"
#include "engine/net/address.h"
#include "engine/os/device.h"
#include "engine/ui/containers.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "launcher/boot.h"
#include "lobby/pages/backdrop.h"
#include "lobby/screens.h"
#include "style/scaled_page.h"
#include "style/ui_kit.h"
#include "updates/store_rules.h"
#include "updates/update_box.h"

namespace velkor {
namespace {

constexpr const char* STORE_PAGE = "market://details?id=example.velkor.app";

Label& add_text(Column& column, const char* text, float size) {
    auto& label = column.add<Label>(text, size);
    label.set_align(TextAlign::CENTRE);
    label.set_wrap(true);
    return label;
}

Button& add_button(Column& column, const char* text, std::function<void()> pressed) {
    Button& button = column.add(UiKit::btn(text, std::move(pressed), BoxKind::MAIN, 22, 56));
    button.hide();
    return button;
}

void restart_app() {
    Device::main().restart();
    engine::App::main().quit();
}

}  // namespace

void Updates::build() {
    auto& page = _screens.root->add<ScaledPage>();
    _page = &page;
    page.hide();
    // The first thing that a newcomer sees, for as long as a download takes.
    page.insert(0, make<Backdrop>()).set_anchors(Anchors::fill());
    auto& centre = page.content.add<Centre>();
    centre.set_anchors(Anchors::fill());
    fill(centre);
    follow_updater();
}

void Updates::fill(Centre& centre) {
    auto& panel = centre.add<Panel>(UiKit::flat({0.05f, 0.08f, 0.14f, 0.92f}, {0.85f, 0.7f, 0.35f, 0.8f}, 2, 14));
    panel.set_margins(Margins::all(24));
    panel.set_least_size({520, 0});
    auto& column = panel.add<Column>(12);
    add_text(column, "อัปเดตข้อมูลเกม", 30).set_color({1, 0.85f, 0.45f});
    _text = &add_text(column, "", 22);
    _bar = &column.add<ProgressBar>();
    _bar->set_least_size({0, 26});
    _bar->set_boxes(UiKit::flat({1, 1, 1, 0.12f}, {0, 0, 0, 0}, 0, 6),
                    UiKit::flat("#e8c46a"_color, {0, 0, 0, 0}, 0, 6));
    _download = &add_button(column, "ดาวน์โหลด", [this] {
        _download->hide();
        updater.confirm();
    });
    _retry = &add_button(column, "ลองใหม่", [this] { run(); });
}

void Updates::follow_updater() {
    updater.progress.connect(_life, [this](double part, const std::string& text) {
        _bar->set_value(part);
        _text->set_text(text);
        boot().set_counted(!updater.downloads);
        _patience.cut();
        _patience.start(forgive_the_network());
    });
    updater.ask.connect(_life, [this](double megabytes) {
        _patience.cut();
        _text->set_text(format("ต้องดาวน์โหลดข้อมูลเกม %.0f MB (แนะนำให้ใช้ Wi-Fi)", megabytes));
        _download->show();
        boot().set_counted(false);
    });
    updater.done.connect(_life, [this](bool ok, const std::string& message) {
        _patience.cut();
        boot().set_counted(ok);
        ended(ok, message);
    });
}

// Whoever closes the game because nothing moves says nothing about its code. But no network is silent for a minute
// without an end: that is the code again.
Task<> Updates::forgive_the_network() {
    co_await awake_seconds(3);
    boot().set_counted(false);
    co_await awake_seconds(60);
    boot().set_counted(!updater.downloads);
}

void Updates::run() {
    _retrying.cut();
    show();
    boot().set_counted(true);
    updater.run();
}

void Updates::show() {
    _screens.show(Screen::UPDATE);
    _page->show();
    _retry->hide();
}

void Updates::ended(bool ok, const std::string& message) {
    _download->hide();
    if (!updater.apk_url.empty()) {
        offer_newer_app(!ok);
    } else if (ok && updater.code_restart) {
        offer_restart();
    }
    if (!ok) {
        offer_retry(message);
    } else if (!_tables.load_tables()) {
        offer_retry("ข้อมูลเกมไม่ครบ ลองใหม่อีกครั้ง");
    } else {
        _page->hide();
        ready(message);
    }
}

// A later answer of the server replaces the question of an earlier one.
void Updates::ask(const UpdateQuestion& question) {
    if (_question) {
        _question->free();
    }
    _question = &_screens.root->add<UpdateBox>(question);
}

void Updates::offer_retry(const std::string& reason) {
    _text->set_text(reason);
    _retry->show();
    boot().set_counted(false);
    if (updater.lacks_network) {
        _retrying.start(retry_by_itself());
    }
}

// The network is often back before the player looks.
Task<> Updates::retry_by_itself() {
    constexpr double PAUSE = 15;
    co_await within(engine::App::main().came_back, PAUSE);
    run();
}

void Updates::offer_newer_app(bool must) {
    bool in_store = updater.apk_url == "play";
    std::string text = in_store ? "อัปเดตแอปได้ที่ Play Store ข้อมูลตัวละครและเกมที่โหลดไว้ยังอยู่ครบ"
                                : "ดาวน์โหลดแล้วติดตั้งทับได้เลย ข้อมูลตัวละครและเกมที่โหลดไว้ยังอยู่ครบ";
    if (std::optional<Address> from = in_store ? std::nullopt : parse_address(updater.apk_url)) {
        text += "\nดาวน์โหลดจาก " + from->host;
    }
    ask({
        .icon = "zap",
        .title = format("มีแอปเวอร์ชันใหม่ %s", updater.apk_name),
        .text = text + (must ? "\nต้องอัปเดตก่อนจึงจะเข้าเกมได้" : ""),
        .action = in_store ? "เปิด Play Store" : "ดาวน์โหลดเวอร์ชันใหม่",
        .act = [url = in_store ? STORE_PAGE : updater.apk_url] { open_url(url); },
        .can_wait = !must,
    });
}

void Updates::offer_restart() {
    ask({
        .title = "อัปเดตตัวเกมเรียบร้อย",
        .text = "ปิดแอปแล้วเปิดใหม่เพื่อใช้เวอร์ชันล่าสุด (ไม่ต้องโหลดข้อมูลเกมใหม่)",
        .action = "ปิดแอปเพื่ออัปเดต",
        .act = restart_app,
    });
}

}  // namespace velkor
