// Services that the game servers have switched off: what they would be, and whether anything was heard of them yet.
#include "engine/base/text.h"
#include "play/events/event_card.h"
#include "play/events/event_window.h"
#include "service/replies.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"

#include <array>

namespace velkor {
namespace {

struct Service {
    std::string_view name, heading, packets;  // whose names contain that
    std::string_view title, about;
    std::array<std::string_view, 3> points;
};

constexpr Service LOTTO{
    "off_lotto",
    "🎱 ล็อตโต้",
    "LOTTO",
    "ล็อตโต้ (Lotto System)",
    "ระบบล็อตโต้ของ Velkor ปิดอยู่ในไฟล์ตั้งค่าเซิร์ฟเวอร์ (LottoSystem = false) จึงยังไม่มีงวดให้ซื้อทั้งบน PC และเว็บ",
    {"ซื้อเลขได้งวดละหลายใบ เลือกเองหรือสุ่ม", "ประกาศผลตามรอบเวลาที่ตั้งไว้ เงินรางวัลสะสมทบงวดถัดไป", "รางวัลส่งเข้าจดหมาย"}};
constexpr Service MINI_GAMES{"off_mini",
                             "🎲 มินิเกม",
                             "MINIGAME",
                             "มินิเกม คู่-คี่ / Texas Hold'em",
                             "มินิเกมคู่-คี่เปิดผ่าน NPC เฉพาะ ซึ่งยังไม่มี NPC ตัวไหนในเซิร์ฟเวอร์เปิดให้เล่น และ Texas Hold'em ปิดอยู่ "
                             "(MiniGameTexasHoldem = false) ทั้งบน PC และเว็บ",
                             {"คู่-คี่: ทายผลลูกเต๋า ชนะต่อเนื่องเพื่อเพิ่มรางวัล", "Texas Hold'em: โป๊กเกอร์ด้วยชิป"}};

template <const Service& SERVICE>
class ServiceInfo final : public GameWindow {
public:
    explicit ServiceInfo(GameHost& game) : _game(game) {
        game.dispatcher.watch(_life, "sys", [this](const Value& packet) { count(text(packet, "name")); });
    }

    std::string_view name() const override { return SERVICE.name; }
    Heading heading() const override { return {std::string(SERVICE.heading)}; }

    void opened() override { _game.part<Relayed>().ask_again(); }

    void build(Column& body) override {
        Column& all = add_scroll_body(body);
        Badge badge = _heard > 0 ? Badge{"เซิร์ฟเวอร์ส่งข้อมูลมา", UiKit::GOLD} : Badge{"ปิดที่เซิร์ฟเวอร์", UiKit::DIM};
        Column& card = add_event_card(all, badge, std::string(SERVICE.title), std::string(SERVICE.about));
        for (std::string_view point : SERVICE.points) {
            if (!point.empty()) {
                add_text(card, "• " + std::string(point));
            }
        }
        add_text(all, format("เมื่อทีมงานเปิดระบบ หน้าต่างนี้จะบอกสถานะอัตโนมัติ (ได้รับข้อมูลจากเซิร์ฟเวอร์ %d ครั้ง)", _heard),
                 Sizes::NOTE, UiKit::DIM);
    }

private:
    void count(std::string_view packet) {
        if (contains(packet, SERVICE.packets)) {
            ++_heard;
        }
    }

    GameHost& _game;
    int _heard = 0;
    Life _life;
};

const WindowEntry<ServiceInfo<LOTTO>> LOTTO_ENTRY{"LOTTO"};
const WindowEntry<ServiceInfo<MINI_GAMES>> MINI_ENTRY{"MINI"};

}  // namespace
}  // namespace velkor
