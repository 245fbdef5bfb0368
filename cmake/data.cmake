# The check of the hand-written tables, see tools/check_tables/main.cpp: against each other, and against the assets that
# the build made of them.
file(GLOB check_sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/tools/check_tables/*.cpp)
list(REMOVE_ITEM check_sources ${PROJECT_SOURCE_DIR}/tools/check_tables/main.cpp)
add_library(tools_check_tables STATIC ${check_sources})
target_include_directories(tools_check_tables PUBLIC ${PROJECT_SOURCE_DIR}/tools)
target_precompile_headers(tools_check_tables REUSE_FROM pch)
get_target_property(items game_style WITH_ALL_BELOW)
target_link_libraries(tools_check_tables PUBLIC ${items} engine_scene game_effect_file)
add_checks(tools/check_tables tools_check_tables)

add_executable(check_tables ${PROJECT_SOURCE_DIR}/tools/check_tables/main.cpp)
target_compile_definitions(check_tables PRIVATE SHAPES="${PROJECT_SOURCE_DIR}/tools/check_tables")
target_precompile_headers(check_tables REUSE_FROM pch)
target_link_libraries(check_tables PRIVATE tools_check_tables)
add_test(NAME data COMMAND check_tables ${PROJECT_SOURCE_DIR})
add_test(NAME data_and_assets COMMAND check_tables ${PROJECT_SOURCE_DIR} ${CMAKE_BINARY_DIR}/assets)
