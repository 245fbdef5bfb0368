#include "../models/wardrobe.h"

#include "world/weather.h"

namespace velkor {
namespace {

class WeatherTest : public WardrobeTest {
protected:
    WeatherTest() { table("weather", R"({"wet": {"f": 17}, "dripping": {"f": 257}, "indoors": {"f": 256}})"); }
    ~WeatherTest() override {
        server(0);
        by_map({});
        Weather::set_enabled(true);
    }

    static void server(int64_t flags) { Weather::hear({{"t", "weather"}, {"w", flags}}); }
    static void by_map(List entries) { Weather::hear({{"t", "mapweather"}, {"list", std::move(entries)}}); }
    Weather& on(std::string_view map) {
        base.tables.map_info = {{"id", map}};
        return base.add<Weather>(base);
    }

    Record me{{"map", {4, 1}}};
    WorldBase& base = Tree::main().root().add<WorldBase>(me);
};

TEST_F(WeatherTest, ItRainsWhereTheMapAllowsItAndTheServerSaysSo) {
    server(Weather::RAIN | Weather::SNOW);
    Weather& wet = on("WET");
    EXPECT_TRUE(wet.falls(Weather::RAIN)) << "what was said before the world was there counts";
    EXPECT_FALSE(wet.falls(Weather::SNOW));
    EXPECT_FALSE(on("desert").falls(Weather::RAIN));

    by_map({{{"map", {4, 2}}, {"w", 0}}, "broken"});
    EXPECT_TRUE(wet.falls(Weather::RAIN));
    by_map({{{"map", {4, 1}}, {"w", 1}}, {{"map", {4, 1}}}});
    EXPECT_FALSE(wet.falls(Weather::RAIN)) << "the last word on this map";
}

TEST_F(WeatherTest, SomeMapsAlwaysHaveIt) {
    Weather& dripping = on("dripping");
    EXPECT_TRUE(dripping.falls(Weather::RAIN));
    EXPECT_FALSE(on("indoors").falls(Weather::RAIN));
    Weather::set_enabled(false);
    EXPECT_FALSE(dripping.falls(Weather::RAIN));
    Weather::set_enabled(true);
    EXPECT_TRUE(dripping.falls(Weather::RAIN));
    EXPECT_EQ(dripping.all<ParticleSource>().size(), 1u);
}

}  // namespace
}  // namespace velkor
