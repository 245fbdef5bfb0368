# The program that turns source models into those that the game reads, see tools/import/importer.h.
find_package(meshoptimizer REQUIRED)
file(GLOB import_sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/tools/import/*.cpp)
list(REMOVE_ITEM import_sources ${PROJECT_SOURCE_DIR}/tools/import/main.cpp)
add_library(tools_import STATIC ${import_sources})
target_include_directories(tools_import PUBLIC ${PROJECT_SOURCE_DIR}/tools)
target_precompile_headers(tools_import REUSE_FROM pch)
target_link_libraries(tools_import PUBLIC engine_scene engine_crypto PRIVATE meshoptimizer::meshoptimizer)
add_checks(tools/import tools_import)

add_executable(import_assets ${PROJECT_SOURCE_DIR}/tools/import/main.cpp)
target_precompile_headers(import_assets REUSE_FROM pch)
target_link_libraries(import_assets PRIVATE tools_import)

# import_sources(NAME DEPENDS file...): the files below sources/NAME of the build folder, which lie there as the game
# wants them (data/crow/mob_puff.glb), become assets. The files after DEPENDS say when there is something new.
# The target `import_NAME` does it.
function(import_sources name)
  cmake_parse_arguments(PARSE_ARGV 1 IMPORT "" "" "DEPENDS")
  set(record ${CMAKE_BINARY_DIR}/sources/${name}/imported.json)
  add_custom_command(
    OUTPUT ${record}
    COMMAND import_assets ${CMAKE_BINARY_DIR}/sources/${name} ${CMAKE_BINARY_DIR}/assets
    DEPENDS import_assets ${IMPORT_DEPENDS}
    COMMENT "Importing the ${name}"
    VERBATIM)
  add_custom_target(import_${name} DEPENDS ${record})
endfunction()

# Pictures of a map, see there.
get_target_property(models game_models WITH_ALL_BELOW)
add_executable(map_view ${PROJECT_SOURCE_DIR}/tools/map_view.cpp)
target_precompile_headers(map_view REUSE_FROM pch)
target_link_libraries(map_view PRIVATE tools_import ${models})

# Where a map hides the characters, see there.
add_executable(map_sight ${PROJECT_SOURCE_DIR}/tools/map_sight.cpp)
target_precompile_headers(map_sight REUSE_FROM pch)
target_link_libraries(map_sight PRIVATE tools_import engine_nav)
