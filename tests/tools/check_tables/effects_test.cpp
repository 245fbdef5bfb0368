#include "check_tables/effects.h"

#include "models/effects/file/effect_file.h"

#include <gmock/gmock.h>

namespace tables_check {
namespace {

using namespace velkor;
using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::IsEmpty;

std::set<std::string> mistakes(const std::string& json, bool ends = true) {
    Problems problems;
    check_effect("spark", json, ends, problems);
    return problems.lines();
}

std::string file(EffectPart part, uint32_t flags = 0) {
    EffectFile effect{.flags = flags};
    effect.add(std::move(part));
    return write_effect(effect);
}

TEST(CheckedEffects, AreThoseThatPlayAsTheyWereMeant) {
    SpriteDef waits{.texture = "dot", .opacity = {1, 1, 0, 0, 50, 100}};
    EXPECT_THAT(mistakes(file({.begin = 1, .life = 1, .what = waits})), IsEmpty());
    EXPECT_THAT(mistakes(file({.life = 1, .what = FrameDef{}}, EffectFile::NEVERDIE), false), IsEmpty());
    EXPECT_THAT(mistakes(file({.life = 1, .moving = true, .what = FrameDef{}}, EffectFile::TARGETPOS)), IsEmpty());
}

TEST(CheckedEffects, SayWhatNobodyWouldSee) {
    SpriteDef fades{.texture = "dot", .opacity = Curve::line(1, 0)};
    const std::pair<std::string, const char*> CASES[] = {
        {"{}", "is no effect"},
        {R"({"r":{"t":5,"p":{"tex":"dot","cS":[1,1,1]}}})", "four numbers"},
        {file({.begin = 1, .life = 1, .what = fades}), "fades while it waits"},
        {file({.life = 1, .what = FrameDef{}}, EffectFile::TARGETPOS), "no part says when"},
        {file({.life = 1, .what = FrameDef{}}, EffectFile::NEVERDIE), "nobody stops it"},
    };
    for (const auto& [json, complaint] : CASES) {
        EXPECT_THAT(mistakes(json), ElementsAre(HasSubstr(complaint))) << json;
    }
    EXPECT_THAT(mistakes(file({.begin = 1, .life = 1, .what = FrameDef{}}, EffectFile::NEVERDIE), false),
                ElementsAre(HasSubstr("must begin at once")));
}

}  // namespace
}  // namespace tables_check
