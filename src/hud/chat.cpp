#include "hud/chat.h"

#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/party.h"
#include "engine/base/text.h"
#include "hud/phone.h"
#include "hud/typed_line.h"
#include "service/net.h"

#include <algorithm>
#include <array>

namespace velkor {
namespace {

constexpr int64_t BY_GAME_MASTER = 256;  // is added to the type

std::string_view kind_of(int64_t type) {
    constexpr int64_t OLD_CLUB = 5;
    return type == int64_t(ChatType::WHISPER)                    ? "whisper"
           : type == int64_t(ChatType::PARTY)                    ? "party"
           : type == OLD_CLUB || type == int64_t(ChatType::CLUB) ? "club"
                                                                 : "chat";
}

// Those who stand around hear it.
bool is_spoken(int64_t type) {
    constexpr std::array<int64_t, 6> SPOKEN{2, 4, 6, 7, 2 + BY_GAME_MASTER, 4 + BY_GAME_MASTER};
    return std::ranges::find(SPOKEN, type) != SPOKEN.end();
}

}  // namespace

Chat::Chat(const Neighbours& neighbours) : _at(neighbours) { _at.dispatcher.on(_life, "chat", this, &Chat::hear); }

void Chat::hear(const Value& m) {
    int64_t type = integer(m, "type", int64_t(ChatType::NEAR));
    std::string name(text(m, "name")), said(text(m, "text"));
    if (_at.now.in_world && is_spoken(type)) {
        spoken(name, said, type >= BY_GAME_MASTER);
    }
    if (type == int64_t(ChatType::WHISPER) && !name.empty()) {
        last_whisper = name;
        _phone->sheet.whispered(name);
    }
    List found;
    for (const Value& link : list(m, "links")) {
        if (at(link, "item").is_object()) {
            found.push_back(Value{{"s", integer(link, "s")}, {"e", integer(link, "e")}, {"it", at(link, "item")}});
        }
    }
    write(name.empty() ? "" : name + ": ", said, kind_of(type), found, name,
          type == int64_t(ChatType::WHISPER) ? name : "");
}

// Links count from the first character of what was said.
void Chat::write(const std::string& begin, const std::string& said, std::string_view kind, const List& found,
                 const std::string& sender, const std::string& whispers_with) {
    List moved;
    auto before = int64_t(text_length(begin)), length = int64_t(text_length(said));
    for (const Value& link : found) {
        int64_t from = integer(link, "s"), to = integer(link, "e");
        if (from >= 0 && from < to && to <= length) {
            moved.push_back(Value{{"s", from + before}, {"e", to + before}, {"it", at(link, "it")}});
        }
    }
    _phone->add_chat(begin + said, std::string(kind), links.wrap && !moved.empty() ? links.wrap(moved, sender) : List(),
                     whispers_with);
}

void Chat::forget() {
    last_whisper.clear();
    _phone->clear_chat();
}

bool Chat::chat_send(std::string_view line) {
    if (std::ranges::any_of(takers, [line](const auto& take) { return take(line); })) {
        return true;
    }
    TypedLine typed = read_typed_line(line);
    if (typed.is_reply) {
        typed.to = last_whisper;
    }
    bool to_club = typed.type == ChatType::CLUB || typed.type == ChatType::ALLIANCE;
    std::string_view why_not = typed.is_reply && last_whisper.empty()                 ? "ยังไม่มีใครกระซิบมา"
                               : trimmed(typed.text).empty()                          ? "พิมพ์ข้อความก่อน"
                               : typed.type == ChatType::PARTY && !_at.party.joined() ? "ยังไม่ได้อยู่ในปาร์ตี้"
                               : to_club && has_club && !has_club()                   ? "ยังไม่ได้อยู่ในคลับ"
                                                                                      : "";
    if (!why_not.empty()) {
        _at.notices.toast(std::string(why_not));
        return false;
    }
    ChatLinks::Taken taken = links.take ? links.take(typed.text) : ChatLinks::Taken();
    Value command{{"c", "chat"}, {"text", typed.text}, {"type", int(typed.type)}, {"to", typed.to}};
    if (!taken.sent.empty()) {
        set(command.as_object(), "links", taken.sent);
    }
    net().send(command);

    std::string name(_at.own_character.name());
    if (typed.type == ChatType::NEAR) {
        spoken(name, typed.text, is_game_master());
    }
    ChatTypeLook look = look_of(typed.type);
    std::string begin = typed.to.empty() ? std::string(look.tag) + name + ": " : format("[ถึง %s] ", typed.to);
    write(begin, typed.text, look.kind, taken.shown, name, typed.to);
    return true;
}

void Chat::add(std::string line, std::string kind) { _phone->add_chat(std::move(line), std::move(kind)); }

bool Chat::is_game_master() const {
    constexpr int64_t LEAST_LEVEL = 20;
    return _at.own_character.user_level() >= LEAST_LEVEL;
}

void Chat::whisper_to(std::string_view name) {
    opens();
    _phone->sheet.answer(name);  // also the lines after this one
    _phone->sheet.write_to("@" + std::string(name) + " ");
}

}  // namespace velkor
