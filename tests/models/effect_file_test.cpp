/*
 * Checks that effect descriptions survive writing and reading, and how the reader treats
 * incomplete or unusable text. An EffectFile holds its parts in a flat list in which a part names
 * its parent by index, while the JSON nests them. The tests therefore go through write_effect()
 * and read_effect() or feed hand-written JSON to the reader. The last test covers how names of
 * several spellings become lookup keys.
 */
#include "models/effects/file/effect_file.h"

#include "engine/base/value.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

using ::testing::Eq;

// Builds an effect with one part of each kind used here, so that the round trip passes through
// each kind's own fields. add() returns the new part's index, which later calls pass as the
// parent: the emitter hangs in the frame, which hangs in the turning part.
EffectFile everything() {
    EffectFile effect{.flags = EffectFile::TARGETPOS | EffectFile::SLOWFAST, .height = 2.5f};
    size_t turning =
        effect.add({.local = Placement::turned(Vec3{0, 1, 0}).at({1, 2, 3}),
                    .begin = 0.1f,
                    .life = 2,
                    .moving = true,
                    .what = TurnDef{.flags = TurnDef::ANY_TURN, .velocity = {0, 3, 0}, .spin = {0, 6, 0}}});
    effect.add({.life = 1,
                .what = SpriteDef{.flags = SpriteDef::TURNING,
                                  .texture = "star",
                                  .blend = SpriteBlend::ADD_2,
                                  .color = {1, 0.5f, 0.1f, 1},
                                  .end_color = Color{1, 0, 0},
                                  .size = Curve::line(4, 12),
                                  .sheet = {4, 4, 0.05f},
                                  .motion = {.velocity = {0, 1, 0}},
                                  .width = 0}},
               turning);
    size_t frame = effect.add({.life = 1, .what = FrameDef{11}}, turning);
    effect.add({.life = 1, .what = EmitterDef{.texture = "dot", .gain = Gain::FOURFOLD, .stretch = {1, 3}}}, frame);
    effect.add({.life = 1, .what = GroundDef{.texture = "ring", .decal = true, .area = 3}});
    effect.add({.life = 1, .what = SolidDef{.mesh = "arrow", .end_size = {1, 2, 1}, .scroll = {0.5f, 0}}});
    effect.add({.life = 1, .what = TrailDef{.texture = "streak", .opacity = 0.5f}});
    effect.add({.life = 1, .what = BoltDef{.texture = "bolt", .width = 3, .bolts = 2}});
    effect.add({.life = 1, .what = ArrivalDef{"burst"}});
    return effect;
}

TEST(EffectFile, IsReadAsItWasWritten) {
    // Parts are compared one by one before the whole, so that a failure names the part and prints
    // what was written.
    EffectFile effect = everything();
    std::optional<EffectFile> again = read_effect(write_effect(effect));
    ASSERT_TRUE(again);
    ASSERT_THAT(again->parts.size(), Eq(effect.parts.size()));
    for (size_t i = 0; i < effect.parts.size(); ++i) {
        EXPECT_TRUE(again->parts[i] == effect.parts[i]) << "part " << i << ": " << write_effect(*again);
    }
    EXPECT_TRUE(*again == effect);
}

// Wraps parameters into a file with a single part of the given kind number. `Def` must be the type
// which that number stands for, or std::get throws. A refused file gives a default `Def`, so a
// check against defaults alone does not prove that the text was read.
template <class Def>
Def only(std::string_view parameters, int kind) {
    std::string file = R"({"r":{"t":)" + std::to_string(kind) + R"(,"p":)" + std::string(parameters) + "}}";
    std::optional<EffectFile> effect = read_effect(file);
    return effect ? std::get<Def>(effect->parts[0].what) : Def();
}

TEST(EffectFile, MissingAndShortListsHaveTheirMeaning) {
    // Three numbers are too few for the start colour, which stays at its default, but enough for
    // the end colour.
    auto sprite = only<SpriteDef>(R"({"cS":[1,0,0],"cE":[0,0,1],"blend":4})", 5);
    EXPECT_THAT(sprite.color, Eq(Color()));
    EXPECT_THAT(sprite.end_color, Eq(Color{0, 0, 1}));
    EXPECT_THAT(sprite.size, Eq(Curve()));
    EXPECT_THAT(sprite.blend, Eq(SpriteBlend::MIX));
    // A missing blend and an unknown one differ: without the key sparks add their light, with 7
    // they mix.
    EXPECT_THAT(only<EmitterDef>("{}", 2).blend, Eq(SparkBlend::ADD));
    EXPECT_THAT(only<EmitterDef>(R"({"blend":7})", 2).blend, Eq(SparkBlend::MIX));
    EXPECT_THAT(only<SolidDef>(R"({"height":[3],"sizeXYZ":"?"})", 4).end_size, Eq(Vec3{1, 1, 1}));
    EXPECT_THAT(only<BoltDef>(R"({"texIn":"b","wIn":4})", 9).width, Eq(4));
    // Parameters that are a list instead of an object leave the defaults, here a length of 30.
    EXPECT_THAT(only<BoltDef>("[1]", 9).length, Eq(30));
}

TEST(EffectFile, MatricesNeedSixteenNumbers) {
    auto local = [](std::string_view numbers) {
        return read_effect(R"({"r":{"m":[)" + std::string(numbers) + "]}}")->parts[0].local;
    };
    // The move stands in the last four numbers. With fifteen numbers, or with a string among
    // sixteen, the whole matrix is dropped and the part stays unmoved, rather than being half
    // filled.
    EXPECT_THAT(local("1,0,0,0, 0,1,0,0, 0,0,1,0, 5,6,7,1"), Eq(Placement::moved({5, 6, 7})));
    EXPECT_THAT(local("1,0,0,0, 0,1,0,0, 0,0,1,0, 5,6,7"), Eq(Placement()));
    EXPECT_THAT(local(R"(1,0,0,0, 0,1,0,0, 0,0,1,0, 5,6,"7",1)"), Eq(Placement()));
}

// Writes a chain in which a part holds the next one under "s", closed by a 0. For two parts that
// is {"r":{"t":5,"s":{"t":5,"s":0}}}, hence one closing brace more than there are parts.
std::string siblings(int count) {
    std::string text = R"({"r":)";
    for (int i = 0; i < count; ++i) {
        text += R"({"t":5,"s":)";
    }
    return text + "0" + std::string(size_t(count) + 1, '}');
}

TEST(EffectFile, ManyPartsStandSideBySide) {
    std::optional<EffectFile> effect = read_effect(siblings(900));
    ASSERT_TRUE(effect);
    EXPECT_THAT(effect->parts.size(), Eq(900u));
    // Though the text nests 900 deep, "s" means beside and not below: even the last part has no
    // parent.
    EXPECT_THAT(effect->parts.back().above, Eq(-1));
}

TEST(EffectFile, WhatIsNoEffectIsRefused) {
    for (std::string_view text : {"", "{", "[]", "{}", R"({"r":[]})", R"({"r":null})", R"({"f":1})"}) {
        EXPECT_FALSE(read_effect(text)) << text;
    }
    // This text has about 1.2 million characters, far less than the next one, so it is refused for
    // the length of its chain and not for its size.
    EXPECT_FALSE(read_effect(siblings(100'000)));
    // Leading blanks are valid JSON and one part is harmless, which leaves the five megabytes as
    // the reason.
    EXPECT_FALSE(read_effect(std::string(5 << 20, ' ') + siblings(1)));
}

TEST(EffectFile, NamesLeadToFiles) {
    // Folders go with either slash, letters become small and the ending is dropped. Texture keys
    // lose ".dds" but keep other endings, so "Dot.png.dds" becomes "dot.png".
    EXPECT_THAT(effect_key("Skill\\FX/Level_Up.EGP"), Eq("level_up"));
    EXPECT_THAT(effect_key("../../level_up.egp"), Eq("level_up"));
    EXPECT_THAT(effect_texture_key("fx\\Dot.png.dds"), Eq("dot.png"));
    EXPECT_THAT(effect_texture_key("dot.psd"), Eq("dot.psd"));
    EXPECT_THAT(effect_mesh_key("Bird.X"), Eq("bird"));
}

}  // namespace
}  // namespace velkor
