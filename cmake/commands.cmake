# What `./test` and `./bench` need.
get_property(test_programs GLOBAL PROPERTY TEST_PROGRAMS)
add_custom_target(tests DEPENDS ${test_programs} check_tables)
get_property(benchmark_programs GLOBAL PROPERTY BENCHMARK_PROGRAMS)
add_custom_target(benchmarks DEPENDS play ${benchmark_programs})
