// From the start of the process to the first picture with text on it.
#include <benchmark/benchmark.h>

#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>

namespace {

void start(benchmark::State& state) {
    for (auto _ : state) {
        pid_t child = fork();
        if (child == 0) {
            setenv("VK_FIRST_PICTURE", "1", 1);
            setenv("VK_HOME", "/tmp/start_bench", 1);
            dup2(open("/dev/null", O_WRONLY), STDOUT_FILENO);
            execl(CLIENT, CLIENT, "showroom", nullptr);
            _exit(127);
        }
        int status = 0;
        waitpid(child, &status, 0);
        if (status != 0) {
            state.SkipWithError("the client did not start");
            return;
        }
    }
}
BENCHMARK(start)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(3);

}  // namespace
