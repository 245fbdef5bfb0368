/*
 * Asks the service for other ways to sign in and for a community link, and builds rows of buttons
 * from the answer. load_social() starts ask(), which tries again after failures and hands a good
 * answer to build(); that one clears the rows, fills them and fires changed. Having no rows means
 * having nothing to show: the card isn't painted, and load_social() may ask again. A provider's
 * button only fires picked, while the community button opens its address itself.
 */
#include "lobby/pages/social_panel.h"

#include "engine/base/text.h"
#include "engine/ui/label.h"
#include "lobby/pages/lobby_paint.h"
#include "lobby/pages/lobby_sprite.h"
#include "service/service.h"
#include "style/fit_text.h"
#include "style/ui_kit.h"
#include "updates/store_rules.h"

#include <array>

namespace velkor {
namespace {

constexpr int MOST_TRIES = 5;
constexpr float BUTTON_HEIGHT = 36;

struct Provider {
    std::string_view key, label, sign;
    Color fill, edge, ink;
};
constexpr std::array PROVIDERS{
    Provider{"google", "Google", "google.svg", "#ffffff"_color, "#d9dce3"_color, "#3c4043"_color},
    Provider{"facebook", "Facebook", "facebook.svg", "#1877f2"_color, "#5a9df6"_color, "#ffffff"_color},
};
constexpr Color COMMUNITY = "#5865f2"_color;

// Null for a key that isn't in the table, which makes add_providers() skip the entry. Otherwise it
// points into the constant table and stays good.
const Provider* find_provider(const Value& entry) {
    auto found = std::ranges::find(PROVIDERS, text(entry, "key"), &Provider::key);
    return found == PROVIDERS.end() ? nullptr : &*found;
}

std::string in_one_line(std::string_view text) { return trimmed(replaced(text, "\n", " ")); }

SharedLook<ButtonLook> brand_look(Color fill, Color edge, Color ink) {
    StyleBox box{.margins = {10, 4, 10, 4}};
    box.fill = fill;
    box.set_border(edge, 1);
    box.radius = 9;
    ButtonLook look(box, ink);
    look.pressed.box.fill = fill.darkened(0.15f);
    return look;
}

// How many are there now, or else what the service says.
std::string community_line(const Value& community) {
    // With 1234 online and no members only the first half is shown. With nobody online it is the
    // service's own "sub" text, even if members are known.
    int64_t online = integer(community, "online"), members = integer(community, "members");
    if (online <= 0) {
        return in_one_line(text(community, "sub"));
    }
    std::string line = "● ออนไลน์ " + with_commas(online);
    return members > 0 ? line + " · สมาชิก " + with_commas(members) : line;
}

}  // namespace

SocialPanel::SocialPanel() : _rows(&add<Column>(6.f)) {
    set_margins({12, 7, 12, 10});
    set_fit(Fit::FILL, Fit::START);
}

void SocialPanel::draw(Canvas& canvas) {
    if (!empty()) {
        paint_lobby(canvas, {0, 0, size().x, size().y}, "card");
    }
}

void SocialPanel::load_social() {
    if (empty()) {
        // An earlier ask() may still be waiting between two tries, hence the cut before a new
        // start.
        _asking.cut();
        _asking.start(ask());
    }
}

Task<> SocialPanel::ask() {
    // Looked at again after each wait, because build() is public and may have filled the rows
    // meanwhile.
    while (empty()) {
        _request.cancel();
        _request.time_limit = 8;
        HttpAnswer answer = co_await _request.get(game_address("/play-api/social"), {{"User-Agent", user_agent()}});
        if (answer.ok()) {
            // A good status ends the asking even if the body can't be parsed; build() then gets
            // null.
            build(parse_json(answer.body).value_or(nullptr));
            co_return;
        }
        // Counted from zero, failures 1 to 5 are followed by waits of 4, 8, 12, 16 and 20 seconds,
        // and the sixth ends the task.
        if (++_failures > MOST_TRIES) {
            co_return;
        }
        co_await seconds(4.0 * _failures);
    }
}

void SocialPanel::build(const Value& answer) {
    _rows->free_children();
    if (truth(answer, "ok")) {
        add_providers(list(answer, "providers"));
        add_community(at(answer, "discord"));
    }
    redraw();
    // Fires for an answer without any buttons as well, so listeners have to look at empty() to
    // learn what came of it.
    changed();
}

void SocialPanel::add_providers(const List& providers) {
    Row* row = nullptr;
    for (const Value& entry : providers) {
        const Provider* provider = find_provider(entry);
        if (!provider) {
            continue;
        }
        // The divider and the row wait for the first known provider; otherwise the heading could
        // stand over nothing.
        if (!row) {
            add_divider("หรือเข้าสู่ระบบด้วย");
            row = &_rows->add<Row>(8.f);
        }
        // A label from the service goes before the one in the table.
        auto& button = row->add<Button>(std::string(text(entry, "label", provider->label)), 13.f);
        button.set_look(brand_look(provider->fill, provider->edge, provider->ink));
        button.set_icon(lobby_svg(provider->sign, {48, 48}), {18, 18}, 8);
        button.set_overflow(Overflow::ELLIPSIS);
        button.set_least_size({0, BUTTON_HEIGHT});
        button.set_share(1);
        // The button keeps its own string, since picked takes a std::string and the table holds
        // only views.
        button.pressed.connect([this, key = std::string(provider->key)] { picked(key); });
    }
}

// With a line on either side.
void SocialPanel::add_divider(const char* words) {
    auto& divider = _rows->add<Row>(8.f);
    auto add_line = [&divider] {
        auto& line = divider.add<LobbySprite>("line");
        line.set_least_size({0, 1});
        line.set_share(1);
        line.set_fit(Fit::FILL, Fit::CENTRE);
    };
    add_line();
    divider.add(UiKit::label(words, 10, UiKit::DIM));
    add_line();
}

void SocialPanel::add_community(const Value& community) {
    std::string url(text(community, "url"));
    // A missing address fails this test too, and then there is no button at all.
    if (!url.starts_with("https://")) {
        return;
    }
    auto& button = _rows->add<Button>();
    button.set_look(brand_look(COMMUNITY, COMMUNITY.lightened(0.3f), "#ffffff"_color));
    button.set_least_size({0, BUTTON_HEIGHT + 4});
    button.pressed.connect([url] { open_url(url); });
    auto& row = button.add<Row>(10);
    row.add<LobbySprite>("discord.svg").set_least_size({22, 22});
    auto& texts = row.add<Column>(-2);
    texts.set_share(1);
    texts.set_fit(Fit::FILL, Fit::CENTRE);
    std::string title = in_one_line(text(community, "label")), line = community_line(community);
    auto add_line = [&texts](std::string words, float size, Color color) {
        auto& label = texts.add<FitText>(std::move(words), size);
        label.set_color(color);
        // Keeps 1.5 times the font size as the least height: 18 units for the title at 12.
        label.set_least_size({0, size * 1.5f});
    };
    add_line(title.empty() ? "เข้าร่วม Discord" : title, 12, {});
    if (!line.empty()) {
        add_line(line, 9.5f, "#dfe3ff"_color);
    }
    row.add<Label>("›", 18.f);
}

}  // namespace velkor
