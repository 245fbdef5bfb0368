# The rooms of the engine, from the ground up. A room's sources, tests and benchmarks are found by their folder;
# here stands only what each is built on.
room(base    LIBRARIES Boost::headers Threads::Threads)
# Messages are read a tenth faster when more of the parser becomes one function.
set_source_files_properties(${PROJECT_SOURCE_DIR}/src/engine/base/json_reader.cpp PROPERTIES
  COMPILE_OPTIONS "$<$<CONFIG:Release>:-mllvm;-inline-threshold=2000>")
room(tree    ROOMS base)
room(crypto  ROOMS base LIBRARIES OpenSSL::Crypto)
room(files   ROOMS base LIBRARIES ZLIB::ZLIB)
room(nav     ROOMS base)
room(os      ROOMS base LIBRARIES SDL2::SDL2)
room(sound   ROOMS base files LIBRARIES OpenAL::OpenAL PkgConfig::SNDFILE)
room(net     ROOMS base crypto LIBRARIES CURL::libcurl OpenSSL::SSL)
room(text    ROOMS base files LIBRARIES PkgConfig::FREETYPE PkgConfig::HARFBUZZ)
room(render  ROOMS base files text os LIBRARIES GLESv2 SDL2_image::SDL2_image astcenc)
room(ui      ROOMS tree render text os)
room(scene   ROOMS ui nav)
room(app     ROOMS scene sound net os)
