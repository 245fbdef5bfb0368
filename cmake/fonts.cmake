# The program's fonts, cut out of Debian's into assets/fonts/ of the build folder, and the list of Thai words. Whatever
# lays out text has them when it is built; tests and benchmarks find the folder by the name BUILT_ASSETS.
set(font_folder ${CMAKE_BINARY_DIR}/assets/fonts)
set(font_files latin.woff2 thai.woff2 symbols.woff2 emoji.ttf)
list(TRANSFORM font_files PREPEND ${font_folder}/)
add_custom_command(
  OUTPUT ${font_files}
  COMMAND ${PROJECT_SOURCE_DIR}/tools/make_fonts.py ${font_folder}
  DEPENDS ${PROJECT_SOURCE_DIR}/tools/make_fonts.py
  COMMENT "Cutting the fonts"
  VERBATIM)
set(thai_words ${font_folder}/thai_words.txt)
set(tables_with_names items crows skills maps)
list(TRANSFORM tables_with_names REPLACE "(.+)" "${PROJECT_SOURCE_DIR}/data/\\1.json")
add_custom_command(
  OUTPUT ${thai_words}
  COMMAND ${CMAKE_COMMAND} -E make_directory ${font_folder}
  COMMAND ${PROJECT_SOURCE_DIR}/tools/make_thai_words.py ${thai_words}
  DEPENDS ${PROJECT_SOURCE_DIR}/tools/make_thai_words.py ${PROJECT_SOURCE_DIR}/tools/thai_words.txt ${tables_with_names}
  COMMENT "Listing Thai words"
  VERBATIM)
add_custom_target(fonts ALL DEPENDS ${font_files} ${thai_words})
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
target_link_libraries(text_sheet PRIVATE engine_render)
