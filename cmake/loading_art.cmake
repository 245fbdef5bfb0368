# The pictures behind the loading screen: taken in the maps, with those who live there, and painted over. This draws
# with the game's own renderer, as the tests do.
file(GLOB sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/tools/loading_art/*.cpp)
get_target_property(models game_models WITH_ALL_BELOW)
add_executable(make_loading_art ${sources})
target_precompile_headers(make_loading_art REUSE_FROM pch)
target_link_libraries(make_loading_art PRIVATE assets_icons ${models})

set(made ${CMAKE_BINARY_DIR}/sources/loading_art.made)
set(seen maps beasts villagers)
list(TRANSFORM seen REPLACE "(.+)" "${CMAKE_BINARY_DIR}/sources/\\1/imported.json")
add_custom_command(
  OUTPUT ${made}
  COMMAND ${CMAKE_COMMAND} -E rm -rf ${CMAKE_BINARY_DIR}/sources/loading_art/data
  COMMAND make_loading_art ${CMAKE_BINARY_DIR}/assets ${CMAKE_BINARY_DIR}/sources/loading_art
  COMMAND ${CMAKE_COMMAND} -E touch ${made}
  DEPENDS make_loading_art ${seen}
  COMMENT "Taking the pictures behind the loading screen"
  VERBATIM)
import_sources(loading_art DEPENDS ${made})
add_dependencies(assets import_loading_art)
