#include "play/clubs/club_marks.h"

#include "engine/net/dispatcher.h"
#include "play/clubs/club.h"
#include "service/net.h"

namespace velkor {
namespace {

const GamePart<ClubMarks> MADE;

}  // namespace

ClubMarks::ClubMarks(GameHost& game) : _game(game) {
    game.dispatcher.on(_life, "clubMark", this, &ClubMarks::take_mark);
    net().ended.connect(_life, [this] { _asked.clear(); });
}

Picture ClubMarks::mark_tex(int64_t id, int64_t version) {
    uint32_t club = Club::real_id(id);
    if (club == 0) {
        return {};
    }
    auto found = _marks.find(club);
    bool is_known = found != _marks.end() && (version == 0 || found->second.version == version);
    if (!is_known && _asked.emplace(club, version).second) {
        net().send({{"c", "clubMark"}, {"id", club}});
    }
    return found == _marks.end() ? Picture() : found->second.picture;
}

const MarkPixels* ClubMarks::mark_image(int64_t id) const {
    auto found = _marks.find(Club::real_id(id));
    return found == _marks.end() ? nullptr : &found->second.pixels;
}

void ClubMarks::mark_forget(int64_t id) {
    uint32_t club = Club::real_id(id);
    _marks.erase(club);
    std::erase_if(_asked, [club](const auto& asked) { return asked.first == club; });
    mark_tex(id);
}

void ClubMarks::take_mark(const Value& m) {
    uint32_t club = truth(m, "own") ? _game.part<Club>().id() : Club::real_id(integer(m, "club"));
    std::optional<MarkPixels> pixels = read_mark(text(m, "argb"));
    if (club == 0 || !pixels) {
        return;
    }
    int64_t version = integer(m, "ver");
    _marks[club] = {version, *pixels, mk_tex(*pixels)};
    _asked.emplace(club, version);
    changed(club);
}

}  // namespace velkor
