#include "play/activity/rank_window.h"

#include "core/own_character.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "items/pc_classes.h"
#include "play/company/about_player.h"
#include "service/net.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"

#include <algorithm>
#include <set>

namespace velkor {
namespace {

const WindowEntry<RankWindow> RANK{"RANK"};

constexpr size_t SHOWN = 100;
constexpr double FRESH = 60;  // seconds
constexpr std::string_view AGAIN = "again";

// A class has one bit for men and one for women.
struct ClassTab {
    std::string_view key;
    uint32_t bits;
    std::string_view label;
};
constexpr ClassTab CLASSES[] = {
    {"fighter", 1 | 64, "หมัด"},      {"arms", 2 | 128, "ดาบ"},
    {"archer", 256 | 4, "ธนู"},       {"spirit", 512 | 8, "พลังจิต"},
    {"extreme", 16 | 32, "เอ็กซ์ตรีม"}, {"sci", 1024 | 2048, "นักวิทย์"},
    {"asn", 4096 | 8192, "นินจา"},    {"trick", 16384 | 32768, "นักมายากล"},
};

constexpr std::array MEDALS{"#ffd24a"_color, "#d7dde6"_color, "#e09a5a"_color};

std::vector<FormTab> tabs() {
    std::vector<FormTab> all{{"lv", "เลเวล"}, {"pk", "PK"}, {"rich", "รวยที่สุด"}};
    for (const ClassTab& one : CLASSES) {
        all.push_back({std::string(one.key), std::string(one.label)});
    }
    all.push_back({std::string(AGAIN), "⟳"});
    return all;
}

std::string_view or_dash(std::string_view text) { return text.empty() ? "-" : text; }

std::string school_tag(int64_t school) {
    constexpr int64_t SCHOOLS = 3;
    return school >= 0 && school < SCHOOLS ? short_school_name(school) : "";
}

StyleBox row_box(bool own, int place) {
    if (own) {
        return UiKit::flat("#16303a"_color, UiKit::GOLD, 1, Sizes::ROUND);
    }
    if (place < int(MEDALS.size())) {
        StyleBox box = UiKit::flat("#2a2410"_color, {0, 0, 0, 0}, 0, Sizes::ROUND);
        box.set_border(MEDALS[size_t(place)], 1);  // gold is gold in every theme
        return box;
    }
    return UiKit::flat("#232323"_color, "#333333"_color, 1, Sizes::ROUND);
}

}  // namespace

RankWindow::RankWindow(GameHost& game) : _game(game) { game.dispatcher.on(_life, "rankRow", this, &RankWindow::take); }

void RankWindow::opened() {
    if (_rows.empty() || now() - _asked >= FRESH) {
        ask();
    }
}

void RankWindow::ask() {
    _rows.clear();
    _loading = true;
    _asked = now();
    net().send({{"c", "rankings"}});
    _game.winl.soon(*this);
}

void RankWindow::take(const Value& m) {
    constexpr int64_t OVER = 0, ROW = 1, BEGINS = 2;
    switch (integer(m, "fb", ROW)) {
        case BEGINS:
            _rows.clear();
            _loading = true;
            break;
        case OVER:
            _loading = false;
            _game.winl.soon(*this);
            break;
        default:
            if (at(m, "r").is_object()) {
                _rows.push_back(Ranked::from(at(m, "r")));
            }
    }
}

RankWindow::Ranked RankWindow::Ranked::from(const Value& r) {
    int64_t number = integer(r, "cls", -1);
    return {.cha = integer(r, "cha"),
            .name = std::string(text(r, "name")),
            .level = integer(r, "lv"),
            .school = integer(r, "school", -1),
            .cls = number >= 0 && number < CLASS_COUNT ? 1u << number : 0,
            .online = truth(r, "online"),
            .by_level = truth(r, "level"),
            .by_kills = truth(r, "pk"),
            .by_money = truth(r, "rich"),
            .kills = integer(r, "kills"),
            .deaths = integer(r, "deaths"),
            .money = as_integer(real(r, "money"))};
}

// ---- who stands in the list that shows

std::vector<RankWindow::Ranked> RankWindow::listed() const {
    std::vector<const Ranked*> found;
    auto take_if = [&](auto&& belongs, auto&& place) {
        for (const Ranked& one : _rows) {
            if (belongs(one)) {
                found.push_back(&one);
            }
        }
        // Equal ones stand as they came.
        std::ranges::sort(found, {}, [&](const Ranked* one) { return std::pair(place(*one), one); });
    };
    auto level = [](const Ranked& one) { return std::pair(-one.level, one.cha); };
    if (_tab == "lv") {
        take_if([](const Ranked& one) { return one.by_level; }, level);
    } else if (_tab == "pk") {
        take_if([](const Ranked& one) { return one.by_kills; },
                [](const Ranked& one) { return std::pair(-one.kills, one.deaths); });
    } else if (_tab == "rich") {
        take_if([](const Ranked& one) { return one.by_money; }, [](const Ranked& one) { return -one.money; });
    } else {
        // Who is in several lists came several times.
        uint32_t bits = std::ranges::find(CLASSES, _tab, &ClassTab::key)->bits;
        std::set<int64_t> seen;
        take_if([&](const Ranked& one) { return (one.cls & bits) && seen.insert(one.cha).second; }, level);
    }
    std::vector<Ranked> first;
    for (const Ranked* one : found) {
        if (first.size() < SHOWN) {
            first.push_back(*one);
        }
    }
    return first;
}

std::string RankWindow::value_of(const Ranked& one) const {
    return _tab == "pk"     ? format("%d / %d", one.kills, one.deaths)
           : _tab == "rich" ? with_commas(one.money)
                            : format("Lv.%d", one.level);
}

// ---- how it looks

void RankWindow::build(Column& body) {
    constexpr float ROW_HEIGHT = 46;
    add_tabs(body, tabs(), _tab, [this](const std::string& key) {
        if (key == AGAIN) {
            return ask();
        }
        _tab = key;
        _game.winl.redraw();
    });
    Column& list = add_scroll_body(body);
    std::vector<Ranked> rows = listed();
    if (rows.empty()) {
        return add_nothing(list, _loading ? "กำลังโหลด…" : "ไม่มีข้อมูล");
    }
    auto count = int(rows.size());
    add_long_list(list, "ranks", count, ROW_HEIGHT,
                  [this, rows = std::move(rows)](Column& to, int i) { add_row(to, rows[size_t(i)], i); });
    add_text(list, "ไม่นับตัวละครทีมงาน · ข้อมูลจากเซิร์ฟเวอร์ (เหมือนหน้าต่างอันดับ F7 ในตัว PC)", Sizes::LEAST, UiKit::DIM);
}

void RankWindow::add_row(Column& to, const Ranked& one, int place) const {
    constexpr float PLACE_WIDTH = 34, LARGE = 20;
    bool medal = place < int(MEDALS.size());
    StyleBox box = row_box(one.name == _game.own_character.name(), place);
    box.margins = {10, 2, 12, 2};
    auto& panel = to.add<Panel>(box);
    panel.set_share(1);
    auto& row = panel.add<Row>(8);

    Color ink = medal ? MEDALS[size_t(place)] : UiKit::DIM;
    auto& number = row.add(UiKit::label(std::to_string(place + 1), medal ? LARGE : Sizes::TEXT, ink, true));
    number.set_least_size({PLACE_WIDTH, 0});
    number.set_align(TextAlign::CENTRE);

    auto& texts = row.add<Column>(-2);
    texts.set_share(1);
    texts.set_fit(Fit::FILL, Fit::CENTRE);
    texts.add(UiKit::label((one.online ? "● " : "") + one.name, Sizes::TEXT, {1, 1, 1}, true))
        .set_overflow(Overflow::ELLIPSIS);
    std::string about = format("%s · %s", or_dash(school_tag(one.school)), or_dash(cls_th(one.cls)));
    texts.add(UiKit::label(std::move(about), Sizes::LEAST, UiKit::DIM));

    row.add(UiKit::label(value_of(one), Sizes::TITLE, medal ? UiKit::GOLD : UiKit::INK, true));
}

}  // namespace velkor
