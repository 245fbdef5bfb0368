#include "engine/tree/node.h"

#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/tree/tree.h"
#include "engine/tree/tween.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <vector>

namespace engine {
namespace {

using Words = std::vector<std::string>;

// Writes down what happens to it, and does what it is told to do then.
class Probe : public Node {
public:
    Probe(Words& log, std::string its_name) : _log(log) { name = std::move(its_name); }

    std::function<void()> on_enter, on_leave, on_update;

protected:
    void entered() override { tell("+", on_enter); }
    void leaving() override { tell("-", on_leave); }
    void update(double) override { tell("", on_update); }

private:
    void tell(const std::string& sign, const std::function<void()>& act) {
        _log.push_back(sign + name);
        if (act) {
            act();
        }
    }

    Words& _log;
};

class Nodes : public testing::Test {
protected:
    ~Nodes() override { Tree::main().clear(); }

    Probe& add(Node& parent, const std::string& name) { return parent.add<Probe>(log, name); }
    Words take_log() { return std::exchange(log, {}); }
    Words update() {
        log.clear();
        Tree::main().update(1.0 / 60);
        return take_log();
    }

    Words log;
    Node& root = Tree::main().root();
};

TEST_F(Nodes, enter_parents_first_and_leave_them_last) {
    Own<Probe> a = make<Probe>(log, "a");
    add(add(*a, "b"), "c");
    add(*a, "d");
    EXPECT_EQ(log, Words{});
    Probe& hung = root.add(std::move(a));
    EXPECT_EQ(take_log(), (Words{"+a", "+b", "+c", "+d"}));
    hung.free();
    EXPECT_EQ(take_log(), (Words{"-c", "-b", "-d", "-a"}));
}

TEST_F(Nodes, free_their_branch_at_once_for_everybody) {
    Probe& window = add(root, "window");
    Probe& button = add(window, "button");
    Ref<Node> seen_window = &window, seen_button = &button;
    Event<> pressed;
    int heard = 0;
    pressed.connect(button.life, [&] {
        window.free();
        ++heard;
    });
    pressed.connect(window.life, [&] { ++heard; });
    pressed();
    EXPECT_EQ(heard, 1);
    EXPECT_FALSE(seen_window);
    EXPECT_FALSE(seen_button);
    EXPECT_TRUE(button.freed());
    EXPECT_TRUE(root.children().empty());
    // Who is still at work in the freed branch does no harm.
    Ref<Node> late = &add(button, "late");
    EXPECT_FALSE(late);
    EXPECT_EQ(button.remove(), nullptr);
    window.free_children();
    Tree::main().end_frame();
}

TEST_F(Nodes, hooks_may_change_the_tree_under_their_feet) {
    Own<Probe> list = make<Probe>(log, "list");
    Probe& leaver = add(*list, "leaver");
    leaver.on_enter = [&] { leaver.free(); };
    add(*list, "next");
    Probe& helper = add(*list, "helper");
    helper.on_enter = [&] { add(*helper.parent(), "new"); };
    Probe& hung = root.add(std::move(list));
    EXPECT_EQ(take_log(), (Words{"+list", "+leaver", "-leaver", "+next", "+helper", "+new"}));

    // One that leaves takes a sibling along, and a node outside is freed by it too.
    Probe& outside = add(root, "outside");
    Node& next = *hung.child("next");
    helper.on_leave = [&] {
        outside.free();
        next.free();
    };
    take_log();
    hung.free();
    EXPECT_EQ(take_log(), (Words{"-next", "-helper", "-outside", "-new", "-list"}));
    EXPECT_TRUE(root.children().empty());
}

TEST_F(Nodes, move_with_all_they_hold) {
    Probe &old_body = add(root, "old"), &new_body = add(root, "new");
    Probe& field = add(old_body, "field");
    Ref<Node> held = &add(field, "caret");
    add(new_body, "first");
    take_log();
    field.move_under(new_body, 0);
    EXPECT_EQ(take_log(), (Words{"-caret", "-field", "+field", "+caret"}));
    old_body.free();
    ASSERT_TRUE(held);
    EXPECT_EQ(field.index(), 0u);
    field.move_to(1);
    EXPECT_EQ(new_body.children().back(), &field);
    field.add_above(make<Probe>(log, "above"));
    EXPECT_EQ(new_body.children()[2]->name, "above");
}

TEST_F(Nodes, update_in_order_while_the_tree_changes) {
    Probe& a = add(root, "a");
    Probe& a1 = add(a, "a1");
    Probe& b = add(root, "b");
    Probe& c = add(root, "c");
    for (Probe* node : {&a, &a1, &b, &c}) {
        node->set_updating(true);
    }
    EXPECT_EQ(update(), (Words{"a", "a1", "b", "c"}));
    b.set_updating(false);
    EXPECT_EQ(update(), (Words{"a", "a1", "c"}));
    b.set_updating(true);

    // Nobody is left out or called twice, however the list is turned round.
    a1.on_update = [&] { c.move_to(0); };
    EXPECT_EQ(update(), (Words{"a", "a1", "c", "b"}));
    a1.on_update = [&] { a.free(); };
    add(a, "a2").set_updating(true);
    EXPECT_EQ(update(), (Words{"c", "a", "a1", "-a1", "-a2", "-a", "b"}));
    b.on_update = [&] { add(root, "new").set_updating(true); };
    EXPECT_EQ(update(), (Words{"c", "b", "+new", "new"}));
}

TEST_F(Nodes, are_found_depth_first) {
    Probe& first = add(root, "Ext20");
    Node& inner = add(first, "slot1");
    add(root, "Ext3");
    add(root, "slot1");
    EXPECT_EQ(root.find("slot1"), &inner);
    EXPECT_EQ(root.child("slot1"), root.children()[2]);
    EXPECT_EQ(root.find("ext3"), nullptr);
    EXPECT_EQ(root.find_all("Ext*").size(), 2u);
    EXPECT_EQ(root.find_all("slot?").size(), 2u);
    EXPECT_EQ(root.first<Probe>(), &first);
    EXPECT_EQ(inner.above<Probe>(), &first);
    EXPECT_EQ(inner.class_name(), "Probe");
}

TEST_F(Nodes, carry_records_and_tags) {
    struct Regeneration {
        int rate = 3;
    };
    Probe& actor = add(root, "actor");
    EXPECT_EQ(actor.find_attached<Regeneration>(), nullptr);
    actor.attached<Regeneration>().rate = 5;
    EXPECT_EQ(actor.attached<Regeneration>().rate, 5);
    actor.detach<Regeneration>();
    EXPECT_EQ(actor.attached<Regeneration>().rate, 3);
    EXPECT_TRUE(actor.tag("slot").is_null());
    actor.set_tag("slot", 4);
    EXPECT_EQ(as_integer(actor.tag("slot")), 4);
}

TEST_F(Nodes, deferred_calls_run_at_the_end_in_order_and_not_for_the_dead) {
    Probe& window = add(root, "window");
    std::vector<int> order;
    defer([&] {
        order.push_back(1);
        defer([&] { order.push_back(4); });
    });
    defer(window.life, [&] { order.push_back(2); });
    defer([&] { order.push_back(3); });
    window.free();
    EXPECT_TRUE(order.empty());
    Tree::main().end_frame();
    EXPECT_EQ(order, (std::vector<int>{1, 3, 4}));
}

TEST_F(Nodes, tweens_reach_their_end_and_die_with_their_node) {
    auto frame = [] {
        step_clock(0.1);
        Timers::main().run();
    };
    Probe& label = add(root, "label");
    std::vector<float> steps;
    label.life.start(tween(0.25, ease::linear, [&](float t) { steps.push_back(t); }));
    for (int i = 0; i < 5; ++i) {
        frame();
    }
    EXPECT_THAT(steps, testing::Pointwise(testing::FloatNear(1e-4f), {0.f, 0.4f, 0.8f, 1.f}));
    label.life.start(tween(0.25, ease::back_out, [&](float) { steps.clear(); }));
    label.free();
    steps = {7};
    frame();
    EXPECT_EQ(steps, std::vector<float>{7});
}

}  // namespace
}  // namespace engine
