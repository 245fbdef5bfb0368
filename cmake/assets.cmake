# The sample world. Each folder of tools/assets, except for the kit that they share, is a program that makes source
# models: tools/assets/monsters/*.cpp becomes `make_monsters`, which fills sources/monsters of the build folder when it
# changed, with files that lie there as the game wants them (data/crow/mob_puff.glb). The import does the rest.
pkg_check_modules(WEBP REQUIRED IMPORTED_TARGET libwebp)
file(GLOB kit_sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/tools/assets/kit/*.cpp)
add_library(assets_kit STATIC ${kit_sources})
target_include_directories(assets_kit PUBLIC ${PROJECT_SOURCE_DIR}/tools)
# Rays and noise are asked for a hundred million times. They run at full speed in all builds.
set_source_files_properties(${PROJECT_SOURCE_DIR}/tools/assets/kit/rays.cpp
  ${PROJECT_SOURCE_DIR}/tools/assets/kit/chance.cpp
  PROPERTIES SKIP_PRECOMPILE_HEADERS ON COMPILE_OPTIONS "-O2;-fno-sanitize=all")
target_precompile_headers(assets_kit REUSE_FROM pch)
target_link_libraries(assets_kit PUBLIC engine_scene engine_sound PRIVATE PkgConfig::WEBP)
add_checks(tools/assets assets_kit)

# Pictures of a model from all sides, see there.
add_executable(asset_view ${PROJECT_SOURCE_DIR}/tools/assets/asset_view.cpp)
target_precompile_headers(asset_view REUSE_FROM pch)
target_link_libraries(asset_view PRIVATE assets_kit)

# Everything that the program needs and the tools make, in assets/ of the build folder.
add_custom_target(assets DEPENDS fonts)
add_dependencies(play assets)

file(GLOB folders CONFIGURE_DEPENDS LIST_DIRECTORIES true ${PROJECT_SOURCE_DIR}/tools/assets/*)
foreach(folder ${folders})
  get_filename_component(name ${folder} NAME)
  file(GLOB sources CONFIGURE_DEPENDS ${folder}/*.cpp)
  if(name STREQUAL "kit" OR NOT sources)
    continue()
  endif()
  # All but the main function is a library, which other folders may use: see below.
  list(FILTER sources EXCLUDE REGEX "/main.cpp$")
  add_library(assets_${name} STATIC ${sources})
  target_precompile_headers(assets_${name} REUSE_FROM pch)
  target_link_libraries(assets_${name} PUBLIC assets_kit)
  add_checks(tools/assets/${name} "assets_${name};engine_nav")
  add_executable(make_${name} ${folder}/main.cpp)
  target_precompile_headers(make_${name} REUSE_FROM pch)
  target_link_libraries(make_${name} PRIVATE assets_${name})
  if(name STREQUAL "examples")
    continue()
  endif()
  set(made ${CMAKE_BINARY_DIR}/sources/${name}.made)
  add_custom_command(
    OUTPUT ${made}
    COMMAND ${CMAKE_COMMAND} -E rm -rf ${CMAKE_BINARY_DIR}/sources/${name}/data ${CMAKE_BINARY_DIR}/sources/${name}/ui
    COMMAND make_${name} ${CMAKE_BINARY_DIR}/sources/${name}
    COMMAND ${CMAKE_COMMAND} -E touch ${made}
    DEPENDS make_${name}
    COMMENT "Making the ${name}"
    VERBATIM)
  import_sources(${name} DEPENDS ${made})
  add_dependencies(assets import_${name})
endforeach()

# Villagers have the bodies of players, and the HUD is made like the icons.
target_link_libraries(assets_villagers PUBLIC assets_people)
target_link_libraries(assets_hud PUBLIC assets_icons)
# Effects are written as the program reads them.
target_link_libraries(assets_effects PUBLIC game_effect_file)
