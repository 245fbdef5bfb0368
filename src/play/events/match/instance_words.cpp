// What the scripts of a match or a dungeon say to the players in it: large words, notices, and questions that wait for
// an answer only for a while.
#include "core/notices.h"
#include "engine/base/text.h"
#include "hud/centre_banner.h"
#include "play/events/match/instance_text.h"
#include "play/events/relayed.h"
#include "service/net.h"
#include "windows/win_layer.h"

#include <algorithm>

namespace velkor {
namespace {

// As 0xAARRGGBB, of which the first two don't count.
Color color_word(const Value& v) {
    int64_t word = as_integer(v);
    return word == 0 ? "#ffe08a"_color : color_of(format("%06x", word & 0xffffff));
}

class InstanceWords {
public:
    explicit InstanceWords(GameHost& game) : _game(game) {
        auto on = [&](int64_t kind, size_t least, void (InstanceWords::*take)(const List&)) {
            game.part<Relayed>().on(_life, "NET_MSG_GCTRL_INSTANCE_SYSTEM_MSGPACK", kind,
                                    [this, least, take](const Packet& p) {
                                        if (p.live && p.values.size() >= least) {
                                            (this->*take)(p.values);
                                        }
                                    });
        };
        on(20, 2, &InstanceWords::announce);
        on(21, 3, &InstanceWords::announce_by_key);
        on(22, 3, &InstanceWords::show);
        on(23, 2, &InstanceWords::show_by_key);
        on(24, 2, &InstanceWords::notice);
        on(25, 2, &InstanceWords::notice_by_key);
        on(26, 10, &InstanceWords::ask);
    }

private:
    void announce(const List& m) { announce(packet_text(m[1]), at(m, 2)); }
    void announce_by_key(const List& m) { announce(instance_text(m[2]), m[1]); }
    void announce(const std::string& text, const Value& color) {
        constexpr double LENGTH = 4;
        if (!text.empty()) {
            _game.notices.sys_line(text);
            banner(text, LENGTH, color);
        }
    }

    void show(const List& m) { show(packet_text(m[2]), as_real(m[1]), at(m, 3)); }
    void show_by_key(const List& m) {
        constexpr double USUAL = 5;
        show(instance_text(m[1]), as_real(at(m, 2), USUAL), at(m, 3));
    }
    void show(const std::string& text, double length, const Value& color) {
        constexpr double LEAST = 2, MOST = 15;
        if (!text.empty()) {
            banner(text, std::clamp(length, LEAST, MOST), color);
        }
    }
    void banner(const std::string& text, double length, const Value& color) {
        _game.part<CentreBanner>().show_now(text, "", color_word(color), length);
    }

    void notice(const List& m) { notice(packet_text(m[1])); }
    void notice_by_key(const List& m) { notice(instance_text(m[1])); }
    void notice(const std::string& text) {
        if (!text.empty()) {
            // The same one isn't shown twice, and different ones wait for their turn.
            constexpr double TO_READ = 600;
            _game.winl.request({.question = {"notice", {Asker::GAME, text}, TO_READ},
                                .title = "📜 ประกาศ",
                                .accept = {"ปิด"},
                                .about = text});
        }
    }

    void ask(const List& m) {
        constexpr double LEAST = 1, MOST = 600;
        enum { YES, NO, TOO_LATE };
        std::string question = packet_text(m[2]), no = packet_text(m[4]), yes = packet_text(m[3]);
        double length = std::clamp(as_real(m[9]), LEAST, MOST);
        // Whoever asked knows it again by its own numbers.
        Record back{{"c", "timerBox"}, {"dest", m[5]}, {"inst", m[6]}, {"p1", m[7]}, {"p2", m[8]}};
        auto answer = [back = keep(back)](int what) {
            return [back, what] {
                Value command = back;
                command.as_object()["ans"] = what;
                net().send(command);
            };
        };
        if (!question.empty()) {
            _game.notices.sys_line(question);
        }
        std::string number = write_json(List{m[5], m[6], m[7], m[8]});
        _game.winl.request({.question = {"words", {Asker::GAME, number}, length},
                            .title = "⏳ ข้อความ",
                            .accept = {yes.empty() ? "ตกลง" : yes, answer(YES)},
                            .refuse = {no.empty() ? "ยกเลิก" : no, answer(NO)},
                            .about = question.empty() ? "ยืนยันหรือไม่?" : question,
                            .too_late = answer(TOO_LATE)});
    }

    GameHost& _game;
    Life _life;
};

const GamePart<InstanceWords> MADE;

}  // namespace
}  // namespace velkor
