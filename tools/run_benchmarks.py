#!/usr/bin/env python3
"""Runs all benchmark programs of a build folder and prints a line for each benchmark: name, median, minimum, unit.

The first line times a fixed piece of work, by which runs on busy machines can be compared.
"""
import json
import os
import pathlib
import re
import subprocess
import sys
import tempfile

HOW_MEASURED = re.compile(r"/(?:iterations|repeats|min_time):[^/]*|/(?:manual|real)_time")
UNITS = [("s", 1e9), ("ms", 1e6), ("us", 1e3), ("ns", 1)]


def shown(nanoseconds, unit_of):
    unit, size = next((u for u in UNITS if unit_of >= u[1]), UNITS[-1])
    value = nanoseconds / size
    return f"{value:.0f}" if value >= 999.5 else f"{value:.3g}", unit


def run(program, pattern):
    # Drawing is handed over but costs nothing: what is left is the client's own work.
    quiet = dict(os.environ, GALLIUM_NOOP="true", GALLIUM_THREAD="0", SDL_VIDEODRIVER="offscreen",
                 ALSOFT_DRIVERS="null", MESA_GLES_VERSION_OVERRIDE="3.0")
    with tempfile.NamedTemporaryFile() as results:
        command = [program, f"--benchmark_out={results.name}", "--benchmark_out_format=json",
                   "--benchmark_repetitions=9", "--benchmark_min_time=0.05", f"--benchmark_filter={pattern}"]
        done = subprocess.run(command, env=quiet, stdout=subprocess.DEVNULL, stderr=subprocess.DEVNULL)
        text = results.read()
    if done.returncode != 0:
        return None
    times = {}
    for entry in json.loads(text or '{"benchmarks": []}')["benchmarks"]:
        if entry.get("run_type") == "iteration" and not entry.get("error_occurred"):
            scale = {"ns": 1, "us": 1e3, "ms": 1e6, "s": 1e9}[entry["time_unit"]]
            times.setdefault(entry["run_name"], []).append(entry["real_time"] * scale)
    return times


def main():
    folder = pathlib.Path(sys.argv[1])
    pattern = sys.argv[2] if len(sys.argv) > 2 else "."
    programs = sorted(folder.glob("bench_*"), key=lambda p: (p.name != "bench_engine_base", p.name))
    failed = 0
    print(f"{'benchmark':30}{'median':>10}{'minimum':>10}  unit")
    for program in programs:
        times = run(program, pattern)
        if times is None:
            print(f"{program.name} did not run", file=sys.stderr)
            failed = 1
            continue
        for name, values in times.items():
            values.sort()
            median, minimum = values[len(values) // 2], values[0]
            low, unit = shown(minimum, minimum)
            high, _ = shown(median, minimum)
            print(f"{HOW_MEASURED.sub('', name):30}{high:>10}{low:>10}  {unit}", flush=True)
    return failed


if __name__ == "__main__":
    sys.exit(main())
