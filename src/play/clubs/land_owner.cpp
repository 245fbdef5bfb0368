// The mark of the club that owns the land on which the player is, below the menu button. A tap tells its name.
#include "core/notices.h"
#include "engine/net/dispatcher.h"
#include "engine/ui/containers.h"
#include "engine/ui/picture_box.h"
#include "hud/overlay_of.h"
#include "play/clubs/club.h"
#include "play/clubs/club_marks.h"

namespace velkor {
namespace {

// Remembers the owner named by the last land message and shows its mark. The box on the overlay is
// made late, when there is a first picture to put in it, and is afterwards only hidden and shown.
class LandOwner {
public:
    explicit LandOwner(GameHost& game) : _game(game) {
        game.dispatcher.watch(_life, "land", this, &LandOwner::take_land);
        // The picture can arrive after the land message that needs it. Marks of other clubs are
        // passed over.
        game.part<ClubMarks>().changed.connect(_life, [this](uint32_t club) {
            if (club == _club) {
                show();
            }
        });
    }

private:
    void take_land(const Value& m) {
        _club = Club::real_id(integer(m, "guid"));
        _version = integer(m, "gver");
        _name = text(m, "gname");
        show();
    }

    void show() {
        Picture mark = _game.part<ClubMarks>().mark_tex(_club, _version);
        // Without a box, an empty mark ends it here and nothing is built; a mark that finds no
        // overlay waits for the next call. With a box, an empty mark goes on to hide it, so the
        // former owner's mark does not linger.
        if (!_mark && (!mark || !build())) {
            return;
        }
        _mark->first<PictureBox>()->set_picture(mark);
        _mark->set_visible(bool(mark));
    }

    // Larger than it looks, for the thumb.
    bool build() {
        constexpr Vec2 MARK{24, 16};
        HudOverlay* overlay = overlay_of(_game);
        if (!overlay) {
            return false;
        }
        _mark = &overlay->add<Padding>(10.f, 4.f, 2.f, 14.f);
        _mark->name = "land owner";
        _mark->add<PictureBox>(Picture(), MARK);
        // The box takes the taps itself, padding included, which makes the 24 by 16 picture easier
        // to hit.
        _mark->set_pointer_mode(PointerMode::STOP);
        _mark->pointed.connect([this](const PointerEvent& event) {
            if (event.left_press() && _club != 0) {
                _game.notices.toast("ผู้ครองพื้นที่: คลับ " + _name);
            }
        });
        _mark->shrink_to_content();
        // Places the box by its own size: right edges in line, top at the menu's lower edge. With
        // the menu ending at 400 and a box 36 wide, it starts at 364.
        overlay->edge().add(UpperEdge::LAND, *_mark, [this](Vec2, Vec2 size) {
            Rect menu = _game.phone->top.area();
            return Vec2{menu.right() - size.x, menu.bottom()};
        });
        return true;
    }

    GameHost& _game;
    uint32_t _club = 0;  // 0 when nobody owns it
    int64_t _version = 0;
    std::string _name;
    Ref<Padding> _mark;
    Life _life;
};

const GamePart<LandOwner> MADE;

}  // namespace
}  // namespace velkor
