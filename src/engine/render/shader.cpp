/*
 * Keeps a queue of programs that will be needed soon. `prepare_shader` finds the programs of a
 * material and of its further passes, and queues those that aren't ready; `compile_shaders` takes
 * them from the front until its time is up.
 */
#include "engine/render/shader.h"

#include "engine/base/time.h"
#include "engine/render/prepared_material.h"

#include <deque>

namespace engine {
namespace {

// Less than this is left of a frame for compiling; a single program may take longer.
constexpr double COMPILE_SECONDS = 0.004;

std::deque<ShaderProgram*> waiting;

// The queue holds plain pointers, and a program that several materials share is entered once.
void wait_for(ShaderProgram& program) {
    if (!program.ready() && std::find(waiting.begin(), waiting.end(), &program) == waiting.end()) {
        waiting.push_back(&program);
    }
}

}  // namespace

ShaderFamily::ShaderFamily(std::string_view name, std::string_view source)
    : _programs(std::make_unique<ShaderPrograms>(name, source)) {}
ShaderFamily::~ShaderFamily() = default;

void prepare_shader(const Material& material, bool skinned) {
    // No view has this number.
    constexpr uint64_t NO_VIEW = 0;
    for (const Material* pass = &material; pass; pass = pass->next_pass.get()) {
        Material::Prepared& prepared = Material::Prepared::of(*pass, NO_VIEW);
        wait_for(prepared.program(skinned, false));
        if (prepared.has_prepass()) {
            wait_for(prepared.program(skinned, true));
        }
    }
}

int shaders_waiting() { return int(waiting.size()); }

void compile_shaders() {
    double end = real_now() + COMPILE_SECONDS;
    while (!waiting.empty()) {
        // The first use compiles. The program leaves the queue whatever comes of it, so one that
        // fails can't block the rest.
        waiting.front()->use();
        waiting.pop_front();
        if (real_now() >= end) {
            return;
        }
    }
}

}  // namespace engine
