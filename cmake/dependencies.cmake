# Finds all external libraries. Modules link them through racer_dependencies.
find_package(Threads REQUIRED)
find_package(PkgConfig REQUIRED)
find_package(Protobuf REQUIRED)
find_package(OpenSSL REQUIRED)
find_package(ZLIB REQUIRED)
find_package(CURL REQUIRED)
find_package(spdlog REQUIRED)
find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
pkg_check_modules(SDL2 REQUIRED IMPORTED_TARGET sdl2)
pkg_check_modules(EGL REQUIRED IMPORTED_TARGET egl)
pkg_check_modules(GLES REQUIRED IMPORTED_TARGET glesv2)
pkg_check_modules(FREETYPE REQUIRED IMPORTED_TARGET freetype2)
pkg_check_modules(FONTCONFIG REQUIRED IMPORTED_TARGET fontconfig)
pkg_check_modules(HARFBUZZ REQUIRED IMPORTED_TARGET harfbuzz)
pkg_check_modules(ICU REQUIRED IMPORTED_TARGET icu-uc)
pkg_check_modules(OPENAL REQUIRED IMPORTED_TARGET openal)
pkg_check_modules(SNDFILE REQUIRED IMPORTED_TARGET sndfile)
pkg_check_modules(BULLET REQUIRED IMPORTED_TARGET bullet)
find_path(RECAST_INCLUDE_DIR Recast.h PATH_SUFFIXES recastnavigation REQUIRED)
find_library(RECAST_LIBRARY Recast REQUIRED)
find_library(DETOUR_LIBRARY Detour REQUIRED)
pkg_check_modules(PUGIXML REQUIRED IMPORTED_TARGET pugixml)
pkg_check_modules(LIBZIP REQUIRED IMPORTED_TARGET libzip)
pkg_check_modules(SQLCIPHER REQUIRED IMPORTED_TARGET sqlcipher)
pkg_check_modules(LIBSECRET REQUIRED IMPORTED_TARGET libsecret-1)
pkg_check_modules(PNG REQUIRED IMPORTED_TARGET libpng)
pkg_check_modules(JPEG REQUIRED IMPORTED_TARGET libturbojpeg)
pkg_check_modules(STB REQUIRED IMPORTED_TARGET stb)

add_library(racer_dependencies INTERFACE)
target_link_libraries(racer_dependencies INTERFACE
  Threads::Threads protobuf::libprotobuf OpenSSL::SSL OpenSSL::Crypto ZLIB::ZLIB CURL::libcurl
  spdlog::spdlog PkgConfig::SDL2 PkgConfig::EGL PkgConfig::GLES PkgConfig::FREETYPE
  PkgConfig::FONTCONFIG PkgConfig::HARFBUZZ PkgConfig::ICU PkgConfig::OPENAL PkgConfig::SNDFILE
  PkgConfig::BULLET ${RECAST_LIBRARY} ${DETOUR_LIBRARY} PkgConfig::PUGIXML PkgConfig::LIBZIP
  PkgConfig::SQLCIPHER PkgConfig::LIBSECRET PkgConfig::PNG PkgConfig::JPEG PkgConfig::STB)
target_include_directories(racer_dependencies SYSTEM INTERFACE ${RECAST_INCLUDE_DIR})
