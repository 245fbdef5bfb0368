// What a line of the chat costs when it arrives, while the chat is open and full: an ordinary one, and what some write
// in the hope that it hurts.
#include "hud_screen.h"

namespace velkor {
namespace {

std::string repeated(std::string_view part, int times) {
    std::string all;
    for (int i = 0; i < times; ++i) {
        all += part;
    }
    return all;
}

// Each line is another one, so that no text is known from the last time.
void line_arrives(benchmark::State& state, const std::string& text) {
    Phone& phone = fresh_phone();
    phone.sheet.open();
    for (int i = 0; i < 200; ++i) {
        phone.add_chat("น้ำผึ้ง: วันนี้ไปไหนกันดี " + std::to_string(i), "chat");
    }
    show();
    int number = 0;
    for (auto _ : state) {
        phone.add_chat(std::to_string(++number) + " " + text, "chat");
        show();
    }
}
BENCHMARK_CAPTURE(line_arrives, ordinary, repeated("วันนี้ลมดีจัง ", 8))->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(line_arrives, marks, "ก" + repeated("\u0E49", 10'000))->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(line_arrives, markup, repeated("[b][color=#ff0000]", 2'000))->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(line_arrives, other_direction, repeated("\u202Eשלום مرحبا ", 1'000))->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(line_arrives, control_signs, repeated("\x01\r\n\t\x7f", 2'000))->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace velkor
