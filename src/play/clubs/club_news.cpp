#include "play/clubs/club_news.h"

#include "engine/base/text.h"
#include "play/clubs/club_talk.h"
#include "service/replies.h"
#include "windows/win_layer.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<ClubNews> MADE;

constexpr char OFFER[] = "club lead";

using enum Answer::Way;
constexpr Answer NOTICE_FB[] = {
    {0, TOAST, "แก้ประกาศไม่สำเร็จ"},
    {1, TOAST, "บันทึกประกาศคลับแล้ว"},
    {2, TOAST, "ไม่มีสิทธิ์แก้ประกาศ"},
    {TOAST, "แก้ประกาศไม่สำเร็จ (%d)"},
};
constexpr Answer NICK_FB[] = {
    {0, TOAST, "ตั้งฉายาไม่สำเร็จ"},        {1, TOAST, "ตั้งฉายาแล้ว"},
    {2, TOAST, "ฉายามีคำไม่เหมาะสม"},     {3, TOAST, "ตัวอักษรไทยไม่ถูกต้อง"},
    {5, TOAST, "ใช้ได้เฉพาะอังกฤษ/ตัวเลข"}, {6, TOAST, "ชื่อไม่ถูกต้อง"},
    {TOAST, "ตั้งฉายาไม่สำเร็จ (%d)"},
};
constexpr Answer END_FB[] = {
    {0, TOAST, "ยุบคลับไม่สำเร็จ"},     {1, TOAST, "ลงทะเบียนยุบคลับแล้ว (มีผลเมื่อครบเวลา)"},
    {2, TOAST, "ยกเลิกการยุบคลับแล้ว"}, {3, TOAST, "ยุบไม่ได้ระหว่างสงครามคลับ"},
    {TOAST, "ยุบคลับไม่สำเร็จ (%d)"},
};
constexpr Answer LEADER_FB[] = {
    {0, TOAST, "มอบหัวหน้าไม่สำเร็จ"},      {1, TOAST, "มอบตำแหน่งหัวหน้าคลับแล้ว"}, {2, TOAST, "อีกฝ่ายปฏิเสธ"},
    {3, TOAST, "ไม่ใช่หัวหน้าคลับ"},         {4, TOAST, "สมาชิกไม่ได้ออนไลน์"},      {5, TOAST, "ต้องออกจากพันธมิตรก่อน"},
    {6, TOAST, "อยู่ระหว่างสงครามคลับ"},    {7, TOAST, "อยู่ระหว่างประลอง"},       {8, TOAST, "เพิ่งเปลี่ยนหัวหน้าไป รออีกสักพัก"},
    {9, TOAST, "อยู่ระหว่างสงครามชิงเมือง"}, {10, TOAST, "อยู่ระหว่างศึกรวมคลับ"},    {11, TOAST, "ระบบมอบหัวหน้าปิดอยู่"},
    {TOAST, "มอบหัวหน้าไม่สำเร็จ (%d)"},
};

}  // namespace

ClubNews::ClubNews(GameHost& game) : _game(game) {
    on_club(game, _life, "clubInfo", this, &ClubNews::take_info);
    on_club(game, _life, "clubInfoEx", this, &ClubNews::take_more);
    on_club(game, _life, "disInfo", this, &ClubNews::take_end);
    on_club(game, _life, "masterNew", this, &ClubNews::take_master);
    on_club(game, _life, "clubOnline", this, &ClubNews::take_online);
    on_club(game, _life, "log", this, &ClubNews::take_log);
    on_club(game, _life, "noticeFb", this, &ClubNews::take_notice);
    on_club(game, _life, "nickFb", this, &ClubNews::take_nick);
    on_club(game, _life, "disFb", this, &ClubNews::take_end_fb);
    on_club(game, _life, "authNew", this, &ClubNews::take_new_leader);
    say_answers(game, _life, "authFb", LEADER_FB);
    game.replies.x43.on(_life, "authAsk", this, &ClubNews::ask_to_lead);
    game.replies.x43.on(_life, "chaOn", [this](const Value& m) { come_or_go(m, true); });
    game.replies.x43.on(_life, "chaOff", [this](const Value& m) { come_or_go(m, false); });
    game.replies.x43.on(_life, "srvChat",
                        [&game](const Value& m) { club_line(game, "📢 " + std::string(text(m, "text"))); });
    game.part<Club>().ended.connect(_life, [this] {
        cinfo.clear();
        cex.clear();
        dis = 0;
        _logs.clear();
        _game.winl.take_back(OFFER);
    });
}

// ---- the club itself

void ClubNews::take_info(const Value& m) {
    cinfo = keep(m).get_object();
    set_end(integer(m, "dis"));
    Club& known = _game.part<Club>();
    uint32_t id = Club::real_id(integer(m, "id"));
    if (id == 0) {
        return;
    }
    known.belong_to(id);
    Record& club = known.club;
    set(club, "master", integer(m, "master"));
    set(club, "rank", integer(m, "rank"));
    for (std::string_view key : {"name", "masterName"}) {
        if (at(m, key).is_string()) {
            set(club, key, keep(at(m, key)));
        }
    }
    if (int64_t version = integer(m, "markVer"); version != 0) {
        set(club, "markVer", version);
    }
}

void ClubNews::take_more(const Value& m) {
    cex = keep(m).get_object();
    if (at(m, "notice").is_string()) {
        set(_game.part<Club>().club, "notice", keep(at(m, "notice")));
    }
}

// Small numbers are no moments but flags.
void ClubNews::set_end(int64_t at) {
    constexpr int64_t A_MOMENT = 1'000'000'000;
    dis = at > A_MOMENT ? at : 0;
}

void ClubNews::take_end(const Value& m) { set_end(integer(m, "at")); }

void ClubNews::take_end_fb(const Value& m) {
    constexpr int REGISTERED = 1, CALLED_OFF = 2;
    int64_t code = integer(m, "fb");
    if (code == REGISTERED) {
        dis = integer(m, "at");
    } else if (code == CALLED_OFF) {
        dis = 0;
    }
    say(_game.notices, END_FB, code);
}

void ClubNews::take_notice(const Value& m) {
    if (integer(m, "fb") == 1 && at(m, "text").is_string()) {
        set(_game.part<Club>().club, "notice", keep(at(m, "text")));
    }
    say(_game.notices, NOTICE_FB, integer(m, "fb"));
}

void ClubNews::take_nick(const Value& m) {
    Club& club = _game.part<Club>();
    auto own = club.members.find(club.me());
    if (integer(m, "fb") == 1 && own != club.members.end()) {
        set(own->second.get_object(), "nick", Value(text(m, "nick")));
    }
    say(_game.notices, NICK_FB, integer(m, "fb"));
}

// ---- who leads

void ClubNews::set_master(const Value& m) {
    Club& club = _game.part<Club>();
    int64_t id = integer(m, "db");
    auto member = club.members.find(id);
    if (integer(club.club, "master") != id) {
        _game.winl.take_back(OFFER);
    }
    set(club.club, "master", id);
    if (at(m, "name").is_string()) {
        set(club.club, "masterName", keep(at(m, "name")));
    } else if (member != club.members.end()) {
        set(club.club, "masterName", Value(text(member->second, "name")));
    }
}

void ClubNews::take_master(const Value& m) { set_master(m); }

void ClubNews::take_new_leader(const Value& m) {
    set_master(m);
    club_line(_game, format("[คลับ] %s เป็นหัวหน้าคลับคนใหม่", text(_game.part<Club>().club, "masterName")));
}

void ClubNews::ask_to_lead(const Value&) {
    auto answer = [](bool ok) { return [ok] { send_x43("authAns", {{"ok", ok}}); }; };
    const Record& club = _game.part<Club>().club;
    std::string master(text(club, "masterName"));
    _game.winl.request({.question = {OFFER, {Asker::PLAYER, master, integer(club, "master")}, Question::TO_THINK},
                        .title = format("👑 หัวหน้า %s ต้องการมอบตำแหน่งหัวหน้าคลับ %s ให้คุณ", master, text(club, "name")),
                        .accept = {"รับตำแหน่ง", answer(true)},
                        .refuse = {"ปฏิเสธ", answer(false)},
                        .is_to_the_last = true});
}

// ---- who is online

void ClubNews::take_online(const Value& m) {
    Club& club = _game.part<Club>();
    for (const Value& entry : list(m, "list")) {
        int64_t id = as_integer(at(entry, size_t(0)), -1);
        bool online = as_truth(at(entry, 1));
        auto member = club.members.find(id);
        if (id == club.me() || member == club.members.end()) {
            continue;
        }
        Record& known = member->second.get_object();
        if (online && !truth(known, "online")) {
            set(known, "map", nullptr);
            set(known, "ch", -1);
        }
        set(known, "online", online);
    }
}

void ClubNews::come_or_go(const Value& m, bool comes) {
    Club& club = _game.part<Club>();
    auto member = club.members.find(integer(m, "db", -1));
    if (member == club.members.end()) {
        return;
    }
    Record& known = member->second.get_object();
    set(known, "online", comes);
    if (comes) {
        set(known, "ch", integer(m, "ch", -1));
        if (!at(m, "map").is_null()) {
            set(known, "map", keep(at(m, "map")));
        }
    }
    club.changed();
}

// ---- what happened

void ClubNews::log_req() const { send_x43("log", {{"type", 0}, {"page", 0}, {"size", 15}}); }

void ClubNews::take_log(const Value& m) {
    constexpr size_t MOST = 60;
    int64_t n = integer(m, "n");
    std::erase_if(_logs, [n](const LogEntry& entry) { return entry.n == n; });
    _logs.push_back({n, integer(m, "at"), std::string(text(m, "text"))});
    if (_logs.size() > MOST) {
        _logs.erase(std::ranges::min_element(_logs, {}, &LogEntry::at));
    }
}

std::vector<ClubNews::LogEntry> ClubNews::logs() const {
    std::vector<LogEntry> sorted = _logs;
    std::ranges::sort(sorted, std::greater(), [](const LogEntry& entry) { return std::pair(entry.at, entry.n); });
    return sorted;
}

}  // namespace velkor
