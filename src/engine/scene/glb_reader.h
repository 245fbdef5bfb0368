// Reads model files: binary glTF 2.0. Those that glb_writer.h made are copied as they are; others work too, only
// slower. glb_format.h says what ours hold beyond the standard.
//
//     std::optional<ModelParts> tent = read_glb(bytes);          // none when it is broken; says why in the log
//
// Runs on worker threads. No file, however broken, makes it crash, hang or take memory out of proportion.
#pragma once

#include "engine/scene/model_parts.h"

#include <optional>
#include <string_view>

namespace engine {

std::optional<ModelParts> read_glb(std::string_view bytes);
// Only one picture of the file, as it stands there.
std::optional<std::string> read_glb_picture(std::string_view bytes, int picture);

}  // namespace engine
