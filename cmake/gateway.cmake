# The practice gateway, see tools/gateway/gateway.h: a library for tests, and a program for `./play`. All of its objects
# are linked, also those that only register themselves.
file(GLOB_RECURSE gateway_sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/tools/gateway/*.cpp)
list(REMOVE_ITEM gateway_sources ${PROJECT_SOURCE_DIR}/tools/gateway/main.cpp)
add_library(tools_gateway OBJECT ${gateway_sources})
target_include_directories(tools_gateway PUBLIC ${PROJECT_SOURCE_DIR}/tools)
target_precompile_headers(tools_gateway REUSE_FROM pch)
target_link_libraries(tools_gateway PUBLIC engine_net engine_nav engine_scene)
add_checks(tools/gateway tools_gateway)
add_test(NAME tools_gateway_reversed COMMAND test_tools_gateway WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
set_tests_properties(tools_gateway_reversed PROPERTIES ENVIRONMENT "REVERSED_PARTS=1")

add_executable(gateway ${PROJECT_SOURCE_DIR}/tools/gateway/main.cpp)
target_compile_definitions(gateway PRIVATE PROJECT="${PROJECT_SOURCE_DIR}" ASSETS="${CMAKE_BINARY_DIR}/assets")
target_precompile_headers(gateway REUSE_FROM pch)
target_link_libraries(gateway PRIVATE tools_gateway)
add_dependencies(play gateway)

# A few rounds of what docs/practice.md has as a command of its own.
set(breaking ${CMAKE_BINARY_DIR}/breaking)
add_test(NAME updates_survive
  COMMAND gateway ${breaking} -- ${PROJECT_SOURCE_DIR}/tools/break_updates ${CMAKE_BINARY_DIR} ${breaking} 3)
# Two minutes of another one, faster than the clock.
add_test(NAME long_tour COMMAND ${PROJECT_SOURCE_DIR}/tools/long_tour ${CMAKE_BINARY_DIR} 2 8)
set_property(GLOBAL APPEND PROPERTY TEST_PROGRAMS client game gateway pack)
