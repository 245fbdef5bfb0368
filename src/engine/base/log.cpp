#include "engine/base/log.h"

#include <cstdio>

namespace engine {
namespace {

// One write a line: lines of worker threads never mix.
void write_line(std::string_view prefix, std::string_view line) {
    std::printf("%.*s%.*s\n", int(prefix.size()), prefix.data(), int(line.size()), line.data());
    std::fflush(stdout);
}

}  // namespace

void log_info(std::string_view line) { write_line("", line); }
void log_warn(std::string_view line) { write_line("warning: ", line); }

}  // namespace engine
