#include "updates/updater.h"

#include "../engine/files/temporary_folder.h"
#include "../engine/net/frames.h"
#include "engine/base/bytes.h"
#include "engine/base/text.h"
#include "engine/base/workers.h"
#include "engine/crypto/digest.h"
#include "engine/crypto/signature.h"
#include "engine/files/pack_writer.h"
#include "engine/files/resources.h"
#include "launcher/boot.h"
#include "launcher/code_facts.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>
#include <cstdlib>
#include <map>

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::UnorderedElementsAre;

// The service's web and game server in one: it has a manifest, packs and tables.
struct UpdaterTest : WithFolder {
    TestServer server;
    std::map<std::string, std::string> served;  // by path
    std::vector<std::string> asked;
    std::string unanswered;  // who asks for this path waits for ever
    Record manifest{{"content", 7}, {"packs", List()}, {"lazy", List()}, {"live_off", true}};

    std::optional<Updater> updater;
    std::vector<std::string> ready;
    std::optional<std::pair<bool, std::string>> result;
    double megabytes_asked = 0;

    UpdaterTest() {
        set_user_folder(root + "/home");
        std::string host = "localhost:" + std::to_string(server.port());
        setenv("VK_HOST", host.c_str(), 1);
        setenv("VK_WEB", host.c_str(), 1);
        set(manifest, "base", Value(std::string_view(server.address("https", "/packs/"))));
        set(manifest, "live_url", Value(std::string_view(server.address("https", "/assets/"))));
        server.called.connect([this](const std::shared_ptr<HttpCall>& call) {
            call->path() == unanswered ? _waiting.push_back(call) : answer(*call);
        });
    }
    ~UpdaterTest() override {
        unsetenv("VK_HOST");
        unsetenv("VK_WEB");
    }

    void answer(HttpCall& call) {
        std::string path(call.path());
        if (path == "/files/app/manifest.json" && !served.contains(path)) {
            call.answer(200, write_json(manifest));
            return;
        }
        asked.push_back(path);
        auto found = served.find(path);
        if (found == served.end()) {
            call.answer(404);
        } else if (path.starts_with("/assets/")) {
            std::string tag = to_hex(md5(found->second));
            bool known = call.header("If-None-Match") == tag;
            call.answer(known ? 304 : 200, known ? "" : found->second, {{"ETag", tag}});
        } else {
            call.answer_file(found->second);
        }
    }

    std::string code;  // what the next pack says of itself
    // A pack with one file, on the server and in the manifest.
    Value offer(std::string_view kind, const std::string& id, std::string_view path, std::string_view text,
                bool need = true) {
        std::string file = files.path("offered.pck");
        PackWriter pack(file);
        pack.add(path, text);
        if (!code.empty()) {
            pack.add(CODE_FACTS, code);
        }
        pack.finish();
        std::string bytes = *files.read("offered.pck");
        std::string digest = to_hex(sha256(bytes));
        std::string name = id + "_" + digest.substr(0, 8) + ".pck";
        Value entry{{"id", id}, {"file", name}, {"size", bytes.size()}, {"sha256", digest}, {"need", need}};
        served["/packs/" + name] = bytes;
        add(kind, entry);
        return entry;
    }
    void add(std::string_view kind, const Value& entry) {
        List entries = list(manifest, kind);
        entries.push_back(entry);
        set(manifest, kind, entries);
    }

    template <class Condition>
    bool until(Condition condition) {
        for (double end = real_now() + 30; !condition();) {
            if (real_now() > end) {
                return false;
            }
            run_frame();
            finish_background_work();
            if (any_connection_open()) {
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
            }
        }
        return true;
    }
    // As at the start of the app.
    std::string run() {
        restart();
        return run_again();
    }
    void restart() {
        ready.clear();
        updater.emplace();
        updater->queue.pack_ready.connect([this](const std::string& id) { ready.push_back(id); });
        updater->done.connect([this](bool ok, const std::string& text) { result.emplace(ok, text); });
        updater->ask.connect([this](double size) { megabytes_asked = size; });
    }
    std::string run_again() {
        asked.clear();
        result.reset();
        updater->run();
        EXPECT_TRUE(until([&] { return result || megabytes_asked > 0; }));
        return result ? (result->first ? "ok: " : "failed: ") + result->second : "";
    }

private:
    std::vector<std::shared_ptr<HttpCall>> _waiting;
};

TEST_F(UpdaterTest, fetches_what_is_missing_and_does_without_the_network_later) {
    served["/files/app/manifest.json"] = "<html>Welcome! Please sign in.</html>";
    EXPECT_THAT(run(), HasSubstr("failed: เชื่อมต่อเซิร์ฟเวอร์อัปเดตไม่ได้"));
    served.erase("/files/app/manifest.json");

    offer("packs", "base", "run/base.txt", "one");
    offer("packs", "bgm", "run/bgm.txt", "la", false);
    EXPECT_EQ(run_again(), "ok: ข้อมูลเกมล่าสุดแล้ว (เวอร์ชัน 7)");
    EXPECT_EQ(resources().read_text("run/base.txt"), "one");
    EXPECT_TRUE(until([&] { return !ready.empty(); }));
    EXPECT_THAT(ready, ElementsAre("bgm"));
    EXPECT_EQ(resources().read_text("run/bgm.txt"), "la");
    EXPECT_EQ(updater->queue.pack_status("bgm"), "มีในเครื่อง");

    EXPECT_THAT(run(), HasSubstr("ok: "));
    EXPECT_THAT(asked, ElementsAre()) << "everything is here";
    served["/files/app/manifest.json"] = "[]";
    EXPECT_EQ(run(), "ok: ออฟไลน์ — ใช้ข้อมูลเกมในเครื่อง");
}

TEST_F(UpdaterTest, says_why_it_fails_and_goes_on_at_the_next_try) {
    Value entry = offer("packs", "base", "fail/base.txt", "one");
    std::string path = "/packs/" + std::string(text(entry, "file")), bytes = served[path];
    served[path][bytes.size() / 2] ^= 1;
    EXPECT_THAT(run(), HasSubstr("failed: ดาวน์โหลด base ไม่สำเร็จ"));
    served.erase(path);
    EXPECT_THAT(run_again(), HasSubstr("failed: ดาวน์โหลด base ไม่สำเร็จ"));
    EXPECT_THAT(asked, ElementsAre(path, path)) << "once more, with a new manifest";
    EXPECT_FALSE(resources().exists("fail/base.txt"));
    served[path] = bytes;
    EXPECT_THAT(run_again(), HasSubstr("ok: "));

    add("packs", {{"id", "bad"}, {"file", "../state.pck"}, {"size", 3}, {"sha256", "x"}});
    EXPECT_THAT(run(), HasSubstr("failed: ดาวน์โหลด bad ไม่สำเร็จ"));
    EXPECT_THAT(asked, ElementsAre());
    for (const char* id : {"huge", "huger", "hugest"}) {
        add("packs", {{"id", id}, {"file", "huge.pck"}, {"size", int64_t(1) << 62}, {"sha256", "x"}});
    }
    EXPECT_THAT(run(), HasSubstr("failed: พื้นที่ในเครื่องไม่พอ — ต้องการอีกประมาณ 25749206"));
    set(manifest, "apk", {{"code", APK_CODE + 1}, {"file", "new.apk"}, {"name", "2.0"}});
    set(manifest, "app_min", APK_CODE + 1);
    EXPECT_THAT(run(), HasSubstr("failed: มีแอปเวอร์ชันใหม่"));
    EXPECT_EQ(updater->apk_url, server.address("https", "/packs/new.apk"));
    set(manifest, "apk", {{"code", APK_CODE + 1}, {"file", "http://velkor.example/new.apk"}});
    run();
    EXPECT_EQ(updater->apk_url, "") << "whoever owns the network could put an app of his own there";
}

// Whatever damaged them: they come again, and the player gets in.
TEST_F(UpdaterTest, damaged_packs_come_again) {
    Value entry = offer("packs", "base", "data/damaged.json", R"({"a":1})");
    std::string file(text(entry, "file"));
    run();
    const std::string whole = *PackFolder().files().read(file);
    std::string no_end = whole, odd_table = whole;
    no_end.back() ^= 1;
    odd_table[whole.find("damaged.json") + 13] ^= 1;
    for (const std::string& damaged : {whole.substr(0, whole.size() / 2), no_end, odd_table, std::string()}) {
        PackFolder().files().write(file, damaged);
        EXPECT_THAT(run(), HasSubstr("ok: "));
        EXPECT_EQ(asked.size(), 1u);
        EXPECT_EQ(PackFolder().files().read(file), whole);
    }
    EXPECT_THAT(run(), HasSubstr("ok: "));
    EXPECT_THAT(asked, ElementsAre());
}

TEST_F(UpdaterTest, a_disk_that_fills_up_costs_no_pack) {
    signal(SIGXFSZ, SIG_IGN);
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    Value old_pack = offer("packs", "base", "disk/base.txt", "one");
    run();
    std::string long_text;
    for (int i = 0; i < 500; ++i) {
        long_text += to_hex(md5(std::to_string(i)));
    }
    // A pack that is shorter than the record of the packs, and a longer one.
    for (const std::string& content : {std::string("two"), long_text}) {
        set(manifest, "packs", List());
        Value new_pack = offer("packs", "base", "disk/base.txt", content);
        for (rlim_t room : {0, 1, 100, 160, 180, 5'000, 100'000}) {
            rlimit full{room, before.rlim_max};
            setrlimit(RLIMIT_FSIZE, &full);
            std::string said = run();
            setrlimit(RLIMIT_FSIZE, &before);
            PackFolder packs;
            const Value& here = packs.is_current(new_pack) ? new_pack : old_pack;
            EXPECT_TRUE(packs.is_current(here)) << room << said;
            EXPECT_EQ(to_hex(sha256(*packs.files().read(text(here, "file")))), text(here, "sha256")) << room;
            EXPECT_EQ(said.starts_with("ok: "), &here == &new_pack) << room << said;
        }
        EXPECT_TRUE(PackFolder().is_current(new_pack));
        old_pack = new_pack;
    }
}

TEST_F(UpdaterTest, asks_before_it_downloads_much) {
    add("packs", {{"id", "large"}, {"file", "large.pck"}, {"size", (20 << 20) + 1}, {"sha256", "x"}});
    EXPECT_EQ(run(), "");
    EXPECT_NEAR(megabytes_asked, 20, 0.01);
    EXPECT_THAT(asked, ElementsAre());
    updater->confirm();
    EXPECT_TRUE(until([&] { return result.has_value(); }));
    EXPECT_FALSE(result->first);
    EXPECT_THAT(asked, ElementsAre("/packs/large.pck", "/packs/large.pck"));
    megabytes_asked = 0;
    EXPECT_THAT(run_again(), HasSubstr("failed: ")) << "he has agreed already";
}

struct LazyPacksTest : UpdaterTest {
    std::vector<bool> answers;
    Life life;

    void fetch(std::string id) {
        life.start([](LazyPacks& lazy, std::string wanted, std::vector<bool>& got) -> Task<> {
            got.push_back(co_await lazy.fetch_lazy(wanted));
        }(updater->lazy, std::move(id), answers));
    }
    bool answered(size_t count) {
        return until([&] { return answers.size() == count; });
    }
};

TEST_F(LazyPacksTest, a_map_comes_once_for_all_who_wait) {
    restart();
    fetch("map_1");
    EXPECT_TRUE(answered(1));
    EXPECT_FALSE(answers.back()) << "before there is a manifest";
    answers.clear();

    Value entry = offer("lazy", "map_1", "lazy/map.glb", "old");
    run_again();
    for (const char* id : {"map_1", "map_1", "map_2"}) {
        fetch(id);
    }
    EXPECT_TRUE(answered(3));
    EXPECT_THAT(answers, UnorderedElementsAre(true, true, false));
    EXPECT_EQ(asked.size(), 1u);
    EXPECT_EQ(resources().read_text("lazy/map.glb"), "old");
    fetch("map_1");
    EXPECT_EQ(answers.size(), 4u) << "at once";
    PackFolder().files().remove(text(entry, "file"));
    fetch("map_1");
    EXPECT_TRUE(answered(5));
    EXPECT_EQ(asked.size(), 2u) << "somebody deleted it";

    set(manifest, "lazy", List());
    offer("lazy", "map_1", "lazy/map.glb", "new");
    run();
    EXPECT_TRUE(PackFolder().empty()) << "the old one is of no use any more";
}

TEST_F(LazyPacksTest, the_one_who_waits_hears_how_far_it_is) {
    std::vector<std::string> lines;
    offer("lazy", "crow_1", "lazy/wolf.glb", std::string(1 << 20, 'w'));
    add("lazy", {{"id", "map_9"}, {"file", "huge.pck"}, {"size", int64_t(1) << 60}, {"sha256", "x"}});
    run();
    updater->lazy.lazy_progress.connect(life, [&](double, const std::string& line) { lines.push_back(line); });
    fetch("crow_1");
    EXPECT_TRUE(answered(1));
    ASSERT_FALSE(lines.empty());
    EXPECT_THAT(lines.back(), HasSubstr("ดาวน์โหลดมอนสเตอร์ 0.0 / 0.0 MB"));
    fetch("map_9");
    EXPECT_TRUE(answered(2));
    EXPECT_EQ(lines.back(), "พื้นที่ในเครื่องไม่พอสำหรับดาวน์โหลด");
    EXPECT_THAT(answers, ElementsAre(true, false));
}

TEST_F(LazyPacksTest, a_table_says_which_pack_has_a_monster) {
    files.write("packaged/data/crowpack.json", R"({"wolf.glb": "crow_1"})");
    resources().add_packaged(std::make_unique<PackagedFolder>(files.path("packaged")));
    EXPECT_EQ(LazyPacks::crow_pack("data/crow/wolf.glb"), "crow_1");
    EXPECT_EQ(LazyPacks::crow_pack("wolf.glb"), "crow_1");
    EXPECT_EQ(LazyPacks::crow_pack("data/crow/hare.glb"), "");
}

TEST_F(UpdaterTest, costumes_wait_until_someone_wants_them) {
    for (const char* id : {"outfit_1", "outfit_2", "bgm"}) {
        offer("packs", id, std::string("queue/") + id, id, false);
    }
    restart();
    updater->queue.set_prefetch(false);
    run_again();
    EXPECT_TRUE(until([&] { return ready.size() == 1; }));
    EXPECT_THAT(ready, ElementsAre("bgm"));
    EXPECT_EQ(updater->queue.pack_status("outfit_2"), "รอคิว");
    run_again();
    updater->queue.want("outfit_2");
    EXPECT_EQ(updater->queue.pack_status("outfit_2"), "กำลังโหลด 0%");
    EXPECT_TRUE(until([&] { return ready.size() == 2; }));
    updater->queue.set_prefetch(true);
    EXPECT_TRUE(until([&] { return ready.size() == 3; }));
    EXPECT_THAT(ready, ElementsAre("bgm", "outfit_2", "outfit_1"));
    EXPECT_EQ(asked.size(), 2u) << "each once, though they were found missing twice";

    offer("packs", "outfit_3", "queue/outfit_3", "3", false);
    updater->queue.want("outfit_3");
    EXPECT_TRUE(until([&] { return ready.size() == 4; })) << "found in a newer manifest";
}

TEST_F(UpdaterTest, background_packs_neither_fill_the_disk_nor_come_wrong_for_ever) {
    add("packs", {{"id", "bgm"}, {"file", "huge.pck"}, {"size", int64_t(1) << 60}, {"sha256", "x"}, {"need", false}});
    Value entry = offer("packs", "outfit_1", "queue/wrong", "1", false);
    std::string path = "/packs/" + std::string(text(entry, "file"));
    served[path][40] ^= 1;
    EXPECT_THAT(run(), HasSubstr("ok: "));
    auto want_for_long = [&] {
        for (double end = now() + 300; now() < end; updater->queue.want("outfit_1")) {
            until([later = now() + 5] { return now() > later; });
        }
    };
    // On a busy machine that time passes before the pack has come.
    for (int tries = 0; asked.size() < 2 && tries < 50; ++tries) {
        want_for_long();
    }
    want_for_long();
    EXPECT_THAT(asked, ElementsAre(path, path));
    served[path][40] ^= 1;
    run_again();
    EXPECT_TRUE(until([&] { return !ready.empty(); })) << "the service mended it";
}

// A record with so many entries, the first of which is `k0`.
std::string table(int size, int first = 0, const char* value = "1") {
    std::string text;
    for (int i = first; i < first + size; ++i) {
        text += format("%s\"k%d\":%s", text.empty() ? "{" : ",", i, value);
    }
    return text + "}";
}

struct LiveTablesTest : UpdaterTest {
    LiveTablesTest() {
        files.write("packaged/data/recipes.json", table(100));
        files.write("packaged/data/npctrade.json", "[1,2]");
        resources().add_packaged(std::make_unique<PackagedFolder>(files.path("packaged")));
        set(manifest, "live_off", false);
    }
};

TEST_F(LiveTablesTest, take_the_place_of_packaged_ones_only_when_they_look_like_them) {
    LiveTables live;
    LiveTables::Table recipes{"recipes", "data/recipes.json"}, hit_points{"crowhp", "data/recipes.json"};
    EXPECT_TRUE(live.converted(recipes, table(50)));
    EXPECT_TRUE(live.converted(recipes, table(90, 10)));
    EXPECT_EQ(live.converted(hit_points, table(50, 0, "[7,8]")), live.converted(hit_points, table(50, 0, "7")));
    for (const std::string& bad : {table(49), table(89, 11), std::string("[]"), std::string("<html>"), std::string()}) {
        EXPECT_FALSE(live.converted(recipes, bad)) << bad;
    }
    EXPECT_FALSE(live.converted({"new", "data/new.json"}, "{}")) << "not a table of this app";
}

TEST_F(LiveTablesTest, are_there_after_the_start_and_without_a_network_too) {
    offer("packs", "base", "live/base.txt", "one");
    served["/assets/npctrade.json"] = "{}";
    EXPECT_EQ(run(), "ok: ข้อมูลเกมล่าสุดแล้ว (เวอร์ชัน 7)");
    served["/assets/recipes.json"] = table(60);
    EXPECT_EQ(run(), "ok: ข้อมูลเกมล่าสุดแล้ว (เวอร์ชัน 7 · ข้อมูลสด 1)");
    EXPECT_EQ(resources().read_text("data/recipes.json"), table(60));
    run_again();
    EXPECT_THAT(asked, ElementsAre()) << "once in a run of the app";

    user_files().write("live/recipes.json", "{\"k0\":");
    EXPECT_THAT(run(), HasSubstr("ข้อมูลสด 1")) << "a copy that was damaged here comes again";

    served["/files/app/manifest.json"] = "";
    run();
    EXPECT_EQ(updater->live.count(), 1);
    updater->live.mount({}, 8);
    LiveTables later;
    later.mount({}, 8);
    EXPECT_EQ(later.count(), 0) << "the packs are newer";

    PackWriter pack(user_files().path("live/live.pck"));
    pack.add("data/recipes.json", table(60));
    pack.add("data/maps.json", "{}");
    EXPECT_TRUE(pack.finish());
    later.mount({}, 7);
    EXPECT_EQ(later.count(), 0) << "it would replace what isn't its own";
}

// Before anyone asks for `boot()`, which keeps its rules.
[[maybe_unused]] const int PRACTICE = setenv("VK_PRACTICE", "1", 1);

struct CodeUpdateTest : UpdaterTest {
    void offer_code(std::string_view text, bool well_signed = true, int64_t cv = BUILTIN_CV + 1) {
        code = write_json(code_facts({{"cv", cv}}));
        Value entry = offer("unused", "code", "code.txt", text);
        PrivateKey key(*Folder(TEST_DATA "/../../tools/pack").read("practice_key.pem"));
        std::string signature = key.sign(sha256(well_signed ? served["/packs/" + file_of(entry)] : "another"));
        // Some always give their packs the same name.
        served["/packs/code.pck"] = served["/packs/" + file_of(entry)];
        set(entry.get_object(), "file", "code.pck");
        set(entry.get_object(), "sig", Value(std::string_view(to_base64(signature))));
        set(entry.get_object(), "cv", cv);
        set(manifest, "code", entry);
    }
    static std::string file_of(const Value& entry) { return std::string(text(entry, "file")); }
    static std::vector<std::string> packs() {
        std::vector<std::string> names = user_files().list("code");
        std::erase_if(names, [](const std::string& name) { return name.ends_with(".json"); });
        return names;
    }
};

TEST_F(CodeUpdateTest, new_code_waits_for_the_next_start) {
    offer_code("one");
    EXPECT_THAT(run(), HasSubstr("ok: "));
    EXPECT_TRUE(updater->code_restart);
    EXPECT_EQ(boot().check(at(boot().state(), "pending")), "");
    run();
    EXPECT_TRUE(updater->code_restart);
    EXPECT_THAT(asked, ElementsAre()) << "it is here already";

    offer_code("two", false);
    EXPECT_THAT(run(), HasSubstr("ok: "));
    EXPECT_FALSE(updater->code_restart);
    EXPECT_EQ(boot().status, "rejected:signature");
    EXPECT_EQ(boot().check(at(boot().state(), "pending")), "") << "the good one is as it was";
    run();
    EXPECT_THAT(asked, ElementsAre()) << "never again";
    offer_code("two");
    run();
    EXPECT_TRUE(updater->code_restart) << "only the signature was wrong";

    offer_code("three");
    run();
    EXPECT_TRUE(updater->code_restart);
    EXPECT_THAT(packs(), ElementsAre("code.pck"));

    offer_code("four");
    served["/packs/code.pck"].back() ^= 1;
    EXPECT_THAT(run(), HasSubstr("ok: "));
    EXPECT_EQ(boot().status, "rejected:download");
    EXPECT_EQ(boot().check(at(boot().state(), "pending")), "");

    set(manifest, "code_off", true);
    run();
    EXPECT_FALSE(updater->code_restart);
    EXPECT_EQ(text(boot().state(), "cleared"), "off");
    EXPECT_THAT(packs(), ElementsAre());
}

TEST_F(CodeUpdateTest, a_slow_server_holds_up_no_start) {
    offer_code("slow");
    unanswered = "/packs/code.pck";
    double began = now();
    EXPECT_THAT(run(), HasSubstr("ok: "));
    EXPECT_LT(now() - began, 40);
    EXPECT_FALSE(updater->code_restart);
    unanswered.clear();
    EXPECT_TRUE(until([&] { return !at(boot().state(), "pending").is_null(); })) << "it comes while one plays";
}

TEST_F(CodeUpdateTest, the_service_takes_back_a_release_by_naming_an_older_one) {
    offer_code("new", true, BUILTIN_CV + 3);
    run();
    boot().save_state({{"active", at(boot().state(), "pending")}});
    offer_code("old", true, BUILTIN_CV + 2);
    std::string old = std::exchange(served["/packs/code.pck"], "");
    run();
    EXPECT_TRUE(at(boot().state(), "active").is_null()) << "also before the other is here";
    served["/packs/code.pck"] = old;
    run();
    EXPECT_EQ(integer(at(boot().state(), "pending"), "cv"), BUILTIN_CV + 2);

    // Old code with an old signature doesn't become new by being called so.
    Record code = as_record(at(manifest, "code"));
    set(code, "cv", BUILTIN_CV + 4);
    set(manifest, "code", code);
    boot().save_state({});
    run();
    EXPECT_FALSE(updater->code_restart);
    EXPECT_EQ(boot().status, "rejected:release");
}

TEST_F(CodeUpdateTest, a_disk_that_fills_up_costs_no_code) {
    signal(SIGXFSZ, SIG_IGN);
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    offer_code("one");
    run();
    offer_code("two");
    for (rlim_t room : {0, 1, 200, 500, 700, 900, 1'500, 100'000}) {
        rlimit full{room, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
        run();
        setrlimit(RLIMIT_FSIZE, &before);
        EXPECT_EQ(boot().check(at(boot().state(), "pending")), "") << room;
    }
    EXPECT_EQ(text(at(boot().state(), "pending"), "sha256"), text(at(manifest, "code"), "sha256"));
}

}  // namespace
}  // namespace velkor
