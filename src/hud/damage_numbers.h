// The numbers of a fight: they rise from whoever was hit, and fade.
//
//     auto& numbers = phone.insert(0, make<DamageNumbers>(phone));
//     numbers.set_camera(world.camera.cam);
//     numbers.add(above_its_head, {.kind = FloatKind::OUT, .amount = 245, .critical = true});
//
// They are cut from one picture of digits, which also has a word for a miss. Others ("BLOCK", "สตั้น") rise as plain
// text.
#pragma once

#include "engine/scene/camera_node.h"
#include "engine/ui/control.h"
#include "hud/hud_frame.h"
#include "world/world_base.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor {

class DamageNumbers final : public Control {
public:
    explicit DamageNumbers(HudFrame& frame);

    void set_camera(CameraNode& camera) { _camera = &camera; }
    // At a place in the 3D world.
    void add(Vec3 place, const Floating& what);
    size_t live() const { return _numbers.size(); }

    // What lies over them: where it would hide one, that one stands on its upper edge.
    void keep_above(Control& box) { _above = &box; }
    // Where one for this place begins to rise, in units of the HUD; none behind the camera.
    std::optional<Vec2> foot(Vec3 place) const;

protected:
    void update(double seconds) override;
    void draw(Canvas& canvas) override;

private:
    using Row = std::vector<Rect>;  // places on the sheet, from left to right
    struct Number {
        Vec3 place;
        std::vector<Row> rows;  // from top to bottom
        std::string words;      // in their place
        double since;
        float scale;
    };

    // Without those for which the sheet has no picture.
    static std::vector<Row> rows(const Floating& what);
    static Row digits(int64_t amount, FloatKind kind);
    void draw_number(Canvas& canvas, const Number& number, Vec2 foot, float opacity) const;
    static void draw_words(Canvas& canvas, const std::string& words, Vec2 foot, float opacity);

    HudFrame& _frame;
    Ref<CameraNode> _camera;
    Ref<Control> _above;
    TexturePtr _sheet;
    std::vector<Number> _numbers;  // oldest first
};

}  // namespace velkor
