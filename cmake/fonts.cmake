# The program's fonts, cut out of Debian's into assets/fonts/ of the build folder, and the list of Thai words, to which
# tools/thai_words.txt adds those of players. Whatever lays out text has them when it is built; tests and benchmarks find
# the folder by the name BUILT_ASSETS.
set(font_files latin.woff2 thai.woff2 symbols.woff2 emoji.ttf thai_words.tri)
list(TRANSFORM font_files PREPEND ${CMAKE_BINARY_DIR}/assets/fonts/)
add_custom_command(
  OUTPUT ${font_files}
  COMMAND ${PROJECT_SOURCE_DIR}/tools/make_fonts.py ${CMAKE_BINARY_DIR}/assets/fonts
  COMMAND ${CMAKE_COMMAND} -E copy /usr/share/libthai/thbrk.tri ${CMAKE_BINARY_DIR}/assets/fonts/thai_words.tri
  COMMAND trietool -p ${CMAKE_BINARY_DIR}/assets/fonts thai_words add-list -e utf-8 ${PROJECT_SOURCE_DIR}/tools/thai_words.txt
  DEPENDS ${PROJECT_SOURCE_DIR}/tools/make_fonts.py ${PROJECT_SOURCE_DIR}/tools/thai_words.txt
  COMMENT "Cutting the fonts"
  VERBATIM)
add_custom_target(fonts ALL DEPENDS ${font_files})
add_dependencies(engine_text fonts)

set(font_users fuzz_text_markup)
foreach(room text render ui scene app)
  list(APPEND font_users test_engine_${room} bench_engine_${room})
endforeach()
foreach(program ${font_users})
  if(TARGET ${program})
    target_compile_definitions(${program} PRIVATE BUILT_ASSETS="${CMAKE_BINARY_DIR}/assets")
  endif()
endforeach()

# Pages of text to look at: text_sheet FONT_FOLDER OUTPUT_FOLDER.
add_executable(text_sheet EXCLUDE_FROM_ALL ${PROJECT_SOURCE_DIR}/tools/text_sheet.cpp)
target_link_libraries(text_sheet PRIVATE engine_text)
