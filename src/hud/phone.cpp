#include "hud/phone.h"

#include "engine/os/device.h"
#include "engine/ui/ui.h"
#include "style/round_btn.h"

#include <algorithm>
#include <array>
#include <ranges>
#include <string_view>

namespace velkor {
namespace {

// Pixels that a notch takes on the left and on the right.
struct Insets {
    float left = 0, right = 0;
};

Insets insets(float screen_width) {
    constexpr float MOST = 0.08f;
    float window = Ui::main().root().size().x;
    Rect safe = Device::main().safe_area();
    if (!Device::main().is_phone() || window <= 0 || safe.w <= 0 || safe.w >= window) {
        return {};
    }
    auto limited = [&](float pixels) { return std::clamp(pixels * screen_width / window, 0.f, MOST * screen_width); };
    return {limited(safe.x), limited(window - safe.right())};
}

// So many units from top to bottom that buttons have the size of a thumb.
float wanted_height() {
    constexpr float OTHERWISE = 412, LEAST = 320, MOST = 600;
    Device& device = Device::main();
    float density = device.is_phone() ? device.density() : 0;
    return std::clamp(density > 0 ? device.screen_size().y * 160 / density : OTHERWISE, LEAST, MOST);
}

// Between a point and what is seen of a button, zero inside.
float distance_to(const Control& button, Vec2 point) {
    Rect rect = button.screen_rect();
    if (dynamic_cast<const RoundBtn*>(&button)) {
        return std::max(0.f, distance(rect.centre(), point) - rect.w / 2);
    }
    Vec2 nearest{std::clamp(point.x, rect.x, rect.right()), std::clamp(point.y, rect.y, rect.bottom())};
    return distance(point, nearest);
}

}  // namespace

Phone::Phone()
    : target(add<TargetBox>(*this)),
      status(add<StatusPanel>(*this)),
      minimap(add<MinimapFrame>(*this)),
      mini_chat(add<MiniChat>(*this, _chat)),
      top(add<TopMenu>(*this)),
      wheel(add<SkillWheel>(*this)),
      potions(add<PotionSlots>(*this)),
      toggles(add<SideToggles>(*this)),
      stick(add<WalkStick>(*this)),
      quests(add<QuestHelper>(*this)),
      party(add<PartyRows>(*this)),
      sheet(add<ChatSheet>(*this, _chat)),
      editor(add<HudEditor>(*this, _layout,
                            std::vector<HudEditor::Group>{{"ปุ่มโจมตี / สกิล", &wheel, true},
                                                          {"ปุ่มยา / ช่องด่วน", &potions, true},
                                                          {"ปุ่มเป้า / เก็บ / วิ่ง", &toggles, true},
                                                          {"จอยเดิน", &stick, true},
                                                          {"เมนูด้านบน", &top, false, true},
                                                          {"แถบสถานะ HP/MP", &status},
                                                          {"แผนที่ย่อ", &minimap},
                                                          {"กล่องแชท", &mini_chat}})),
      _parts{&target,  &status, &minimap, &mini_chat, &top,   &wheel, &potions,
             &toggles, &stick,  &quests,  &party,     &sheet, &editor} {
    set_pointer_mode(PointerMode::IGNORE);
    set_blank(true);
    set_pivot({0, 0});
    set_updating(true);
    editor.placed.connect(life, [this] { choose_hand(); });
    quests.built.connect(life, [this](Control& strip) {
        constexpr float DOWN = 70;
        edge.add(UpperEdge::QUESTS, strip, [](Vec2 screen, Vec2 size) { return Vec2{(screen.x - size.x) / 2, DOWN}; });
    });
    party.ends_at.connect(life, [this](float y) { mini_chat.stand_below(y); });
}

void Phone::setup() {
    _layout.load();
    Ui::main().resized.connect(life, [this](Vec2) { rebuild(); });
    rebuild();
}

void Phone::rebuild() {
    fit();
    for (HudPart* part : _parts) {
        part->build_anew();
    }
    editor.place_groups();
    arrange_edge();
}

void Phone::choose_hand() {
    bool left = wheel.area().centre().x < css.x / 2;
    if (std::exchange(left_handed, left) == left) {
        return;
    }
    for (HudPart* part : std::initializer_list<HudPart*>{&wheel, &toggles, &party, &mini_chat}) {
        part->build_anew();
    }
    editor.place_groups();
}

void Phone::fit() {
    constexpr float LEAST_WIDTH = 760;
    Vec2 screen = Ui::main().root().size();
    auto [left, right] = insets(screen.x);
    float width = screen.x - left - right;
    k = std::max(std::min(screen.y / wanted_height(), width / LEAST_WIDTH), 0.01f);
    css = {width / k, screen.y / k};
    set_scale(k);
    set_rect({left, 0, css.x, css.y});
}

// ---- what stands along the upper edge

std::vector<Rect> Phone::areas(std::initializer_list<const HudPart*> parts) const {
    constexpr size_t OTHERS = 4;  // that who asks may add
    size_t most = OTHERS;
    for (const HudPart* part : parts) {
        most += part->hits().size();
    }
    std::vector<Rect> all;
    all.reserve(most);
    for (const HudPart* part : parts) {
        for (const HudHit& hit : part->hits()) {
            if (hit.control && hit.control->visible_in_tree()) {
                Rect pixels = hit.control->screen_rect().moved(-position());
                all.push_back({pixels.x / k, pixels.y / k, pixels.w / k, pixels.h / k});
            }
        }
    }
    return all;
}

std::vector<Rect> Phone::covered_areas() const {
    std::vector<Rect> all = areas({&status, &top, &mini_chat, &party});
    all.push_back(minimap.grip());
    std::ranges::copy(edge.boxes(), std::back_inserter(all));
    return all;
}

std::vector<Rect> Phone::fixed_areas() const {
    std::vector<Rect> all = areas({&status, &minimap, &mini_chat, &top, &wheel, &potions, &toggles, &party});
    all.push_back(stick.area());
    return all;
}

void Phone::arrange_edge() {
    constexpr float WIDE = 70, FROM = 0.38f, HIGH = 0.26f;  // the own character, in the middle of the screen
    std::vector<Rect> taken = fixed_areas();
    taken.push_back({(css.x - WIDE) / 2, FROM * css.y, WIDE, HIGH * css.y});  // the last one is the first to be covered
    edge.arrange(css, taken);
}

// ---- the chat and fingers

void Phone::add_chat(std::string text, std::string kind, const List& links, std::string with) {
    _chat.add({std::move(text), std::move(kind), as_list(keep(links)), std::move(with)});
}

bool Phone::takes_finger(Vec2 pixel) const {
    const Control* there = Ui::main().at(pixel);
    return there && there->below(*this);
}

std::optional<HudHit> Phone::hit_at(Vec2 pixel) const {
    constexpr float CLOSE = 7;
    if (takes_finger(pixel)) {
        return std::nullopt;
    }
    const HudHit* nearest = nullptr;
    float least = std::numeric_limits<float>::max();
    for (const HudPart* part : _parts | std::views::reverse) {
        float close = part == &quests ? 0 : CLOSE * k;  // right below that strip one fights
        for (const HudHit& hit : part->hits() | std::views::reverse) {
            const Control* control = hit.control.get();
            if (!control || !control->visible_in_tree() || !control->screen_rect().grown(close).contains(pixel)) {
                continue;
            }
            if (float away = distance_to(*control, pixel); away < least) {
                least = away;
                nearest = &hit;
            }
        }
    }
    std::optional<HudHit> found = nearest ? std::optional(*nearest) : std::nullopt;
    if (found && found->action == "quest") {
        found->argument = quests.quest_at(pixel);
    }
    return found;
}

void Phone::press(const HudHit& button) {
    constexpr std::array<std::string_view, 5> SWITCHES{"veh", "pk", "peace", "run", "bot"};
    bool is_switched_back = Ui::main().taps_twice() && std::ranges::count(SWITCHES, button.action) > 0;
    if (is_switched_back || !can(button.action, button.argument)) {
        return;
    }
    if (auto* box = dynamic_cast<PcBox*>(button.control.get())) {
        box->flash();
    } else if (auto* round = dynamic_cast<RoundBtn*>(button.control.get())) {
        round->flash();
    }
    act(button.action, button.argument);
}

}  // namespace velkor
