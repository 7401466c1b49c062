find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_package(Boost 1.81 REQUIRED COMPONENTS json)

# What only the engine's own sources may include.
pkg_check_modules(platform REQUIRED IMPORTED_TARGET
    sdl2 epoxy librsvg-2.0 cairo freetype2 harfbuzz fontconfig openal sndfile libcurl)
add_library(platform_libraries INTERFACE)
target_link_libraries(platform_libraries INTERFACE PkgConfig::platform)

# What only the server links.
pkg_check_modules(storage REQUIRED sqlite3)

# What every layer may use.
pkg_check_modules(common REQUIRED fmt icu-uc icu-i18n openssl pugixml libzip zlib)
link_libraries(${common_LINK_LIBRARIES} ${Boost_JSON_LIBRARY_RELEASE} Threads::Threads)
