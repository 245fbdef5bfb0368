# Where the service is, for builds of its own; a run can choose others, see src/service/service.h.
set(GAME_HOST "localhost:8443" CACHE STRING "The game server")
set(WEB_HOST "velkor.example" CACHE STRING "The service's web pages")
# Code of such a build would send players to other servers, and from there no later release could fetch them back.
if(CODE_KEY AND (GAME_HOST STREQUAL "localhost:8443" OR WEB_HOST STREQUAL "velkor.example"))
  message(FATAL_ERROR "A build with a CODE_KEY needs a GAME_HOST and a WEB_HOST of its own")
endif()
foreach(host GAME_HOST WEB_HOST)
  if(NOT ${host} MATCHES "^[A-Za-z0-9.-]+(:[0-9]+)?$")
    message(FATAL_ERROR "${host} is \"${${host}}\"; it should be like play.example or play.example:8443")
  endif()
endforeach()
set_source_files_properties(${PROJECT_SOURCE_DIR}/src/service/service.cpp PROPERTIES
  COMPILE_DEFINITIONS "GAME_HOST=\"${GAME_HOST}\";WEB_HOST=\"${WEB_HOST}\"")

# The game library, and the launcher that loads it. The packaged files lie beside them: `packaged` holds the tables of
# the checkout as they are, `assets` what the tools build.
file(GLOB game_sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/src/module/*.cpp)
add_library(game MODULE ${game_sources})
set_target_properties(game PROPERTIES PREFIX lib)
target_include_directories(game PRIVATE ${PROJECT_SOURCE_DIR}/src)
target_precompile_headers(game REUSE_FROM pch)
get_property(subsystems GLOBAL PROPERTY SUBSYSTEMS)
target_link_libraries(game PRIVATE ${subsystems} engine_app)

add_executable(client ${PROJECT_SOURCE_DIR}/src/launcher/main.cpp)
target_include_directories(client PRIVATE ${PROJECT_SOURCE_DIR}/src)
target_precompile_headers(client REUSE_FROM pch)
target_link_libraries(client PRIVATE game_launcher)

foreach(folder data ui)
  if(EXISTS ${PROJECT_SOURCE_DIR}/${folder})
    file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/packaged)
    file(CREATE_LINK ${PROJECT_SOURCE_DIR}/${folder} ${CMAKE_BINARY_DIR}/packaged/${folder} SYMBOLIC)
  endif()
endforeach()

# What `./play` needs; the tools and the assets join further on.
add_custom_target(play DEPENDS client game fonts pack)

# Tests of the whole program: a player's finger at one end, the practice gateway at the other.
get_target_property(whole_game game_harness WITH_ALL_BELOW)
add_checks(flows "${whole_game};tools_gateway" PARTS 4)
target_compile_definitions(test_flows PRIVATE
  PACKAGED="${CMAKE_BINARY_DIR}/packaged" BUILT_ASSETS="${CMAKE_BINARY_DIR}/assets")

add_checks(module "")
target_compile_definitions(bench_module PRIVATE CLIENT="$<TARGET_FILE:client>")

# Compares pictures for tools/look, see there.
add_executable(beside EXCLUDE_FROM_ALL ${PROJECT_SOURCE_DIR}/tools/beside.cpp)
target_precompile_headers(beside REUSE_FROM pch)
target_link_libraries(beside PRIVATE engine_render)
