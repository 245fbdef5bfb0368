// The keys of an effect file and what they stand for, told once for reading and for writing:
//
//     FieldReader from(record);          FieldWriter to(record);
//     fields(from, sprite);              fields(to, sprite);
//
// The last argument is what a missing key means.
#pragma once

#include "models/effects/file/effect_file.h"

namespace velkor {

template <class File>
void curve(File& f, Curve& c, std::string_view prefix) {
    std::string key(prefix);
    f(key + "S", c.start, 0);
    f(key + "M1", c.middle1, 0);
    f(key + "M2", c.middle2, 0);
    f(key + "E", c.end, 0);
    f(key + "R1", c.at1, 0);
    f(key + "R2", c.at2, 0);
}

template <class File>
void sheet(File& f, SheetDef& s) {
    f("col", s.columns, 1);
    f("row", s.rows, 1);
    f("aniTime", s.frame_time, 0.03f);
}

template <class File>
void motion(File& f, MotionDef& m) {
    f("gvel", m.velocity, 0);
    f("ggs", m.force_start, 0);
    f("gge", m.force_end, 0);
}

template <class File>
void colors(File& f, Color& from, std::optional<Color>& to) {
    f("cS", from);
    f("cE", to);
}

template <class File>
void fields(File& f, SpriteDef& d) {
    f("flag", d.flags);
    f("tex", d.texture);
    f("blend", d.blend);
    colors(f, d.color, d.end_color);
    curve(f, d.size, "s");
    curve(f, d.opacity, "a");
    sheet(f, d.sheet);
    motion(f, d.motion);
    f("wRate", d.width, 1);
    f("hRate", d.height, 1);
    f("texRot", d.turn, 0);
    f("flare", d.towards_camera, 0);
}

template <class File>
void fields(File& f, GroundDef& d) {
    f("flag", d.flags);
    f("tex", d.texture);
    f("blend", d.blend);
    colors(f, d.color, d.end_color);
    curve(f, d.size, "s");
    curve(f, d.opacity, "a");
    curve(f, d.height, "h");
    sheet(f, d.sheet);
    f("rot", d.turn, 0);
    f.first_of_list("area", d.area);
}

template <class File>
void fields(File& f, EmitterDef& d) {
    f("flag", d.flags);
    f("tex", d.texture);
    f("blend", d.blend);
    f("power", d.gain);
    colors(f, d.color, d.end_color);
    f("cV", d.color_spread, 0);
    curve(f, d.opacity, "a");
    sheet(f, d.sheet);
    motion(f, d.motion);
    f("pps", d.rate, 0);
    f("life", d.spark_life, 1);
    f("lifeV", d.life_spread, 0);
    f("sizeS", d.size, 0);
    f("sizeV", d.size_spread, 0);
    f("sizeE", d.end_size, 0);
    f("gravS", d.gravity, 0);
    f("gravV", d.gravity_spread, 0);
    f("gravE", d.end_gravity, 0);
    f("speed", d.speed, 0);
    f("speedV", d.speed_spread, 0);
    f("theta", d.cone, 0);
    f("wind", d.wind, 0);
    f("range", d.area, 0);
    f("rangeRate", d.hollow, 0);
    f.two_points("texScale", d.stretch, d.end_stretch);
    f("center", d.anchor, 0);
    f("texRot", d.turn, 0);
    f("mesh", d.mesh);
    f("eff", d.effect);
}

template <class File>
void fields(File& f, SolidDef& d) {
    f("flag", d.flags);
    f("mesh", d.mesh);
    f("tex", d.texture);
    f("blend", d.blend);
    f("power", d.gain);
    colors(f, d.color, d.end_color);
    curve(f, d.size, "s");
    curve(f, d.opacity, "a");
    sheet(f, d.sheet);
    f("rotAngle", d.turn, 0);
    f("rotType", d.axis, 0);
    f("sizeXYZ", d.end_size, 1);
    f.pair("height", d.lift, d.end_lift);
    f.pair("texVel", d.scroll.x, d.scroll.y);
}

template <class File>
void fields(File& f, TrailDef& d) {
    f("tex", d.texture);
    f("blend", d.blend);
    colors(f, d.color, d.end_color);
    f("life", d.point_life, 0.3f);
    f("lenS", d.width, 2);
    f("lenE", d.end_width, 0);
    f("aS", d.opacity);
    f("aE", d.end_opacity, 0);
}

template <class File>
void fields(File& f, BoltDef& d) {
    f.either("texOut", "texIn", d.texture);
    f.either("wOut", "wIn", d.width, 2);
    f("blend", d.blend);
    f("cS", d.color);
    curve(f, d.opacity, "a");
    f("div", d.pieces, 0);
    f("bolts", d.bolts, 1);
    f("maxLen", d.length, 30);
}

template <class File>
void fields(File& f, TurnDef& d) {
    f("flag", d.flags);
    f("vel", d.velocity, 0);
    f("rx", d.spin.x, 0);
    f("ry", d.spin.y, 0);
    f("rz", d.spin.z, 0);
}

template <class File>
void fields(File& f, ArrivalDef& d) {
    f("file", d.effect);
}

template <class File>
void fields(File&, FrameDef&) {}

}  // namespace velkor
