/*
 * Plays effects through Fx and looks at what comes out: the quads in the main stage's space, the
 * mesh nodes, the sounds asked for and the counts of live and played effects. Tests write an
 * effect into the files in memory, start it by name and advance the tree with pass(). Results are
 * read after a pass, because that is when the quads are built. Positions given to play() are in
 * effect space, which mirrors the world's x axis, so places() converts back before comparing.
 */
#include "models/effects/fx.h"

#include "engine/files/pack_writer.h"
#include "engine/render/space_arrays.h"
#include "engine/scene/camera_node.h"
#include "engine/scene/stage.h"
#include "models/effects/nodes/n_part.h"
#include "wardrobe.h"

namespace velkor {
namespace {

using ::testing::ElementsAre;
using ::testing::Eq;
using ::testing::FloatNear;
using ::testing::IsEmpty;
using ::testing::SizeIs;

// Lives are given in seconds, so a life of 0.1 is six of these frames.
constexpr float FRAME = 1 / 60.f;

// Plays effects that are written within the tests. The camera stands 100 units in front of the origin.
class FxTest : public WardrobeTest {
protected:
    FxTest() { world.add<CameraNode>().look({0, 0, 100}, {}); }
    ~FxTest() override {
        // A test may free the world itself, which clears the handle; freeing it again through the
        // plain reference would touch a dead node.
        if (alive) {
            world.free();
        }
        Tree::main().end_frame();
    }

    // Effects are kept for the whole run, so each has a name of its own.
    std::string file(const EffectFile& effect) { return raw(write_effect(effect)); }
    std::string raw(std::string json) {
        // Static, so that the numbers go on from one test to the next and no name meets an effect
        // kept from an earlier one.
        static int last = 0;
        std::string name = "effect" + std::to_string(++last);
        FilesInMemory::all()["data/fx/eff/" + name + ".json"] = std::move(json);
        return name;
    }
    std::string file(EffectPart part, uint32_t flags = 0) {
        EffectFile effect{.flags = flags};
        effect.add(std::move(part));
        return file(effect);
    }
    void pass(int frames, double seconds = FRAME) {
        for (int i = 0; i < frames; ++i) {
            Tree::main().update(seconds);
            Tree::main().end_frame();
        }
    }
    // The middle of all quads that are seen, in effect space.
    static std::vector<Vec3> places() {
        std::vector<Vec3> all;
        // Entries may be null, and a quad is four corners in a row. The first and the fourth lie
        // opposite each other, so halfway between them is the middle.
        for (const auto& thing : Stage::main().space()->quads) {
            for (size_t i = 0; thing && i < thing->list.count; i += 4) {
                all.push_back(g2w((thing->list.corners[i].position + thing->list.corners[i + 3].position) / 2));
            }
        }
        return all;
    }
    // The length of one edge of the first quad found, or 0 if nothing is drawn. It is meaningful
    // only while a single effect shows.
    static float side() {
        for (const auto& thing : Stage::main().space()->quads) {
            if (thing && thing->list.count > 0) {
                return distance(thing->list.corners[0].position, thing->list.corners[1].position);
            }
        }
        return 0;
    }
    static SpriteDef dot() { return {.texture = "dot"}; }
    static auto near(Vec3 at, float within = 0.01f) {
        return testing::Truly([=](Vec3 v) { return distance(v, at) <= within; });
    }

    Node& world = Tree::main().root().add<Node3D>();
    // Must be declared after `world`, whose node it points at.
    Ref<Node> alive = &world;
    Fx& fx = world.add<Fx>();
};

// ---- starting and ending

TEST_F(FxTest, HandlesOutliveTheirEffects) {
    Ref<FxInst> effect = fx.play(file({.life = 0.05f, .what = dot()}), {});
    ASSERT_TRUE(effect);
    pass(1);
    EXPECT_THAT(places(), SizeIs(1));
    // Six frames are 0.1 seconds, past the life of 0.05. The handle is empty by then, and stopping
    // an empty one does nothing.
    pass(5);
    EXPECT_FALSE(effect);
    EXPECT_THAT(places(), IsEmpty());
    fx.stop(effect);
    fx.stop(nullptr);
    EXPECT_THAT(fx.live(), Eq(0u));
}

TEST_F(FxTest, WhatIsNoEffectIsNotPlayed) {
    for (const std::string& name : {std::string(), std::string("null"), std::string("missing"), raw("{"), raw("{}")}) {
        EXPECT_FALSE(fx.play(name, {})) << name;
    }
    // Refused effects do not count as played.
    EXPECT_THAT(fx.played(), Eq(0));
}

TEST_F(FxTest, AMissingEffectIsThereWhenItsPackIs) {
    EXPECT_FALSE(fx.play("late", {}));
    FilesInMemory::all()["data/fx/eff/late.json"] = write_effect({.parts = {{.life = 1}}});
    // The file is there now, but the failed search is remembered, so it is still not found.
    EXPECT_FALSE(fx.play("late", {}));
    std::string pack = testing::TempDir() + "late.pck";
    PackWriter writer(pack);
    // The pack holds something unrelated: mounting any pack is what makes Fx search again.
    ASSERT_TRUE(writer.add("any", "thing") && writer.finish());
    ASSERT_TRUE(resources().mount(pack, Mount::KEEP));
    EXPECT_TRUE(fx.play("late", {}));
}

TEST_F(FxTest, OnlySoManyAndOnlySoFar) {
    std::string name = file({.life = 1, .what = dot()});
    fx.max_live = 2;
    // With `max_live` at 2 three effects start and the fourth is refused.
    for (bool plays : {true, true, true, false}) {
        EXPECT_THAT(bool(fx.play(name, {})), Eq(plays));
    }
    // 1.1 seconds, so the first three are over before the looping ones are counted.
    pass(11, 0.1);
    for (bool plays : {true, true, true, false}) {
        EXPECT_THAT(bool(fx.play(name, {.loop = true})), Eq(plays));
    }
    // Three loops are still running, but they do not use up the room for effects that play once.
    EXPECT_TRUE(fx.play(name, {})) << "a blow among many who wear lanterns";
    fx.max_live = 100;
    fx.max_dist = 450;
    // The camera stands at z = 100, so these are 751 and 749 units away. With `max_dist` at 450
    // the limit lies between the two.
    EXPECT_FALSE(fx.play(name, {.pos = Vec3{0, 0, 100 - 751}}));
    EXPECT_TRUE(fx.play(name, {.pos = Vec3{0, 0, 100 - 749}}));
}

TEST_F(FxTest, EffectsMayEndEachOtherWhileTheyPlay) {
    std::string name = file({.life = 0.1f, .moving = true, .what = dot()});
    // `second` is captured by reference while still empty and is filled by the next statement,
    // before a pass can run the callback.
    Ref<FxInst> second, first = fx.play(name, {.on_arrive = [&] { fx.stop(second); }});
    second = fx.play(name, {.on_arrive = [&] {
                         fx.stop(first);
                         fx.stop(second);
                         fx.play(name, {});
                     }});
    pass(10);
    EXPECT_FALSE(first);
    EXPECT_FALSE(second);
    // The one left was started in the second effect's callback, since nothing else here starts
    // one. An effect may thus be ended, or end itself, while Fx is going through its list.
    EXPECT_THAT(fx.live(), Eq(1u));
    pass(1);
    // The hardest case: the callback frees Fx itself along with the world, and the tree goes on
    // updating.
    fx.play(name, {.on_arrive = [&] { world.free(); }});
    pass(10);
}

TEST_F(FxTest, SoundsStartAlsoForWhatIsNotShown) {
    // There is a sound list for "loud" but no effect of that name. A number in the list serves as
    // a name too, and the entry that leads out of the folder gives no sound.
    table("fx/effsnd", R"({"loud": ["boom", 7, "../secret"]})");
    std::vector<std::string> heard;
    std::vector<std::optional<Vec3>> from;
    fx.play_sound = [&](const std::string& path, std::optional<Vec3> place, float volume) {
        heard.push_back(path);
        from.push_back(place);
        EXPECT_THAT(volume, FloatNear(0.675f, 0.001f));
    };
    fx.listener = [] { return Vec3{5, 0, 0}; };
    EXPECT_FALSE(fx.play("Loud.egp", {.pos = Vec3{30, 0, 0}}));
    EXPECT_THAT(heard, ElementsAre("data/fx/sfx/boom.mp3", "data/fx/sfx/7.mp3"));
    // Sounds are placed in the world, hence the turned sign of x.
    EXPECT_THAT(from[0], Eq(Vec3{-30, 0, 0}));
    // This is 5.5 in the world, half a unit from the listener: so near, the sound comes without a
    // place.
    fx.play("loud", {.pos = Vec3{-5.5f, 0, 0}});
    EXPECT_THAT(from.back(), Eq(std::nullopt));
    fx.play("", {});
    // Two sounds from each of the two plays; an empty name adds none.
    EXPECT_THAT(heard, SizeIs(4));
}

TEST_F(FxTest, AnEffectThatStartsItselfEndsSomeDay) {
    std::string name = raw(R"({"r":{"t":20,"l":0.01,"p":{"file":"again"}}})");
    // The effect names "again" as its successor, but raw() picks names itself, so the text is
    // copied to the name it refers to.
    FilesInMemory::all()["data/fx/eff/again.json"] = FilesInMemory::all()["data/fx/eff/" + name + ".json"];
    fx.play("again", {});
    pass(60);
    EXPECT_THAT(fx.live(), Eq(0u));
    // The chain breaks off by itself after the eighth play.
    EXPECT_THAT(fx.played(), Eq(8));
}

// ---- where it stands

TEST_F(FxTest, FollowsAPlaceUntilThatIsGone) {
    std::optional<Vec3> place = Vec3{1, 2, 3};
    std::string forever = file({.life = 1, .what = dot()}, EffectFile::NEVERDIE);
    // `pos` may be a function that is asked again while the effect plays. When it has no answer
    // the effect ends, even one marked NEVERDIE.
    Ref<FxInst> effect = fx.play(forever, {.pos = [&] { return place; }});
    pass(1);
    EXPECT_THAT(places(), ElementsAre(near({1, 2, 3})));
    place = {4, 5, 6};
    pass(100);
    EXPECT_THAT(places(), ElementsAre(near({4, 5, 6})));
    place.reset();
    pass(1);
    EXPECT_FALSE(effect);
}

TEST_F(FxTest, TravelsToItsTargetAndSaysSoOnce) {
    EffectFile bird{.flags = EffectFile::TARGETPOS, .height = 1};
    bird.add({.life = 1, .moving = true, .what = dot()});
    // Draws nothing but lasts longer than the moving part, which makes one round two seconds long.
    bird.add({.life = 2, .what = FrameDef{}});
    int arrived = 0;
    Ref<FxInst> effect = fx.play(
        file(bird), {.pos = Vec3{10, 0, 0}, .target = Vec3{20, 0, 0}, .loop = true, .on_arrive = [&] { ++arrived; }});
    pass(30);
    // Half of the one-second flight from 10 to 20, raised by the effect's height of 1.
    EXPECT_THAT(places(), ElementsAre(near({15, 1, 0})));
    EXPECT_THAT(arrived, Eq(0));
    // Four more seconds take the loop through further rounds, yet the arrival is told a single
    // time.
    pass(60 * 4);
    EXPECT_THAT(arrived, Eq(1));
    EXPECT_TRUE(effect);
}

TEST_F(FxTest, TurnsWithItsCaller) {
    EffectPart ahead{.local = Placement::moved({10, 0, 0}), .life = 1, .what = dot()};
    std::string name = file(ahead);
    // A `yaw` of 0 shows the part on the opposite side from a `rot_y` of 0. The scale stretches
    // the offset as well: 10 becomes 20.
    struct {
        FxOptions options;
        Vec3 at;
    } cases[] = {{{.rot_y = 0}, {10, 0, 0}},
                 {{.yaw = 0}, {-10, 0, 0}},
                 {{.yaw = 0, .rot_y = PI / 2}, {0, 0, -10}},
                 {{.rot_y = 0, .scale = 2}, {20, 0, 0}}};
    for (const auto& c : cases) {
        Ref<FxInst> effect = fx.play(name, c.options);
        pass(1);
        EXPECT_THAT(places(), ElementsAre(near(c.at)));
        // Stopped before the next case, so that places() finds one quad at a time.
        fx.stop(effect);
    }
}

TEST_F(FxTest, FramesCarryWhatHangsInThem) {
    EffectFile effect;
    size_t moving =
        effect.add({.local = Placement::moved({0, 1, 0}), .life = 5, .what = TurnDef{.velocity = {0, 2, 0}}});
    size_t plain = effect.add({.local = Placement::moved({3, 0, 0}), .life = 5, .what = FrameDef{11}}, moving);
    effect.add({.life = 5, .what = dot()}, plain);
    effect.add({.local = Placement::moved({0, 0, 7}), .life = 5, .what = dot()});
    fx.play(file(effect), {.rot_y = 0});
    pass(60);
    // After a second the turning part has risen from 1 to 1 + 2 = 3, and the frame inside it adds
    // 3 along x. The wider tolerance allows for a frame of movement, 2 / 60 = 0.033. The last part
    // has no parent and stays.
    EXPECT_THAT(places(), ElementsAre(near({3, 3, 0}, 0.05f), near({0, 0, 7})));
}

TEST_F(FxTest, ArrivesAndStartsAnother) {
    std::string burst = file({.life = 1, .what = dot()});
    std::string flight = file({.life = 0.2f, .what = ArrivalDef{burst}});
    fx.play(flight, {.target = Vec3{9, 0, 0}});
    // Ten frames are short of the 12 that a life of 0.2 takes; the next five pass it, and the
    // burst appears at the target.
    pass(10);
    EXPECT_THAT(places(), IsEmpty());
    pass(5);
    EXPECT_THAT(places(), ElementsAre(near({9, 0, 0})));
}

TEST_F(FxTest, OneThatNeverEndsStartsAnotherOnceAndOneThatBeginsAnewEachTime) {
    // 50 frames are 0.83 seconds. A round lasts 0.4 and arrives 0.2 into it, so the looping effect
    // starts others at 0.2 and 0.6. The dots live for 9 seconds, so the one from the first case is
    // still counted: 1 + 2.
    for (auto [flags, started] : {std::pair(uint32_t(EffectFile::NEVERDIE), 1u), {0u, 1u + 2u}}) {
        EffectFile rain{.flags = flags};
        rain.add({.life = 0.2f, .what = ArrivalDef{file({.life = 9, .what = dot()})}});
        rain.add({.life = 0.4f, .what = FrameDef{}});
        fx.play(file(rain), {.target = Vec3{9, 0, 0}, .loop = true});
        pass(50);
        EXPECT_EQ(places().size(), started);
    }
}

// ---- how parts look

TEST_F(FxTest, SpritesAreAsLargeAsTheyShouldBe) {
    auto size = [&](SpriteDef def, float scale) {
        Ref<FxInst> effect = fx.play(file({.life = 1, .what = def}), {.scale = scale});
        pass(1);
        // Stopping leaves the quads of the last pass in place, so side() can still measure them,
        // and the next call starts without this effect.
        fx.stop(effect);
        return side();
    };
    SpriteDef def = dot();
    def.size = Curve::steady(6);
    EXPECT_THAT(size(def, 2), FloatNear(6, 0.01f));
    def.flags = SpriteDef::TURNING;
    // A turning sprite of size 6 has an edge of 3 * 1.414 = 4.24.
    EXPECT_THAT(size(def, 1), FloatNear(3 * std::sqrt(2.f), 0.01f));
    def.flags = SpriteDef::SAME_ON_SCREEN;
    def.size = Curve::steady(2);
    // The scale of 5 makes no difference to this kind.
    EXPECT_THAT(size(def, 5), FloatNear(2, 0.01f));
}

TEST_F(FxTest, ASpriteThatBeginsLateFadesWhileItWaits) {
    SpriteDef def = dot();
    // Both sprites wait a second before they show. At 1.5 seconds this one has already faded out,
    // because its opacity runs on during the wait; the steady one at x = 5 is seen.
    def.opacity = {1, 1, 1, 0, 10, 50};
    fx.play(file({.begin = 1, .life = 1, .what = def}), {});
    def.opacity = Curve::steady(1);
    fx.play(file({.local = Placement::moved({5, 0, 0}), .begin = 1, .life = 1, .what = def}), {.rot_y = 0});
    pass(30);
    EXPECT_THAT(places(), IsEmpty());
    pass(60);
    EXPECT_THAT(places(), ElementsAre(near({5, 0, 0})));
}

TEST_F(FxTest, SheetsRunInCirclesOrBackAndForth) {
    auto frames = [](bool back_and_forth) {
        Seq seq({2, 2, 0.1f}, back_and_forth);
        std::vector<int> seen;
        for (int i = 0; i < 8; ++i) {
            seen.push_back(seq.frame());
            // Two and a half times the 0.1 seconds of a picture, yet a tick moves on by one
            // picture and skips none.
            seq.wait(0.25f);
            seq.tick();
        }
        return seen;
    };
    EXPECT_THAT(frames(false), ElementsAre(0, 1, 2, 3, 0, 1, 2, 3));
    EXPECT_THAT(frames(true), ElementsAre(0, 1, 2, 3, 2, 1, 0, 1));
    // Picture 5 of four columns and two rows is column 1, row 1: from 0.25 to 0.5 across and from
    // 0.5 to 1 down.
    EXPECT_THAT(co({4, 2}, 5), ElementsAre(Vec2{0.25f, 0.5f}, Vec2{0.5f, 0.5f}, Vec2{0.25f, 1}, Vec2{0.5f, 1}));
}

TEST_F(FxTest, MeshesAreSeenAsLongAsTheirEffect) {
    // Any mesh will do, so a hair of the wardrobe serves as the petal.
    FilesInMemory::all()["data/fx/effmesh/petal.glb"] = FilesInMemory::all()["data/pc/parts/m_hair00.glb"];
    auto shown = [this] {
        auto meshes = fx.all<MeshNode>();
        return std::ranges::count_if(meshes, [](const MeshNode* mesh) { return mesh->visible_in_tree(); });
    };
    EmitterDef def{.flags = EmitterDef::MESHES | EmitterDef::FIVEFOLD, .rate = 60, .spark_life = 5, .mesh = "Petal.x"};
    Ref<FxInst> petals = fx.play(file({.life = 1, .what = def}), {});
    // The mesh is loaded in the background, so that work is finished before each frame.
    for (int i = 0; i < 20; ++i) {
        finish_background_work();
        pass(1);
    }
    EXPECT_THAT(shown(), Eq(48));
    fx.stop(petals);
    // Without another pass: stopping hides the meshes at once.
    EXPECT_THAT(shown(), Eq(0));

    SolidDef solid{.flags = SolidDef::SIZED, .mesh = "petal", .size = Curve::steady(10)};
    fx.play(file({.local = Placement::moved({0, 3, 0}), .life = 1, .what = solid}), {.pos = Vec3{7, 0, 0}, .scale = 2});
    pass(1);
    ASSERT_THAT(shown(), Eq(1));
    // The mesh sits two nodes below the one that carries the part's placement. That one is in the
    // world, so x = 7 of effect space reads -7 here.
    const Placement& at = fx.first<MeshNode>()->parent3d()->parent3d()->global();
    EXPECT_THAT(at.origin, near({-7, 6 * 2, 0}));
    EXPECT_THAT(length(at.y), FloatNear(8, 0.01f));
}

TEST_F(FxTest, SquaresLieOnTheGround) {
    GroundDef def{
        .flags = GroundDef::ON_GROUND, .texture = "ring", .size = Curve::steady(10), .decal = true, .area = 3};
    std::string name = file({.life = 1, .what = def});
    fx.play(name, {});
    pass(1);
    // Without `ground_cb` there is no height to lie on, and nothing is drawn.
    EXPECT_THAT(places(), IsEmpty());
    fx.ground_cb = [](float x, float, float) { return x + 5; };
    pass(1);
    // The ground at x = 0 is 5 high and the square lies 0.3 above it. Its edge is the size of 10
    // times the area of 3.
    EXPECT_THAT(places(), ElementsAre(near({0, 5.3f, 0})));
    EXPECT_THAT(side(), FloatNear(30, 0.01f));
}

TEST_F(FxTest, BoltsAndTrails) {
    fx.play(file({.life = 1, .what = BoltDef{.texture = "bolt", .pieces = 40, .bolts = 2}}), {});
    pass(1);
    // 40 pieces for each of two bolts would be 80; the number of pieces is limited.
    EXPECT_THAT(places(), SizeIs(32));
    // Lets the bolts end, so that the trail is alone in the counts below.
    pass(70);
    Vec3 head;
    // Just under six frames, so rounding cannot decide the count: points aged 0 to 5 frames
    // remain, and six points make five pieces.
    fx.play(file({.life = 1, .what = TrailDef{.texture = "streak", .point_life = 0.0995f}}),
            {.pos = [&] { return head; }});
    pass(10);
    // A head that does not move leaves no trail.
    EXPECT_THAT(places(), IsEmpty());
    for (int i = 0; i < 30; ++i) {
        head.x += 1;
        pass(1);
    }
    EXPECT_THAT(places(), SizeIs(5));
}

// ---- sparks

EmitterDef sparks() { return {.texture = "dot", .rate = 200, .spark_life = 5}; }

// Sparks live for 5 seconds, so after one second the number seen is the number born. A rate of 200
// comes down to 60 a second at either frame rate, FIVEFOLD turns 20 into 100, and a quality of
// 0.45 turns 10 into 4.5, which the tolerance of 1 covers.
TEST_F(FxTest, SparksComeAsFastAsFramesAllow) {
    struct {
        uint32_t flags;
        int rate;
        float quality;
        double seconds;
        size_t after_a_second;
    } cases[] = {{0, 200, 1, 1 / 60., 60},
                 {0, 200, 1, 1 / 30., 60},
                 {EmitterDef::FIVEFOLD, 20, 1, 1 / 60., 100},
                 {0, 10, 0.45f, 1 / 30., 5},
                 {EmitterDef::SILENT, 10, 1, 1 / 30., 0}};
    for (const auto& c : cases) {
        EmitterDef def = sparks();
        def.flags = c.flags;
        def.rate = c.rate;
        fx.quality = c.quality;
        Ref<FxInst> effect = fx.play(file({.life = 2, .what = def}), {});
        pass(int(std::lround(1 / c.seconds)), c.seconds);
        EXPECT_NEAR(double(places().size()), double(c.after_a_second), 1) << c.rate;
        fx.stop(effect);
        // Clears the quads of the stopped effect before the next case counts.
        pass(1);
    }
}

TEST_F(FxTest, AnEmitterWaitsForItsLastSpark) {
    EmitterDef def = sparks();
    def.spark_life = 0.5f;
    def.speed = 60;
    Ref<FxInst> effect = fx.play(file({.life = 0.1f, .what = def}), {});
    pass(12);
    size_t born = places().size();
    EXPECT_THAT(born, testing::Ge(4u));
    // At 0.4 seconds the emitter is long over, but its sparks live for 0.5: none has gone and none
    // has been added.
    pass(12);
    EXPECT_THAT(places(), SizeIs(born));
    EXPECT_THAT(places()[0].y, testing::Gt(15));
    // 44 frames are 0.73 seconds, past 0.1 + 0.5, when the last spark is gone and the effect may
    // end.
    pass(20);
    EXPECT_FALSE(effect);
}

TEST_F(FxTest, SparksCarryEffectsAndTakeThemAlong) {
    std::string carried = file({.life = 1, .what = dot()}, EffectFile::NEVERDIE);
    EmitterDef def = sparks();
    def.flags = EmitterDef::WITH_EFFECT;
    def.effect = carried;
    def.speed = 60;
    // Without a texture the sparks draw nothing themselves, so the places found are those of the
    // carried effects.
    def.texture.clear();
    Ref<FxInst> effect = fx.play(file({.life = 1, .what = def}), {});
    pass(30);
    EXPECT_THAT(fx.live(), testing::Gt(20u));
    EXPECT_THAT(places().back().y, testing::Gt(15));
    fx.stop(effect);
    // The carried effects would never end by themselves; they go with the emitter that started
    // them.
    EXPECT_THAT(fx.live(), Eq(0u));
}

// Puts the same odd value into many parameters at once, as well as into the flags and the start,
// for ten kinds of part. There is nothing to expect but that reading, playing and stopping get
// through it. 1e300 fits neither a float nor an int, and -2147483649 is one below the smallest
// 32-bit int.
TEST_F(FxTest, OddNumbersDoNoHarm) {
    for (const char* kind : {"2", "3", "4", "5", "6", "7", "8", "9", "16", "20"}) {
        for (const char* number : {"0", "-1", "1e300", "-2147483649", "[]", "null"}) {
            std::string parameters = "{";
            for (const char* key :
                 {"flag",  "pps", "life", "lifeV", "col", "row",   "aniTime", "div",  "bolts",   "rangeRate",
                  "sizeS", "sS",  "aS",   "aR1",   "aR2", "speed", "lenS",    "wOut", "rotType", "power"}) {
                parameters += "\"" + std::string(key) + "\":" + number + ",";
            }
            parameters += R"("tex":"dot","texOut":"dot","file":"null"})";
            std::string head = std::string(R"({"f":)") + number + R"(,"r":{"t":)" + kind + R"(,"b":)" + number;
            Ref<FxInst> effect = fx.play(raw(head + R"(,"l":1,"p":)" + parameters + "}}"), {});
            pass(3, 0.2);
            fx.stop(effect);
        }
    }
}

}  // namespace
}  // namespace velkor
