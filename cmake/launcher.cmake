# The start-up rules for downloaded code, see src/launcher/boot.h: a library of their own, since the game stands on them
# too.
option(STORE_BUILD "Without offers to pay, as the app store wants it" OFF)
set(CODE_KEY "" CACHE FILEPATH "Public key (PEM) for code packs; without one a build takes those of practice only")

set(code_key_file ${CODE_KEY})
set(code_key_is_for_practice false)
if(NOT CODE_KEY)
  set(code_key_file ${PROJECT_SOURCE_DIR}/tools/pack/practice_public.pem)
  set(code_key_is_for_practice true)
endif()
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${code_key_file})
file(READ ${code_key_file} code_key)
# A key of another kind, or the private one, would otherwise show only when no player gets new code any more.
if(NOT code_key MATCHES "^-----BEGIN PUBLIC KEY-----[\r\n]+MII.....BgkqhkiG9w0BAQEF")
  message(FATAL_ERROR "${code_key_file} isn't the public half of an RSA key: openssl rsa -in private.pem -pubout")
endif()
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/generated/code_key.h @ONLY CONTENT [[
#pragma once
constexpr bool CODE_KEY_IS_FOR_PRACTICE = @code_key_is_for_practice@;
constexpr char CODE_KEY[] = R"(@code_key@)";
]])

file(GLOB launcher_sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/src/launcher/*.cpp)
list(REMOVE_ITEM launcher_sources ${PROJECT_SOURCE_DIR}/src/launcher/main.cpp)
add_library(game_launcher STATIC ${launcher_sources})
target_include_directories(game_launcher PUBLIC ${PROJECT_SOURCE_DIR}/src PRIVATE ${CMAKE_BINARY_DIR}/generated)
target_compile_definitions(game_launcher PRIVATE $<$<BOOL:${STORE_BUILD}>:STORE_BUILD>)
target_precompile_headers(game_launcher REUSE_FROM pch)
target_link_libraries(game_launcher PUBLIC engine_files engine_crypto ${CMAKE_DL_LIBS})
add_checks(launcher game_launcher)

# What makes and signs packs, see tools/pack/release.h.
add_library(tools_pack STATIC ${PROJECT_SOURCE_DIR}/tools/pack/release.cpp)
target_include_directories(tools_pack PUBLIC ${PROJECT_SOURCE_DIR}/tools)
target_precompile_headers(tools_pack REUSE_FROM pch)
target_link_libraries(tools_pack PUBLIC game_launcher)
add_checks(tools/pack tools_pack)

add_executable(pack ${PROJECT_SOURCE_DIR}/tools/pack/main.cpp)
target_compile_definitions(pack PRIVATE PRACTICE_KEY="${PROJECT_SOURCE_DIR}/tools/pack/practice_key.pem")
target_precompile_headers(pack REUSE_FROM pch)
target_link_libraries(pack PRIVATE tools_pack)

# The tests start the real launcher with libraries that only say who they are.
foreach(name packaged downloaded)
  add_library(${name}_game MODULE ${PROJECT_SOURCE_DIR}/tests/launcher/game/game.cpp)
  target_include_directories(${name}_game PRIVATE ${PROJECT_SOURCE_DIR}/src)
  target_compile_definitions(${name}_game PRIVATE NAME="${name}")
endforeach()
target_link_libraries(test_launcher PRIVATE tools_pack)
add_dependencies(test_launcher client packaged_game downloaded_game)
target_compile_definitions(test_launcher PRIVATE PRACTICE_KEY="${PROJECT_SOURCE_DIR}/tools/pack/practice_key.pem"
  CLIENT="$<TARGET_FILE:client>" PACKAGED_GAME="$<TARGET_FILE:packaged_game>"
  DOWNLOADED_GAME="$<TARGET_FILE:downloaded_game>")
