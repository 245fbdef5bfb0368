#include "play/crafting/batch.h"

#include "core/answers.h"
#include "core/current_world.h"
#include "core/game_texts.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/patience.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "items/item_db.h"
#include "lobby/screens.h"
#include "models/effects/fx_space.h"
#include "play/attention/free_moment.h"
#include "play/crafting/batch_panel.h"
#include "play/crafting/production.h"
#include "service/net.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/movement.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<Batch> MADE;

constexpr int64_t END_OF_BATCH = 4294967295;

using enum Answer::Way;
constexpr Answer REFUSED[] = {
    {0, TOAST, "วัตถุดิบไม่พอ"},
    {1, TOAST, "วัตถุดิบไม่ครบ"},
    {3, TOAST, "ต้องการสูตรในการประกอบ"},
    {4, TOAST, "จำนวนที่ผลิตเกินกำหนด"},
    {5, TOAST, "เงินไม่พอ"},
    {6, TOAST, "ช่องว่างในกระเป๋าไม่พอ"},
    {9, TOAST, "แต้มผสมไม่พอ"},
    {10, TOAST, "เลเวลตัวละครไม่ถึง"},
    {11, TOAST, "เลเวลและแต้มไม่พอ"},
    {12, TOAST, "วัตถุดิบติดอยู่กับชุด"},
    {20, TOAST, "ผลิตไม่สำเร็จ (เซิร์ฟเวอร์ปฏิเสธ)"},
    {TOAST, "ผลิตไม่สำเร็จ (%d)"},
};

}  // namespace

enum Batch::Status : int {
    FAILED = 7,
    NOT_STUDIED = 8,
    BEGINS = 13,
    GOES_ON = 14,
    HAS_OPTIONS = 15,
    STOPPED = 16,
    MADE_ONE = 17,
    MADE_ANOTHER = 18,
    OVER = 19,
    NO_REASON = 20,
};

double Batch::Run::part() const { return t0 > 0 ? std::min(1.0, (now() - t0) / delay) : 0; }

Batch::Batch(GameHost& game) : _game(game) {
    game.dispatcher.on(_life, "productFb", this, &Batch::take);
    // The server makes nothing while the character is away. Who comes back reads in the chat that it ended.
    net().ended.connect(_life, [this] {
        if (_run) {
            _game.notices.sys_line("หยุดการผลิตแล้ว");
        }
        end("");
    });
}

Batch::~Batch() = default;

// ---- what the player wants

void Batch::get_ready() const {
    World* world = _game.now.shown();
    if (!world || !world->actors.player) {
        return;
    }
    if (world->actors.riding()) {
        net().send({{"c", "vehicle"}, {"on", false}});
    }
    world->movement.settle();
}

void Batch::start(const Recipe& recipe, int64_t n) {
    constexpr double LEAST = 0.2, TO_DISMOUNT = 0.9, AT_ONCE = 0.01;
    World* world = _game.now.shown();
    bool rides = world && world->actors.riding();
    get_ready();
    _running.cut();
    _run = Run{.key = recipe.key,
               .n = std::max<int64_t>(1, n),
               .delay = std::max(LEAST, recipe.delay),
               .name = std::string(item_db().name_of(recipe.res.item))};
    _running.start(request_later(rides ? TO_DISMOUNT : AT_ONCE));
    wait_for_answer();
    show_panel();
    changed();
}

Task<> Batch::request_later(double seconds_later) {
    co_await seconds(seconds_later);
    _run->asked = true;
    send_request(_run->key);
}

void Batch::send_request(int64_t key) {
    net().send({{"c", "productReq"}, {"key", key}, {"n", _run ? _run->n : 1}, {"ongoing", true}});
}

void Batch::cancel() {
    // Nobody would answer before the server knows of it.
    if (_run && !_run->asked) {
        return end("หยุดการผลิตแล้ว");
    }
    net().send({{"c", "productCancel"}});
}

// ---- what the server says

void Batch::take(const Value& m) {
    int64_t status = integer(m, "st", NO_REASON), key = integer(m, "key");
    if (status == OVER) {
        if (_run) {
            _running.start(end_soon());
        }
        return;
    }
    if (status == STOPPED || key == END_OF_BATCH) {
        return take_end(status == STOPPED);
    }
    switch (status) {
        case BEGINS:
        case GOES_ON:
            if (_run) {
                _run->t0 = now();
                show_panel();
            }
            return wait_for_answer();
        case HAS_OPTIONS:
            _patience.cut();
            return _running.start(ask_about_options(key));
        case MADE_ONE:
        case MADE_ANOTHER:
        case FAILED:
            return take_result(status != FAILED);
        case NOT_STUDIED:
            end("");
            return _running.start(study_for(key));
        default:
            end("");
            say(_game.notices, REFUSED, status);
    }
}

void Batch::take_result(bool made) {
    constexpr double SECONDS = 3;
    std::string name = _run ? _run->name : "ไอเทม";
    _game.notices.say_sys(format(made ? "ผลิต %s สำเร็จ" : "ผลิต %s ล้มเหลว", name));
    if (World* world = _game.now.shown(); made && world && world->actors.player) {
        world->wfx.play("grinding_success.egp", {.pos = g2w(world->actors.player->position())}, SECONDS);
    }
    if (!_run) {
        return;
    }
    ++(made ? _run->ok : _run->fail);
    _run->t0 = 0;
    if (_run->done() >= _run->n) {
        return end(summary());
    }
    show_panel();
    wait_for_answer();
}

void Batch::take_end(bool stopped) {
    bool complete = _run && _run->done() >= _run->n;
    end(stopped && !complete ? "หยุดการผลิตแล้ว" : summary());
}

// The last result may come after the word that all is over.
Task<> Batch::end_soon() {
    constexpr double GRACE = 0.6;
    co_await seconds(GRACE);
    end(summary());
}

Task<> Batch::ask_about_options(int64_t key) {
    std::string question = game_text("PRODUCT_WINDOW_CONFIRM_MATERIAL_MSG", 0, "วัตถุดิบมีเรท จะผลิตต่อไหม");
    co_await free_screen(_game);
    if (co_await _game.winl.sure(std::move(question), "ผลิตต่อ")) {
        send_request(key);
    } else {
        net().send({{"c", "productCancel"}});
    }
    wait_for_answer();
}

Task<> Batch::study_for(int64_t key) {
    co_await free_screen(_game);
    auto& production = _game.part<Production>();
    if (const Recipe* recipe = production.recipes.find(key)) {
        production.ask_to_study(recipe->type);
    }
}

// ---- its end

// A connection may break, and a server may forget: nobody waits for ever.
void Batch::wait_for_answer() {
    constexpr double PATIENCE = 15;
    _patience.cut();
    if (_run) {
        _patience.start(lose_patience(_run->delay + PATIENCE));
    }
}

Task<> Batch::lose_patience(double seconds_later) {
    co_await awake_seconds(seconds_later);
    end("เซิร์ฟเวอร์ไม่ตอบคำขอผลิต ลองใหม่อีกครั้ง");
}

std::string Batch::summary() const {
    if (!_run || _run->n <= 1 || _run->done() == 0) {
        return "";
    }
    std::string failed = _run->fail > 0 ? format(" · ล้มเหลว %d", _run->fail) : "";
    return format("ผลิตเสร็จ: สำเร็จ %d%s", _run->ok, failed);
}

void Batch::end(const std::string& message) {
    if (!message.empty()) {
        _game.notices.toast(message);
    }
    _run.reset();  // the message may have been its own
    show_panel();
    changed();
    _patience.cut();
    _running.cut();  // perhaps the very flow that called
}

void Batch::show_panel() {
    if (!_run) {
        if (_panel) {
            _panel->free();
        }
        return;
    }
    if (_panel) {
        return _panel->refresh();
    }
    Control& hud = *_game.screens.hud;
    // Over windows, and below what others want to know.
    Node* windows = hud.child("windows");
    auto panel = make<BatchPanel>(_game, *this);
    _panel = panel.get();
    windows ? windows->add_above(std::move(panel)) : hud.add(std::move(panel));
}

}  // namespace velkor
