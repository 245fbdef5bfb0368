// Whether the rules of production hold with the program's own tables, and what a batch does with each of the server's
// answers. A line for each: "PD OK" or "PD BAD".
#include "app/app.h"
#include "core/own_character.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "harness/scenes/map_scene.h"
#include "harness/snap.h"
#include "hud/hud_actions.h"
#include "play/crafting/batch.h"
#include "play/crafting/production.h"
#include "play/crafting/production_window.h"
#include "service/net.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr int64_t KEY = 64, END_OF_BATCH = 4294967295;

void check(bool holds, const std::string& what, const std::string& value = "") {
    log_info(format("PD %s%s %s", holds ? "OK  " : "BAD ", what, value));
}

std::string text_of(Recipes::Why why) { return format("[%d, %s]", why.code, why.can); }

void fill_bag(App& app, std::string_view items) { app.dispatcher.take({{"t", "inven"}, {"list", *parse_json(items)}}); }

void answer(App& app, int status, int64_t key = KEY) {
    app.dispatcher.take({{"t", "productFb"}, {"st", status}, {"key", key}});
}

// The list has to hold more than the few of the sample world.
void add_recipes(Recipes& recipes) {
    constexpr size_t WANTED = 220;
    constexpr int64_t FIRST_KEY = 100'000;
    size_t known = recipes.recipes.size();
    for (size_t i = known; known > 0 && i < WANTED; ++i) {
        Recipe copy = recipes.recipes[i % known];
        copy.key = FIRST_KEY + int64_t(i);
        recipes.recipes.push_back(std::move(copy));
    }
}

Task<> check_batches(App& app, const Recipe& recipe, const std::vector<Value>& sent) {
    constexpr int FAILED = 7, BEGINS = 13, GOES_ON = 14, STOPPED = 16, MADE = 17;
    auto& batch = app.part<Batch>();
    app.part<ProductionWindow>().choose(recipe);
    co_await next_frame();
    batch.start(recipe, 2);
    co_await seconds(0.1);
    std::vector<Value> asked;
    std::ranges::copy_if(sent, std::back_inserter(asked), [](const Value& m) { return text(m, "c") == "productReq"; });
    bool right = asked.size() == 1 && integer(asked[0], "key") == KEY && integer(asked[0], "n") == 2 &&
                 truth(asked[0], "ongoing");
    check(right, "productReq key 64 n 2 ongoing", asked.empty() ? "" : write_json(asked[0]));

    answer(app, BEGINS);
    co_await seconds(0.2);
    check(batch.panel_shown(), "progress bar shown");
    co_await snap(app.program, "prod_batch");
    answer(app, MADE);
    answer(app, GOES_ON);
    answer(app, FAILED);
    check(!batch.run() || (batch.run()->ok == 1 && batch.run()->fail == 1), "1 ok + 1 fail counted");
    co_await seconds(0.8);
    check(!batch.run(), "run ended after 2");

    batch.start(recipe, 2);
    answer(app, BEGINS);
    answer(app, STOPPED, END_OF_BATCH);
    check(!batch.run(), "cancel ends the run");
    for (int status : {5, 6, 12}) {
        batch.start(recipe, 1);
        answer(app, status);
        check(!batch.run(), format("fb %d ends with a message", status));
    }
}

void check_reasons(App& app, Recipes& recipes, const Recipe& recipe) {
    constexpr int NO_MATERIALS = 0, NO_BOOK = 3, NOT_STUDIED = 8;
    fill_bag(app, R"([{"x":0,"y":0,"id":[303,22],"n":5}])");
    Means means = Means::of(app);
    Recipes::Why why = recipes.why(recipe, means);
    check(Recipes::most(recipe, means) == 0 && why.code == NO_MATERIALS, "not enough mats: max 0, why 0", text_of(why));
    recipes.pub.clear();
    why = recipes.why(recipe, means);
    check(why.code == NOT_STUDIED, "type not studied -> why 8", text_of(why));
    for (int type = 0; type < Recipes::TYPES; ++type) {
        recipes.pub.insert(type);
    }
    auto secret = std::ranges::find(recipes.recipes, true, &Recipe::learn);
    if (secret != recipes.recipes.end()) {
        check(recipes.why(*secret, means).code == NO_BOOK, "book recipe without the book -> why 3",
              std::to_string(secret->key));
    }
}

}  // namespace

Task<> production_probe(App& app) {
    std::vector<Value> sent;
    net().test_sink = [&sent](const Value& command) { sent.push_back(command); };
    app.own_character.write({{"level", 200}, {"money", 1'000'000}});
    fill_bag(app, R"([{"x":0,"y":0,"id":[303,22],"n":30},{"x":1,"y":0,"id":[303,23],"n":60},
                      {"x":2,"y":0,"id":[303,25],"n":40}])");
    Recipes& recipes = app.part<Production>().recipes;
    recipes.load();
    add_recipes(recipes);
    app.hud_actions.open("PRODUCT");
    app.dispatcher.take({{"t", "productTypes"}, {"list", List()}});
    app.dispatcher.take({{"t", "productBooks"}, {"list", List()}});
    co_await frames(3);

    constexpr size_t MANY = 200;
    check(recipes.recipes.size() > MANY, "recipes loaded", std::to_string(recipes.recipes.size()));
    if (const Recipe* recipe = recipes.find(KEY)) {
        Means means = Means::of(app);
        int most = Recipes::most(*recipe, means);
        check(most == 2, "max = min(mats 3, 2, 2; money 8) = 2", std::to_string(most));
        Recipes::Why why = recipes.why(*recipe, means);
        check(Recipes::stock(*recipe, means) == Recipes::ENOUGH && why.can, "state enough + why ok", text_of(why));
        co_await check_batches(app, *recipe, sent);
        check_reasons(app, recipes, *recipe);
    } else {
        check(false, "recipe 64");
    }
    co_await seconds(0.5);
    co_await snap(app.program, "prod");
    net().test_sink = nullptr;
}

}  // namespace velkor
