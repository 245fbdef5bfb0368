#include "gateway/control.h"

#include "engine/base/text.h"
#include "gateway/gateway.h"
#include "gateway/page.h"

namespace gateway {
namespace {

const GatewayPart<Control> MADE;

}  // namespace

Control::Control(Gateway& gateway) : _gateway(gateway) {
    gateway.page("/practice", [this](const auto& call) { show(*call); });
    gateway.page("/practice/trouble", [this](const auto& call) { set_trouble(*call); });

    gateway.page("/practice/belongings", [this](const auto& call) {
        const Player* player = _gateway.player(call->query("who"));
        if (!player || !player->character) {
            return call->answer(404, "nobody of that name plays\n");
        }
        const Record& character = *player->character;
        const Record& kept = record(character, "kept");
        call->answer(200,
                     write_json({{"money", at(character, "money")},
                                 {"bag", at(character, "bag")},
                                 {"saved", integer(kept, "lockerMoney")},
                                 {"club", integer(kept, "club")}}),
                     JSON);
    });

    // What is done to one player, who is named by his account.
    auto act = [&](std::string_view name, std::function<void(Player&, HttpCall&)> what) {
        gateway.page("/practice/" + std::string(name), [this, what = std::move(what)](const auto& call) {
            Player* player = _gateway.player(call->query("who"));
            if (!player) {
                return call->answer(404, "nobody of that name is here\n");
            }
            what(*player, *call);
            call->answer(200, "done\n");
        });
    };
    act("kick", [this](Player& player, HttpCall& call) { _gateway.kick(player, call.query("gm") == "1"); });
    act("close", [](Player& player, HttpCall& call) {
        player.line.close(int(whole_number(call.query("code"), 1011)), call.query("reason"));
    });
    act("say", [](Player& player, HttpCall& call) { player.say(parse_json(call.query("m")).value_or(nullptr)); });
}

// For one player, or for everyone who signs in from now on.
void Control::set_trouble(HttpCall& call) {
    size_t question = call.target.find('?');
    std::string words = question == call.target.npos ? "" : call.target.substr(question + 1);
    std::vector<std::string> wished = split_filled(words, "&");
    std::erase_if(wished, [](const std::string& word) { return word.starts_with("who="); });
    std::string who = call.query("who");
    Player* player = _gateway.player(who);
    if (!who.empty() && !player) {
        return call.answer(404, "nobody of that name is here\n");
    }
    // Without any word all is well again.
    Trouble& trouble = player ? player->line.trouble : _gateway.trouble;
    trouble = wished.empty() ? Trouble() : trouble.with(join(wished, " "));
    call.answer(200, trouble.text() + "\n");
}

void Control::show(HttpCall& call) {
    std::string players;
    for (const auto& player : _gateway.players()) {
        std::string name = escaped(player->account.name);
        players += format(R"(<li><b>%s</b> %s <a href="/practice/kick?who=%s">เตะออก</a>
<a href="/practice/close?who=%s&amp;code=1011">ตัดสาย</a>)",
                          name, escaped(player->line.trouble.text()), name, name);
    }
    constexpr std::string_view BODY = R"(<p>ปัญหาของทุกคนที่จะเข้ามา: <code>%s</code></p><ul>%s</ul>
<p>ลองได้: <a href="/practice/trouble">ไม่มีปัญหา</a>
<a href="/practice/trouble?delay=1">ช้า</a>
<a href="/practice/trouble?delay=0.1&amp;jitter=0.5&amp;repeat=0.1">สลับ ซ้ำ</a>
<a href="/practice/trouble?queue=12">มีคิว</a>
<a href="/practice/trouble?cut=me">หลุดก่อนเข้าเกม</a>
<a href="/practice/trouble?silent=chars">เงียบ</a></p>
<p><a href="/practice/event">เริ่มเหตุการณ์</a></p>
<p>คำทั้งหมด: %s</p>
<p>คำสั่งที่ตอบได้: %s</p>)";
    std::string trouble = _gateway.trouble.text();
    std::string commands = escaped(join(_gateway.commands(), " "));
    std::string body = format(BODY, trouble.empty() ? "ไม่มี" : escaped(trouble), players, Trouble::words(), commands);
    call.answer(200, page("เซิร์ฟเวอร์ฝึก", body), HTML);
}

}  // namespace gateway
