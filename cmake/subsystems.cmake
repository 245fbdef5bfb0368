# The game's subsystems, from the ground up: each folder of src/ beside the engine. Sources, tests (tests/<name>/) and
# benchmarks (benchmarks/<name>/) are found by their folder; here stands only what each is built on.

# A folder includes only those before it; tools/check_arrows.py sees to that.
set(FROM_THE_GROUND_UP
  engine launcher service style items models updates world core windows lobby hud play app showroom harness module)

include(cmake/launcher.cmake)

# subsystem(name ROOMS engine-room... DEPENDS other-subsystem... LIBRARIES target... WITH folder... WITHOUT folder...)
#
# Makes the object library `game_<name>`. Its objects end up in the game library, and in the tests of everything that
# is built on it. The folders after WITH belong to it too: their classes and its own call each other. Those after
# WITHOUT lie within its own but are libraries by themselves.
function(subsystem name)
  cmake_parse_arguments(PARSE_ARGV 1 SUB "" "" "ROOMS;DEPENDS;LIBRARIES;WITH;WITHOUT")
  list(TRANSFORM SUB_ROOMS PREPEND engine_)
  list(TRANSFORM SUB_DEPENDS PREPEND game_)
  set(folders ${name} ${SUB_WITH})
  set(patterns ${folders})
  list(TRANSFORM patterns REPLACE "(.+)" "${PROJECT_SOURCE_DIR}/src/\\1/*.cpp")
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${patterns})
  foreach(folder ${SUB_WITHOUT})
    list(FILTER sources EXCLUDE REGEX "/src/${folder}/")
  endforeach()
  if(NOT sources)
    set(sources ${CMAKE_BINARY_DIR}/pch.cpp)
  endif()
  add_library(game_${name} OBJECT ${sources})
  target_include_directories(game_${name} PUBLIC ${PROJECT_SOURCE_DIR}/src)
  target_precompile_headers(game_${name} REUSE_FROM pch)
  target_link_libraries(game_${name} PUBLIC ${SUB_ROOMS} ${SUB_DEPENDS} ${SUB_LIBRARIES})

  # Objects are linked only by those who name their library, so whoever uses one must name all below it too.
  set(all game_${name})
  foreach(other ${SUB_DEPENDS})
    get_target_property(below ${other} WITH_ALL_BELOW)
    list(APPEND all ${below})
  endforeach()
  list(REMOVE_DUPLICATES all)
  set_target_properties(game_${name} PROPERTIES WITH_ALL_BELOW "${all}")
  set_property(GLOBAL APPEND PROPERTY SUBSYSTEMS game_${name})

  foreach(folder ${folders})
    add_checks(${folder} "${all}")
    foreach(program test_${folder} bench_${folder} fuzz_${folder}_packets fuzz_${folder}_messages)
      if(TARGET ${program})
        target_compile_definitions(${program} PRIVATE
          PACKAGED="${CMAKE_BINARY_DIR}/packaged" BUILT_ASSETS="${CMAKE_BINARY_DIR}/assets")
      endif()
    endforeach()
  endforeach()
endfunction()

# How effect files are read and written: a library of its own, since the tools that make them stand on it too.
file(GLOB effect_file_sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/src/models/effects/file/*.cpp)
add_library(game_effect_file STATIC ${effect_file_sources})
target_include_directories(game_effect_file PUBLIC ${PROJECT_SOURCE_DIR}/src)
target_precompile_headers(game_effect_file REUSE_FROM pch)
target_link_libraries(game_effect_file PUBLIC engine_base)

subsystem(style    ROOMS ui files WITH items)
subsystem(models   ROOMS scene files DEPENDS style LIBRARIES game_effect_file WITHOUT models/effects/file)
subsystem(app      ROOMS app crypto DEPENDS models LIBRARIES game_launcher
          WITH service updates world core windows lobby hud play)
subsystem(showroom ROOMS app DEPENDS app)
subsystem(harness  ROOMS app DEPENDS app showroom)

# It hears which fields of messages the program reads, see tests/fuzz/asked_fields.h.
foreach(function 2atERKN5boost4json5valueESt17basic_string_viewIcSt11char_traitsIcEE
                 2atERKN5boost4json6objectESt17basic_string_viewIcSt11char_traitsIcEE
                 10as_integerERKN5boost4json5valueEl 7as_realERKN5boost4json5valueEd
                 8as_truthERKN5boost4json5valueEb 7as_listERKN5boost4json5valueE 9as_recordERKN5boost4json5valueE
                 7as_textERKN5boost4json5valueESt17basic_string_viewIcSt11char_traitsIcEE)
  target_link_options(fuzz_world_messages PRIVATE LINKER:--wrap=_ZN6engine${function})
endforeach()
