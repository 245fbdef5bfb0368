// For tools that read models from anywhere, and make pictures of them.
#pragma once

#include "engine/base/workers.h"
#include "engine/render/graphics.h"
#include "engine/scene/glb_reader.h"
#include "engine/scene/stage.h"

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <string>

// Ends the program when there is none.
inline engine::ModelParts read_model(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    std::optional<engine::ModelParts> parts = engine::read_glb(std::string{std::istreambuf_iterator<char>(file), {}});
    if (!parts) {
        std::fprintf(stderr, "%s can't be read\n", path.c_str());
        std::exit(1);
    }
    return std::move(*parts);
}

// The stage, once all that is on it was loaded.
inline engine::Image draw_stage(engine::Vec2 size) {
    engine::settle_scenes();
    do {
        engine::finish_background_work();
        engine::prepare_graphics();
    } while (engine::texture_memory().waiting > 0);
    engine::begin_screen(size, true);
    engine::draw_scenes({0, 0, size.x, size.y});
    return engine::capture_screen();
}
