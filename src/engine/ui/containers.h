// Controls that give their children a place. Windows are written with them from the outside in:
//
//     auto& panel = layer.add<Panel>(frame);
//     auto& column = panel.add<Column>(8);
//     column.add<Label>("ร้านค้า");
//     auto& row = column.add<Row>(6);
//     row.add<Label>("ราคา").set_share(1);     // takes what the others leave
//     row.add<Button>("ซื้อ");
//
// A child gets at least its least size. In the room that a container has for it, it stands as its `set_fit` says.
// Hidden children take no room.
#pragma once

#include "engine/ui/control.h"
#include "engine/ui/style_box.h"

#include <memory>
#include <vector>

namespace engine {

// Keeps margins free and may have a painted box behind its children, which lie over each other, each in the whole
// room inside. The base of all containers, and of controls that hold others.
class Container : public Control {
public:
    Container();

    void set_margins(const Margins& margins);
    const Margins& margins() const { return _margins; }
    // Brings its own margins.
    void set_box(const StyleBox& box);

protected:
    Rect inside() const;
    // The same without the margins; these are for containers to override.
    virtual float inner_width();
    virtual float inner_height(float width);
    virtual void arrange_inside(Rect room);

    float content_width() final;
    float content_height(float width) final;
    void arrange() final;
    void draw(Canvas& canvas) override;

private:
    Margins _margins;
    std::unique_ptr<FlatBox> _box;
};

class Panel : public Container {
public:
    Panel() = default;
    explicit Panel(const StyleBox& box) { set_box(box); }
};

// Those that only arrange what they hold: nobody sees them, and the finger goes through to what lies behind.
class Arrangement : public Container {
protected:
    Arrangement() {
        set_pointer_mode(PointerMode::IGNORE);
        set_blank(true);
    }
};

class Padding : public Arrangement {
public:
    Padding(float left, float top, float right, float bottom) { set_margins({left, top, right, bottom}); }
    explicit Padding(float all) { set_margins(Margins::all(all)); }
};

// Its children have their least size, in the middle.
class Centre : public Arrangement {
protected:
    void arrange_inside(Rect room) override;
};

// One child after the other. What is left over goes to those with a share, so that their lengths are in the
// relation of their shares, as far as their least sizes allow.
class Line : public Arrangement {
protected:
    // The gap may be negative: then they overlap.
    Line(bool down, float gap) : _gap(gap), _down(down) {}

    float inner_width() override;
    float inner_height(float width) override;
    void arrange_inside(Rect room) override;

private:
    float gaps() const;
    float share_length(float length, float width) const;

    float _gap;
    bool _down;
};

class Row : public Line {
public:
    explicit Row(float gap = 0) : Line(false, gap) {}
};

class Column : public Line {
public:
    explicit Column(float gap = 0) : Line(true, gap) {}
};

// Empty room in a row or column: `add<Space>()` takes all that is left, `add<Space>(4)` is 4 units long.
class Space : public Control {
public:
    Space() : Space(0) { set_share(1); }
    explicit Space(float length);
};

// Rows of cells; every column is as wide as its widest cell, and columns with a share in them divide what is left.
class Grid : public Arrangement {
public:
    explicit Grid(int columns, float gap = 0) : Grid(columns, gap, gap) {}
    Grid(int columns, float gap_across, float gap_down);

protected:
    float inner_width() override;
    float inner_height(float width) override;
    void arrange_inside(Rect room) override;

private:
    struct Measure {
        float width = 0;
        float share = 0;
    };
    void measure_columns();
    void widen_columns(float width);
    float go_through(Rect room, bool placing);

    std::vector<Measure> _columns;
    float _gap_across, _gap_down;
};

// As many side by side as fit, then the next row.
class WrappingRow : public Arrangement {
public:
    explicit WrappingRow(float gap = 0) : WrappingRow(gap, gap) {}
    WrappingRow(float gap_across, float gap_down) : _gap_across(gap_across), _gap_down(gap_down) {}

protected:
    float inner_width() override;
    float inner_height(float width) override;
    void arrange_inside(Rect room) override;

private:
    float go_through(Rect room, bool placing);

    float _gap_across, _gap_down;
};

// Gives its children the largest rectangle of a fixed proportion, in the middle.
class Aspect : public Arrangement {
public:
    explicit Aspect(float width_by_height) : _proportion(width_by_height) {}

protected:
    void arrange_inside(Rect room) override;

private:
    float _proportion;
};

}  // namespace engine
