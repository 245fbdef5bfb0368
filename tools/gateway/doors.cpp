#include "gateway/doors.h"

#include "engine/base/bytes.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/files/resources.h"
#include "engine/net/address.h"
#include "gateway/gateway.h"
#include "gateway/page.h"

namespace gateway {
namespace {

void answer(HttpCall& call, int status, const Value& reply) { call.answer(status, write_json(reply), JSON); }

const GatewayPart<Doors> MADE;

}  // namespace

Doors::Doors(Gateway& gateway) : _gateway(gateway) {
    auto page = [&](std::string path, void (Doors::*open)(HttpCall&)) {
        gateway.page(std::move(path), [this, open](const std::shared_ptr<HttpCall>& call) { (this->*open)(*call); });
    };
    page("/play-api/login", &Doors::sign_in);
    page("/register", &Doors::register_account);
    page("/auth/google", &Doors::choose_account);
    page("/auth/facebook", &Doors::choose_account);
    page("/play-api/app-sso", &Doors::browser_answer);
    page("/play-api/social", &Doors::social);
    page("/play-api/notices", &Doors::notices);
    gateway.page("/practice/kites.webp", [](const auto& call) {
        call->answer_file(resources().read_bytes("data/ldimg/loading_001.webp").value_or(""));
    });
    gateway.page("/play-api/notices/seen", [](const auto& call) { answer(*call, 200, {{"ok", true}}); });
}

// The name may be followed by the trouble that its player wants to have: "lom+delay=1".
void Doors::sign_in(HttpCall& call) {
    Value wish = parse_json(call.body).value_or(nullptr);
    std::string_view name = text(wish, "user");
    size_t plus = std::min(name.find('+'), name.size());
    Account* account = _gateway.accounts.sign_in(name.substr(0, plus), text(wish, "pass"));
    if (!account) {
        return answer(call, 401, {{"ok", false}, {"msg", "ไอดีหรือรหัสผ่านไม่ถูกต้อง"}});
    }
    std::string ticket = _gateway.ticket(*account, _gateway.trouble.with(name.substr(plus).substr(plus < name.size())));
    answer(call, 200, {{"ok", true}, {"token", ticket}, {"user", account->name}});
}

void Doors::register_account(HttpCall& call) {
    std::string wish = "?" + replaced(call.body, "+", " ");
    std::string name = query_value(wish, "user"), password = query_value(wish, "pass");
    bool possible = !name.empty() && text_length(name) <= 20 && !contains(name, "+") && !password.empty();
    if (call.method == "POST" && possible && !_gateway.accounts.find(name)) {
        _gateway.accounts.add(name, password);
        _gateway.accounts.save();
        std::string done = "<p>สร้างบัญชี <b>" + escaped(name) + "</b> แล้ว กลับไปเข้าสู่ระบบในเกมได้เลย</p>";
        return call.answer(200, page("ยินดีต้อนรับ", done), HTML);
    }
    std::string_view problem = call.method == "POST" ? "<p>ชื่อนี้มีผู้ใช้แล้ว หรือยังกรอกไม่ครบ</p>" : "";
    constexpr std::string_view FORM = R"(%s<form method="post"><input name="user" placeholder="ไอดี" maxlength="20">
<input name="pass" type="password" placeholder="รหัสผ่าน"> <button>สมัคร</button></form>
<p>บัญชีนี้อยู่ในเครื่องนี้เท่านั้น อย่าใช้รหัสผ่านจริง</p>)";
    call.answer(200, page("สมัครบัญชีฝึก", format(FORM, problem)), HTML);
}

void Doors::choose_account(HttpCall& call) {
    std::string number = call.query("n");
    if (Account* chosen = _gateway.accounts.find(call.query("as")); chosen && !number.empty()) {
        _in_browser[number] = chosen;
        return call.answer(200, page("เข้าสู่ระบบแล้ว", "<p>กลับไปที่เกมได้เลย</p>"), HTML);
    }
    std::string choices;
    for (const auto& [key, account] : _gateway.accounts.all()) {
        choices += format(R"(<li><a href="?n=%s&amp;as=%s">%s</a>)", percent_encoded(number),
                          percent_encoded(account.name), escaped(account.name));
    }
    std::string body = "<p>รหัสยืนยัน <b>" + escaped(upper_case(text_cut(number, 4))) + "</b> เข้าสู่ระบบเป็น</p><ul>";
    call.answer(200, page("เลือกบัญชี", body + choices + "</ul>"), HTML);
}

void Doors::browser_answer(HttpCall& call) {
    auto found = _in_browser.find(call.query("n"));
    if (found == _in_browser.end()) {
        return answer(call, 200, {{"ok", false}});
    }
    Account& account = *found->second;
    _in_browser.erase(found);
    answer(call, 200, {{"ok", true}, {"token", _gateway.ticket(account, _gateway.trouble)}, {"user", account.name}});
}

void Doors::social(HttpCall& call) {
    List providers{{{"key", "google"}, {"label", "Google"}}, {{"key", "facebook"}, {"label", "Facebook"}}};
    Record community{{"url", "https://" + _gateway.address() + "/practice"},
                     {"label", "ห้องซ้อมลมทอง"},
                     {"online", _gateway.players().size()},
                     {"members", _gateway.accounts.all().size()},
                     {"sub", "สวิตช์ของเซิร์ฟเวอร์ฝึก"}};
    answer(call, 200, {{"ok", true}, {"providers", std::move(providers)}, {"discord", std::move(community)}});
}

void Doors::notices(HttpCall& call) {
    Record welcome{{"id", 1},
                   {"rev", 1},
                   {"title", "ยินดีต้อนรับสู่ลมทอง"},
                   {"body",
                    "เริ่มตรงไหนดี? แตะ**ชื่อเควส**บนจอ แล้วกด**เดินไปทำเควสนี้** ขาจะพาไปหาผู้ใหญ่บ้านเอง\n"
                    "นี่คือ**เซิร์ฟเวอร์ฝึก** ทุกอย่างอยู่ในเครื่องนี้ ลองได้ตามสบาย"},
                   {"tag", "ประกาศ"},
                   {"theme", "gold"},
                   {"freq", "once"}};
    constexpr int64_t THREE_DAYS = 3 * 86'400;
    std::string here = "https://" + _gateway.address();
    Record kites{{"id", 2},
                 {"title", "เทศกาลว่าวลมทอง"},
                 {"body", "ว่าวขึ้นสวยทั้งทุ่ง มาทักเพื่อนด้วยสายลม แล้วรับ**ก๋วยเตี๋ยวฟรี**หนึ่งครั้ง"},
                 {"tag", "กิจกรรม"},
                 {"theme", "blue"},
                 {"img", here + "/practice/kites.webp"},
                 {"cd", true},
                 {"end", int64_t(unix_time()) + THREE_DAYS},
                 {"btn", {{"text", "ดูกิจกรรม"}, {"url", here + "/activity"}}},
                 {"freq", "daily"}};
    List all{std::move(welcome), std::move(kites)};
    answer(call, 200, {{"ok", true}, {"list", std::move(all)}, {"now", int64_t(unix_time())}});
}

}  // namespace gateway
