function(find_sources result)
    list(TRANSFORM ARGN APPEND "/*.cpp" OUTPUT_VARIABLE patterns)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${patterns})
    set(${result} ${sources} PARENT_SCOPE)
endfunction()

# A set of precompiled library headers. None of our own is in one, so changing ours never rebuilds everything.
file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/Empty.cpp CONTENT "")
function(add_precompiled_headers name)
    add_library(${name} OBJECT ${PROJECT_BINARY_DIR}/Empty.cpp)
    target_precompile_headers(${name} PRIVATE ${ARGN})
endfunction()

# -pthread comes with some libraries, and a precompiled header serves only sources that agree with it.
add_compile_options(-pthread)
set(standard_headers <algorithm> <array> <chrono> <cmath> <coroutine> <filesystem> <functional> <map> <memory> <mutex>
    <optional> <set> <span> <string> <unordered_map> <unordered_set> <variant> <vector>
    <fmt/core.h> <glm/glm.hpp> <glm/gtc/quaternion.hpp>)
add_precompiled_headers(engine_headers ${standard_headers})
add_precompiled_headers(game_headers ${standard_headers} <boost/json.hpp>)

# A layer is linked as plain objects: out of an archive, the linker would drop what only registers itself.
function(add_layer name)
    cmake_parse_arguments(PARSE_ARGV 1 layer "" "ON;HEADERS" "SOURCES")
    add_library(${name}_objects OBJECT ${PROJECT_BINARY_DIR}/Empty.cpp ${layer_SOURCES})
    target_precompile_headers(${name}_objects REUSE_FROM ${layer_HEADERS})
    add_library(${name}_layer INTERFACE)
    target_link_libraries(${name}_layer INTERFACE $<TARGET_OBJECTS:${name}_objects> ${platform_LINK_LIBRARIES})
    add_custom_target(${name} DEPENDS ${name}_objects)
    if(layer_ON)
        target_link_libraries(${name}_layer INTERFACE ${layer_ON}_layer)
    endif()
endfunction()

function(add_program name)
    cmake_parse_arguments(PARSE_ARGV 1 program "" "HEADERS" "ON;SOURCES")
    add_executable(${name} ${program_SOURCES})
    target_precompile_headers(${name} REUSE_FROM ${program_HEADERS})
    list(TRANSFORM program_ON APPEND _layer)
    target_link_libraries(${name} PRIVATE ${program_ON})
endfunction()

# The layer that the tests and benchmarks of a top folder of src/ are linked with.
function(find_layer_of result folder)
    if(folder MATCHES "^(engine|core)$")
        set(${result} ${folder} PARENT_SCOPE)
    elseif(folder STREQUAL "battle")
        set(${result} board_rules PARENT_SCOPE)
    else()
        set(${result} game PARENT_SCOPE)
    endif()
endfunction()

# The folders directly below the current one that hold sources.
function(find_source_folders result)
    find_sources(folders ${CMAKE_CURRENT_SOURCE_DIR})
    list(TRANSFORM folders REPLACE "^${CMAKE_CURRENT_SOURCE_DIR}/" "")
    list(FILTER folders INCLUDE REGEX "/")
    list(TRANSFORM folders REPLACE "/.*" "")
    list(REMOVE_DUPLICATES folders)
    set(${result} ${folders} PARENT_SCOPE)
endfunction()
