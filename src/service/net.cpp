#include "service/net.h"

#include "engine/base/bytes.h"
#include "engine/base/prof.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/crypto/digest.h"
#include "engine/crypto/secure_random.h"
#include "engine/files/ini_file.h"
#include "engine/os/device.h"
#include "engine/render/graphics.h"
#include "service/sent.h"
#include "service/server_time.h"
#include "service/service.h"

namespace velkor {
namespace {

constexpr double PING_EVERY = 5;  // seconds

constexpr int NO_GOODBYE = 1006;

// Made once for each device, and again when its file was damaged.
std::string device_id() {
    constexpr size_t LENGTH = 32;
    IniFile file(user_files(), "dev.cfg");
    std::string id = file.text("dev", "id");
    if (id.size() != LENGTH || id.find_first_not_of("0123456789abcdef") != id.npos) {
        id = to_hex(secure_random_bytes(LENGTH / 2));
        file.set("dev", "id", id);
        file.save();
    }
    return id;
}

std::string device_fingerprint() {
    Device& device = Device::main();
    Vec2 screen = device.screen_size();
    std::string looks = format("%s|%d|(%d, %d)|%s|app", device.model(), device.processors(), int(screen.x),
                               int(screen.y), graphics_card());
    return to_hex(sha256(looks)).substr(0, 16);
}

}  // namespace

Net::Net() {
    _socket.opened.connect(_life, [this] {
        _connection.start(keep_pinging());
        connected();
    });
    _socket.received.connect(_life, [this](std::string_view frame) { received(frame); });
    _socket.closed.connect(_life, [this](int code, const std::string& reason) {
        _connection.cut();
        ended();
        disconnected(code, reason);
    });
}

// ---- signing in

Task<Net::SignIn> Net::login(std::string name, std::string password) {
    std::string body = write_json({{"user", name}, {"pass", password}});
    Headers headers{{"Content-Type", "application/json"}, {"User-Agent", user_agent()}};
    HttpAnswer answer = co_await _request.post(game_address("/play-api/login"), std::move(body), std::move(headers));
    if (answer.error == NetError::BUSY || answer.error == NetError::BAD_ADDRESS) {
        co_return SignIn{.msg = format("เชื่อมต่อไม่ได้ (%d)", int(answer.error))};
    }
    if (answer.error == NetError::NOT_TRUSTED) {
        co_return SignIn{.msg = std::string(WRONG_DATE)};
    }
    std::optional<Value> reply = parse_json(answer.body);
    if (!reply || !reply->is_object()) {
        co_return SignIn{.msg = format("เซิร์ฟเวอร์ไม่ตอบสนอง (%d/%d)", int(answer.error), answer.status)};
    }
    begin_server_time(answer);
    SignIn result{.ok = truth(*reply, "ok"), .msg = std::string(text(*reply, "msg"))};
    result.refused = !result.ok;
    if (result.ok) {
        token = text(*reply, "token");
        user = text(*reply, "user", name);
    }
    co_return result;
}

// ---- the connection

std::string Net::device_qs() const { return "&d=" + device_id() + "&f=" + device_fingerprint(); }

std::string Net::gateway_address() const {
    std::string address = "wss://" + game_host() + "/gw?t=" + percent_encoded(token) + "&b=1" + device_qs();
    if (want_ch >= 0) {
        address += "&ch=" + std::to_string(want_ch);
    }
    if (pick) {
        address += "&pick=1";
    }
    return address;
}

void Net::connect_gw() {
    close(false);
    NetError error =
        _socket.open(gateway_address(), {{"Origin", "app://velkor"}, {"User-Agent", gateway_user_agent()}});
    if (error != NetError::NONE) {
        disconnected(-1, format("connect error %d", int(error)));
    }
}

void Net::close(bool bye) {
    if (bye && is_open()) {
        send({{"c", "logout"}});
    }
    _connection.cut();
    bool was_there = is_open() || _socket.state() == WebSocket::State::CONNECTING;
    _socket.close();
    if (was_there) {
        ended();
    }
}

// A line can die without a word, and a server fall silent behind one that stays. Pings are counted and not seconds, so
// that nobody is given up because this program slept; but after a sleep the next one has to be answered.
Task<> Net::keep_pinging() {
    constexpr int MOST_UNANSWERED = 12;
    int unanswered = 0;
    for (int64_t heard = in_msgs;; heard = in_msgs) {
        double began = now();
        bool in_doubt = co_await within(_doubted, PING_EVERY) || now() - began > 2 * PING_EVERY;
        unanswered = in_doubt ? MOST_UNANSWERED - 1 : heard == in_msgs ? unanswered + 1 : 0;
        if (_answers_pings && unanswered == MOST_UNANSWERED) {
            co_return give_up();
        }
        send({{"c", "ping"}, {"at", now_ms()}});
    }
}

void Net::give_up() {
    close(false);
    disconnected(NO_GOODBYE, "silence");
}

double Net::now_ms() const { return real_now() * 1000; }

// ---- messages

bool Net::send(const Value& command) {
    if (holds_back && holds_back(command)) {
        return false;
    }
    std::string_view name = text(command, "c");
    bool is_fight = name == "attack" || name == "skill";
    if (!is_fight && name != "move" && name != "drug" && name != "ping") {
        _last_sent = frame_number();
    }
    bool is_gated = pre_send && is_fight;
    bool goes = !is_gated || pre_send(command);
    if (test_sink) {
        test_sink(command);
    }
    if (goes && is_open()) {
        _socket.send(write_json(command));
    }
    if (goes) {
        sent_command()(command);
    }
    return true;
}

Event<const Value&>& sent_command() {
    static auto& the_one = *new Event<const Value&>;
    return the_one;
}

bool Net::has_just_sent() const { return _last_sent == frame_number(); }

void Net::received(std::string_view frame) {
    Prof::Span span("net");
    ++in_msgs;
    in_bytes += int64_t(frame.size());
    if (_messages_of != frame_number()) {
        _messages_of = frame_number();
        _messages.clear();
    }
    std::optional<Value> messages = _messages.parse(frame);
    if (!messages) {
        return;
    }
    if (messages->is_object()) {
        take(*messages);
    }
    for (const Value& message : as_list(*messages)) {
        if (message.is_object()) {
            take(message);
        }
    }
}

void Net::take(const Value& message) {
    if (text(message, "t") == "pong") {
        double now = now_ms();
        _answered_ping = real(message, "at", now);
        rtt_ms = now - _answered_ping;
        _answers_pings = true;
        return;
    }
    ev(message);
}

Net& net() {
    static Net& the_one = *new Net;
    return the_one;
}

}  // namespace velkor
