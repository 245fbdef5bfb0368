#include "app_core/updates/updates.h"

#include "engine/base/bytes.h"
#include "engine/crypto/digest.h"
#include "engine/files/json_files.h"
#include "engine/files/pack_writer.h"
#include "player.h"

namespace velkor {
namespace {

struct UpdatesTest : Player {
    Folder release{gateway.folder.path("release")};

    // More than is downloaded without a question.
    void publish() {
        PackWriter pack(release.path("new.pck"), PackWriter::Packing::STORED);
        pack.add("flows/new.txt", std::string(21 << 20, 'x'));
        pack.finish();
        std::string bytes = *release.read("new.pck");
        Value entry{{"id", "new"}, {"file", "new.pck"}, {"size", bytes.size()}, {"sha256", to_hex(sha256(bytes))}};
        write_json_file(release, "manifest.json", {{"content", 31}, {"packs", {entry}}});
    }
};

TEST_F(UpdatesTest, a_player_downloads_what_is_new_and_signs_in) {
    publish();
    gateway.trouble.cut = "/files/app/manifest.json";
    app->updates.run();
    play([](UpdatesTest& t) -> Task<> {
        co_await t.hand.see("เชื่อมต่อเซิร์ฟเวอร์อัปเดตไม่ได้");
        t.gateway.trouble = {};
        co_await t.hand.press("ลองใหม่");
        co_await t.hand.see("ต้องดาวน์โหลดข้อมูลเกม 21 MB");
        co_await t.hand.press("ดาวน์โหลด");
        co_await t.wait_for(Screen::LOGIN);
        std::string status = t.app->screens.status();
        EXPECT_TRUE(status.starts_with("ข้อมูลเกมล่าสุดแล้ว (เวอร์ชัน 31)\n")) << status;
        EXPECT_NE(status.find("ข้อมูล v31\nตรวจระบบ: กองเงิน ✓ · บอร์ด ✓"), std::string::npos) << status;
        EXPECT_TRUE(resources().exists("flows/new.txt"));
        co_await t.sign_in("lom");
        co_await t.wait_for(Screen::SRV);
    }(*this));
}

}  // namespace
}  // namespace velkor
