#include "check_tables/shapes.h"

#include "engine/files/resources.h"
#include "engine/files/tables.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace tables_check {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Key;

// One table, written in the test.
class OneTable final : public PackagedFiles {
public:
    static std::string& json() {
        static std::string text;
        return text;
    }
    bool exists(std::string_view path) const override { return path == "data/crows.json"; }
    std::optional<std::string> read(std::string_view path) const override {
        return exists(path) ? std::optional(json()) : std::nullopt;
    }
    std::vector<std::string> list(std::string_view) const override { return {}; }
};

std::set<std::string> mistakes(std::string table, const std::string& shape) {
    static bool packaged = (resources().add_packaged(std::make_unique<OneTable>()), true);
    EXPECT_TRUE(packaged);
    OneTable::json() = std::move(table);
    tables().forget();
    Value shapes = *parse_json(R"({"data/crows.json": )" + shape + "}");
    Problems problems;
    Shapes(as_record(shapes)).check("data/crows.json", problems);
    return problems.lines();
}

TEST(Shapes, AcceptWhatFits) {
    EXPECT_THAT(mistakes(R"({"0,1": {"n": "puff", "at": [[1, 2.5], [3, 4]], "hp": [7], "no": 65536}})",
                         R"({"<crow>": {"n": "words", "at": [{"times": 2, "of": "real"}], "x?": "int",
                                       "hp": {"row": ["int 5..7", "text"], "least": 1}, "no": "crow packed"}})"),
                IsEmpty());
}

TEST(Shapes, SayWhatDoesNotFit) {
    const std::pair<const char*, const char*> CASES[] = {
        {R"({"a": 1})", "\"n\" is missing"},
        {R"({"n": 1, "b": 2})", "nobody reads \"b\""},
        {R"({"n": 11})", "11 is not: int 0..10"},
        {R"({"n": "5"})", "is not: int 0..10"},
        {R"({"n": 1, "n": 2})", "n stands there twice"},
        {R"({"n": 1, "l": [1, 2, 3]})", "has 3 values instead of 2"},
        {R"({"n": 1, "c": "0,7"})", "\"0,7\" is not: crow"},
        {R"([1])", "is no record"},
        {R"({"n": )", "is no JSON"},
    };
    for (const auto& [table, complaint] : CASES) {
        std::set<std::string> lines =
            mistakes(table, R"({"n": "int 0..10", "l?": {"times": 2, "of": "int"}, "c?": "crow"})");
        EXPECT_THAT(lines, testing::Contains(HasSubstr(complaint))) << table;
    }
}

TEST(Shapes, RememberWhichFilesTheTablesName) {
    mistakes(R"({"0,1": ["Puff.glb", "Slash.egp"]})", "{}");
    Value known = *parse_json(R"({"data/crows.json": {"<crow>": {"row": ["file data/crow/*", "effect"]}}})");
    Shapes shapes(as_record(known));
    Problems problems;
    shapes.check("data/crows.json", problems);
    EXPECT_THAT(shapes.files(), ElementsAre(Key("data/crow/puff.glb"), Key("data/fx/eff/slash.json")));
}

TEST(Shapes, FindKeysThatStandTwiceInOneRecordOnly) {
    EXPECT_THAT(doubled_keys(R"({"a": {"b": 1}, "c": {"b": ":", "d\"": 2, "d\"": 3}, "a": 4})"),
                ElementsAre("a", R"(d\")"));
}

}  // namespace
}  // namespace tables_check
