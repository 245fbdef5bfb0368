/*
 * Checks which animation clips a character gets. Class and held items give a set number through
 * sub_type; lib_for gathers the clips of a class and set into one library, falling back to set 0
 * for actions that the set lacks. Clips load in the background, so a first request comes back
 * empty and has to be repeated once the work is done.
 */
#include "engine/base/text.h"
#include "wardrobe.h"

namespace velkor {
namespace {

using testing::ElementsAre;

using PcClipsTest = WardrobeTest;

// Gives "entry=clip" in the library's order, so that a test sees both the name to play and the
// clip behind it.
std::vector<std::string> names(const ClipLibraryPtr& library) {
    std::vector<std::string> out;
    for (const ClipLibrary::Entry& entry : library->entries()) {
        out.push_back(entry.name + "=" + entry.clip->name);
    }
    return out;
}

TEST_F(PcClipsTest, TheWeaponDecidesTheSetOfClips) {
    std::string items = "{";
    for (int kind = 0; kind <= 25; ++kind) {
        // An item's id repeats its kind and hand, so {22, 0} is an item of kind 22 and hand 0.
        // That makes 26 * 4 = 104 items.
        for (int hand = 0; hand < 4; ++hand) {
            items += format(R"("%d,%d": ["x", "", 0, 0, 0, 5, %d, %d, 1, 0, 0, 0, 0, 0, 0],)", kind, hand, kind, hand);
        }
    }
    // Overwrites the comma after the last item, which JSON would not accept.
    items.back() = '}';
    table("items", items);
    item_db().load_all();
    auto set = [](int class_index, int kind, int hand = 0, Id left = {}) {
        Worn worn;
        worn[Slot::RIGHT_HAND] = {uint16_t(kind), uint16_t(hand)};
        worn[Slot::LEFT_HAND] = left;
        return PcModel::sub_type(class_index, worn);
    };
    const Id shield{1, 0}, arrows{7, 0};
    EXPECT_EQ(PcModel::sub_type(0, {}), 0);
    // With a shield on the left, hand 1 gives set 2, while hands 0 and 2 give 3. Arrows on the
    // left change nothing: the set stays 1.
    EXPECT_THAT((std::array{set(0, 1), set(0, 1, 1, shield), set(0, 1, 0, shield), set(0, 1, 2, shield), set(0, 1, 3),
                            set(0, 1, 0, arrows)}),
                ElementsAre(1, 2, 3, 3, 9, 1));
    EXPECT_THAT((std::array{set(0, 2), set(0, 2, 1), set(0, 2, 0, shield), set(0, 2, 3)}), ElementsAre(11, 12, 14, 13));
    EXPECT_THAT(
        (std::array{set(0, 0), set(0, 3), set(0, 6), set(0, 7), set(0, 19), set(0, 20), set(0, 21), set(0, 25)}),
        ElementsAre(0, 4, 15, 6, 28, 27, 29, 0));
    EXPECT_THAT((std::array{set(10, 22), set(10, 23), set(10, 24)}), ElementsAre(19, 18, 19));
    // The class counts as well: kind 22 gives 19 for class 10, but 11, 26 and 0 for classes 7, 15
    // and 16.
    EXPECT_THAT((std::array{set(7, 22), set(7, 23), set(15, 22), set(16, 22)}), ElementsAre(11, 1, 26, 0));
}

TEST_F(PcClipsTest, ALibraryHoldsWhatIsThere) {
    // The keys pair an action with a set. The blows have a gap in the middle, and a row that is
    // empty or not a list has to be passed over.
    table("pc/classanim", R"({"0": {"a": {"0,2": ["gone", "m_stay"], "2,0": ["m_stay"], "4,0": ["Hit", "gone", "Hit"],
                                          "3,0": [], "6,2": "no list"}}})");
    clip("hit", "Bip01");
    ClipLibraryPtr library;
    // The library stays null until its clips are loaded.
    while (!(library = models.lib_for(0, 2))) {
        finish_background_work();
    }
    // No standing, although the list's second clip exists; walking and blows as without a weapon.
    EXPECT_THAT(names(library), ElementsAre("walk=m_stay", "att01=hit", "att03=hit"));
    EXPECT_EQ(models.lib_for(0, 2), library);
}

TEST_F(PcClipsTest, CharactersPlayTheClipsOfTheirClass) {
    Own<Node3D> made = dress({.cls = 1});
    auto& skeleton = *made->first<Skeleton>();
    auto& player = *made->first<AnimationPlayer>();
    Tree::main().root().add(std::move(made));
    ASSERT_TRUE(player.play("stay"));
    // Advancing by 0 applies the clip's pose at its start without moving on in time.
    player.advance(0);
    EXPECT_EQ(skeleton.local_pose(skeleton.find_bone("Bip01_Head")).origin.y, 1);
}

TEST_F(PcClipsTest, ASkillsClipIsLoadedForAllOfTheKind) {
    table("pc/classanim", R"({"0": {"a": {"0,0": ["m_stay"], "9,0": ["Cast"]}}})");
    clip("cast", "Bip01");
    Own<Node3D> one = dress({.cls = 1}), other = dress({.cls = 1});
    auto* player = one->first<AnimationPlayer>();
    const Value an = List{9, 2};
    // An empty name means that there is nothing to play yet; this first call starts the loading.
    EXPECT_EQ(models.skill_clip(player, 1, an), "");  // on its way
    finish_background_work();
    EXPECT_EQ(models.skill_clip(player, 1, an), "sk_9_2");
    EXPECT_EQ(player->clip("sk_9_2")->name, "cast");
    // The other character never asked for the clip and has it all the same, because both are of
    // one kind.
    EXPECT_TRUE(other->first<AnimationPlayer>()->has("sk_9_2"));

    // An empty name is also the answer to a missing player, to a list that is too short and to an
    // action without a row in the table.
    EXPECT_EQ(models.skill_clip(nullptr, 1, an), "");
    EXPECT_EQ(models.skill_clip(player, 1, List{9}), "");
    EXPECT_EQ(models.skill_clip(player, 1, List{8, 0}), "");
}

}  // namespace
}  // namespace velkor
