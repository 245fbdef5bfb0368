#include "updates/updater.h"

#include "engine/base/text.h"
#include "launcher/boot.h"
#include "service/service.h"
#include "updates/code_update.h"
#include "updates/store_rules.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr double MIB = 1 << 20;
// What may be downloaded without asking.
constexpr double SMALL = 20 << 20;

std::string failure_text(Fetched result, std::string_view id) {
    return result == Fetched::NO_SPACE
               ? "พื้นที่ในเครื่องไม่พอ — ลบไฟล์ที่ไม่ใช้แล้วลองใหม่"
               : format("ดาวน์โหลด %s ไม่สำเร็จ (เน็ตหลุด / ช้า) — กดลองใหม่ ระบบจะโหลดต่อจากที่ค้างไว้", id);
}

}  // namespace

void Updater::run() {
    _life.cut();
    _code_is_late = false;
    _store.forget_wrong_packs();
    _life.start(bring_up_to_date());
}

Task<> Updater::bring_up_to_date() {
    Ending ending = co_await update();
    if (ending.outdated) {
        progress(0, "มีอัปเดตใหม่ระหว่างดาวน์โหลด — กำลังโหลดรายการใหม่…");
        co_await seconds(3);
        ending = co_await update();
    }
    downloads = false;
    lacks_network = ending.lacks_network;
    done(ending.ok, ending.message);
    if (ending.ok) {
        queue.fill();
    }
    if (ending.ok && _code_is_late) {
        co_await update_code(_store.manifest, {});
    }
}

Task<Updater::Ending> Updater::update() {
    progress(0, "ตรวจสอบอัปเดต…");
    auto [manifest, error] = co_await read_manifest();
    progress(0, "ตรวจสอบอัปเดต…");  // the wait is over
    _store.manifest = manifest;
    if (manifest.is_null()) {
        co_return go_on_without_network(error);
    }
    look_for_newer_app();
    if (integer(manifest, "app_min") > APK_CODE) {
        co_return Ending{false, is_play() ? "มีแอปเวอร์ชันใหม่ กรุณาอัปเดตแอปจาก Play Store"
                                          : "มีแอปเวอร์ชันใหม่ กรุณาอัปเดตแอปจากสโตร์ / หน้าดาวน์โหลด"};
    }
    co_await update_code_quickly();
    _store.folder.adopt(manifest);
    _store.folder.drop_damaged();
    Ending packs = co_await fetch_packs();
    if (!packs.ok) {
        co_return packs;
    }
    forget_outdated_lazy_packs();
    int64_t content = integer(manifest, "content");
    _store.folder.set_content(content);
    _store.folder.sweep(manifest);
    _store.mount_all();
    progress(1, "กำลังโหลดข้อมูลเกมล่าสุด…");
    co_await live.update(manifest, content);
    std::string tables = live.count() > 0 ? format(" · ข้อมูลสด %d", live.count()) : "";
    co_return Ending{true, format("ข้อมูลเกมล่าสุดแล้ว (เวอร์ชัน %d%s)", content, tables)};
}

// This start doesn't need new code, so it is tried once. The rest comes while the player is in.
Task<> Updater::update_code_quickly() {
    constexpr Patience ONE_TRY{.attempts = 1, .longest = 25};
    CodeUpdate result = co_await update_code(_store.manifest, ONE_TRY, [this] {
        downloads = true;
        progress(0, "กำลังอัปเดตตัวเกม…");
    });
    downloads = false;
    code_restart = result == CodeUpdate::NEEDS_RESTART;
    _code_is_late = result == CodeUpdate::UNFINISHED;
}

Updater::Ending Updater::go_on_without_network(NetError why) {
    if (_store.folder.empty()) {
        std::string_view advice = why == NetError::NOT_TRUSTED ? WRONG_DATE : "ตรวจสอบอินเทอร์เน็ตแล้วลองใหม่";
        return {.message = format("เชื่อมต่อเซิร์ฟเวอร์อัปเดตไม่ได้ %s", advice), .lacks_network = true};
    }
    _store.mount_all();
    live.mount(_store.manifest, _store.folder.content());
    return {true, "ออฟไลน์ — ใช้ข้อมูลเกมในเครื่อง"};
}

void Updater::look_for_newer_app() {
    apk_url.clear();
    const Value& apk = at(_store.manifest, "apk");
    if (integer(apk, "code") <= APK_CODE) {
        return;
    }
    std::string file(text(apk, "file"));
    std::string address = file.starts_with("http") ? file : std::string(text(_store.manifest, "base")) + file;
    apk_name = text(apk, "name");
    // An app that came over an open line could be anybody's.
    if (is_play() && !address.empty()) {
        apk_url = "play";
    } else if (address.starts_with("https://")) {
        apk_url = address;
    }
}

Task<Updater::Ending> Updater::fetch_packs() {
    std::vector<Value> packs;
    double missing = 0;  // of any size that a manifest may claim
    for (const Value& entry : list(_store.manifest, "packs")) {
        if (truth(entry, "need", true) && !_store.folder.is_current(entry)) {
            packs.push_back(entry);
            missing += double(_store.missing(entry));
        }
    }
    if (packs.empty()) {
        co_return Ending{true};
    }
    double needed = missing + double(HEADROOM), free = double(_store.folder.files().free_bytes());
    if (free < needed) {
        co_return Ending{false,
                         format("พื้นที่ในเครื่องไม่พอ — ต้องการอีกประมาณ %.0f MB (ว่าง %.0f MB)", needed / MIB, free / MIB)};
    }
    if (missing > SMALL && !_agreed) {
        ask(missing / MIB);
        while (!_agreed) {
            co_await next_frame();
        }
    }
    co_return co_await fetch_packs(std::move(packs));
}

Task<Updater::Ending> Updater::fetch_packs(std::vector<Value> packs) {
    double got = 0, total = 0;
    for (const Value& entry : packs) {
        total += real(entry, "size");
    }
    downloads = true;
    for (const Value& entry : packs) {
        Fetched result = co_await _store.get(entry, [this, got, total](int64_t have) {
            double now = got + double(have);
            progress(now / std::max(1.0, total), format("กำลังดาวน์โหลดข้อมูลเกม %.1f / %.1f MB", now / MIB, total / MIB));
        });
        if (result != Fetched::WHOLE) {
            co_return Ending{false, failure_text(result, text(entry, "id")), result == Fetched::GONE,
                             result == Fetched::FAILED};
        }
        got += real(entry, "size");
    }
    downloads = false;
    co_return Ending{true};
}

void Updater::forget_outdated_lazy_packs() {
    for (const Value& entry : list(_store.manifest, "lazy")) {
        std::string_view id = text(entry, "id");
        if (_store.folder.has(id) && !_store.folder.is_current(entry)) {
            _store.folder.drop(id);
        }
    }
}

}  // namespace velkor
