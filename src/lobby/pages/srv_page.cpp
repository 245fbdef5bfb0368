#include "lobby/pages/srv_page.h"

#include "engine/base/text.h"
#include "engine/ui/scroll.h"
#include "engine/ui/ui.h"
#include "lobby/pages/lobby_paint.h"
#include "lobby/pages/lobby_text.h"
#include "style/vk_theme.h"

#include <algorithm>
#include <array>

namespace velkor {
namespace {

struct LoadLook {
    std::string_view name;
    Color color;
};
// By Load.
constexpr std::array LOADS{LoadLook{"ว่าง", "#98e08a"_color}, LoadLook{"ปานกลาง", "#ffd75e"_color},
                           LoadLook{"หนาแน่น", "#ff9466"_color}, LoadLook{"Full", "#ff6f6f"_color}};

// Some texts have no place for the number.
std::string name_of(const Channel& channel) {
    std::string text = lobby_text("SERVER_CHANNEL", 0, "Channel"), number = std::to_string(channel.n);
    return contains(text, "%d") ? replaced(text, "%d", number) : number + " " + text;
}

}  // namespace

// A channel to choose: its name, whether players fight each other there, and how full it is.
class SrvPage::ChannelCard final : public Button {
public:
    ChannelCard(const Channel& channel, bool selected, bool current)
        : Button(name_of(channel)), _channel(channel), _selected(selected), _current(current) {
        set_look(ButtonLook(StyleBox{}));
        set_least_size({0, 50});
        set_share(1);
    }

protected:
    float inner_width() override { return 0; }

    void draw(Canvas& canvas) override {
        Rect rect{0, 0, size().x, size().y};
        paint_lobby(canvas, rect, _selected ? "row_on" : "row");
        auto load = size_t(_channel.load());
        Color color = LOADS[load].color;
        const Font& font = *default_font();
        canvas.disc({17, 19}, 4, color);
        canvas.box({.radius = 4, .shadow = color.faded(0.5f), .shadow_size = 5}, {13, 15, 8, 8});
        float end = 30 + write(canvas, 30, text(), 13.5f, {.color = VkTheme::t().ink, .bold = true});
        if (_channel.pk) {
            end += 6 + write(canvas, end + 6, lobby_text("SERVER_PK", 0, "[TH]"), 11, {.color = "#ff8a7a"_color});
        }
        if (_current) {
            write(canvas, end + 8, "อยู่ที่นี่", 10, {.color = VkTheme::t().acc});
        }
        std::string state = lobby_text("SERVER_STATE", load, LOADS[load].name);
        canvas.text(font, 11, state, {0, 23.5f}, {.color = color}, TextAlign::RIGHT, rect.w - 14);

        Rect bar{14, 35, rect.w - 28, 5};
        paint_lobby(canvas, bar, "hollow");
        bar.w *= std::clamp(float(_channel.ratio()), 0.04f, 1.f);
        canvas.box({.fill = color, .radius = 2.5f}, bar);
    }

private:
    // On the upper line; gives the width.
    static float write(Canvas& canvas, float x, std::string_view words, float size, const TextPaint& paint) {
        const Font& font = *default_font();
        canvas.text(font, size, words, {x, 24}, paint);
        return measure(font, words, size).x;
    }

    Channel _channel;
    bool _selected, _current;
};

SrvPage::SrvPage() : PcPage("srv") {
    hit("SELECT_SERVER_QUIT", [this] { server_quit(); });
    hit("SELECT_CHANNEL_CONNECT", [this] { connect(); });
    if (std::optional<Place> room = box("SELECT_SERVER_LIST_CHANNEL")) {
        auto& list = add_extra<ScrollArea>(*room);
        list.name = "channels";
        auto& inner = list.add<Padding>(6.f);
        _cards = &inner.add<Grid>(2, 8.f);
    }
}

void SrvPage::set_channels(const List& channels, int64_t current, int64_t group, bool picking, int64_t wanted) {
    _channels = ChannelList(channels);
    if (group >= 0) {
        _group = group;
    } else if (!_channels.all().empty() && _channels.all().front().group >= 0) {
        _group = _channels.all().front().group;
    }
    _current = picking ? -1 : current >= 0 ? current : _current;
    if (!picking && _current >= 0) {
        _selected = _current;
    } else {
        const Channel* best = _channels.best(wanted);
        _selected = best ? best->n : -1;
    }
    paint();
}

std::string SrvPage::srv_name() const {
    return lobby_text("SERVER_NAME", size_t(std::max<int64_t>(0, _group)), "Velkor");
}

std::string SrvPage::ch_name(const Channel& channel) {
    std::string name = name_of(channel);
    return channel.pk ? name + lobby_text("SERVER_PK", 0, "[TH]") : name;
}

void SrvPage::paint() {
    set_text("SELECT_SERVER_LIST", srv_name());
    if (!_cards) {
        return;
    }
    _cards->free_children();
    for (const Channel& channel : _channels.all()) {
        auto& card = _cards->add<ChannelCard>(channel, channel.n == _selected, channel.n == _current);
        card.pressed.connect([this, n = channel.n] { tap(n); });
    }
}

void SrvPage::tap(int64_t channel) {
    bool twice = channel == _selected && Ui::main().taps_twice();
    if (std::exchange(_selected, channel) != channel) {
        said("", {});
    }
    paint();
    if (twice) {
        connect();
    }
}

void SrvPage::connect() {
    const Channel* channel = _channels.find(_selected);
    if (!channel) {
        said(_channels.all().empty() ? "ยังไม่มีแชนแนลเปิด ลองใหม่ภายหลัง" : "เลือกแชนแนลก่อน", "#ff8080"_color);
        return;
    }
    if (channel->load() == Load::FULL) {
        said("เซิร์ฟเวอร์เต็ม", "#ff8080"_color);
        return;
    }
    said(lobby_text("WAITSERVER_MESSAGE", 0, "กรุณารอสักครู่"), "#ffff80"_color);
    pick_req(channel->n);
}

}  // namespace velkor
