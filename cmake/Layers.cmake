function(find_sources result)
    list(TRANSFORM ARGN APPEND "/*.cpp" OUTPUT_VARIABLE patterns)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${patterns})
    set(${result} ${sources} PARENT_SCOPE)
endfunction()

set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS cmake/layers.txt)
file(STRINGS cmake/layers.txt layer_lines REGEX "^[a-z]")

# Sorts the sources below a folder into base_sources, rules_sources, engine_sources and game_sources.
macro(sort_into_layers folder)
    file(GLOB_RECURSE unsorted CONFIGURE_DEPENDS RELATIVE ${folder} ${folder}/*.cpp)
    list(FILTER unsorted INCLUDE REGEX "/")
    foreach(line ${layer_lines})
        string(REGEX MATCH "^([a-z]+) +(.*)$" line "${line}")
        set(sorted ${CMAKE_MATCH_1}_sources)
        set(pattern "^(${CMAKE_MATCH_2})$")
        set(${sorted} ${unsorted})
        list(FILTER ${sorted} INCLUDE REGEX "${pattern}")
        list(FILTER unsorted EXCLUDE REGEX "${pattern}")
        list(TRANSFORM ${sorted} PREPEND ${folder}/)
    endforeach()
endmacro()

# A set of precompiled library headers, and the options of all that is compiled with it. None of our own headers is in
# one, so changing ours never rebuilds everything.
file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/Empty.cpp CONTENT "")
function(add_precompiled_headers name)
    cmake_parse_arguments(PARSE_ARGV 1 set "" "" "OPTIONS")
    add_library(${name} OBJECT ${PROJECT_BINARY_DIR}/Empty.cpp)
    target_compile_options(${name} PRIVATE ${set_OPTIONS})
    target_precompile_headers(${name} PRIVATE ${set_UNPARSED_ARGUMENTS})
    set_target_properties(${name} PROPERTIES SHARED_OPTIONS "${set_OPTIONS}"
        CXX_COMPILER_LAUNCHER "${PROJECT_SOURCE_DIR}/cmake/with-checksum;${CMAKE_CXX_COMPILER_LAUNCHER}")
endfunction()

function(use_precompiled_headers target headers)
    target_precompile_headers(${target} REUSE_FROM ${headers})
    target_compile_options(${target} PRIVATE $<TARGET_GENEX_EVAL:${headers},$<TARGET_PROPERTY:${headers},SHARED_OPTIONS>>)
endfunction()

# -pthread comes with some libraries, and a precompiled header serves only sources that agree with it.
add_compile_options(-pthread)
set(standard_headers <algorithm> <array> <chrono> <cmath> <coroutine> <filesystem> <functional> <map> <memory> <mutex>
    <optional> <set> <span> <string> <unordered_map> <unordered_set> <variant> <vector>
    <fmt/core.h> <glm/glm.hpp> <glm/gtc/quaternion.hpp>)
add_precompiled_headers(rules_headers ${standard_headers} <boost/json.hpp>)
add_precompiled_headers(engine_headers ${standard_headers} OPTIONS ${fewer_checks})
add_precompiled_headers(game_headers ${standard_headers} <boost/json.hpp> OPTIONS ${fewer_checks} ${less_optimised})

# The optimised and the sanitizer build compile each folder of a target as one source, so that its headers are read only
# once. This is CMake's unity build, except that its includes hold no absolute path, so checkouts share one cache.
function(add_sources target)
    if(CMAKE_BUILD_TYPE STREQUAL Debug)
        target_sources(${target} PRIVATE ${ARGN})
        return()
    endif()
    set(folders)
    foreach(source ${ARGN})
        get_source_file_property(is_alone ${source} SKIP_UNITY_BUILD_INCLUSION)
        if(is_alone)
            target_sources(${target} PRIVATE ${source})
            continue()
        endif()
        cmake_path(ABSOLUTE_PATH source)
        cmake_path(RELATIVE_PATH source BASE_DIRECTORY ${PROJECT_SOURCE_DIR})
        cmake_path(GET source PARENT_PATH folder)
        list(APPEND folders ${folder})
        string(APPEND "sources_in_${folder}" "#include \"${source}\"\n")
    endforeach()
    list(REMOVE_DUPLICATES folders)
    foreach(folder ${folders})
        set(file ${PROJECT_BINARY_DIR}/folders/${target}/${folder}.cpp)
        file(CONFIGURE OUTPUT ${file} CONTENT "${sources_in_${folder}}")
        # The warning is about types from headers, and g++ takes every included file for one.
        set_source_files_properties(${file} PROPERTIES COMPILE_OPTIONS -Wno-subobject-linkage)
        target_sources(${target} PRIVATE ${file})
    endforeach()
endfunction()

# A layer is linked as plain objects: out of an archive, the linker would drop what only registers itself.
# A program gets the objects of the layers that it names and of all below them.
function(add_layer name)
    cmake_parse_arguments(PARSE_ARGV 1 layer "" "HEADERS" "ON;LIBRARIES;SOURCES")
    add_library(${name}_objects OBJECT ${PROJECT_BINARY_DIR}/Empty.cpp)
    add_sources(${name}_objects ${layer_SOURCES})
    use_precompiled_headers(${name}_objects ${layer_HEADERS})
    add_library(${name}_layer INTERFACE)
    target_sources(${name}_layer INTERFACE $<TARGET_OBJECTS:${name}_objects>)
    list(TRANSFORM layer_ON APPEND _layer)
    target_link_libraries(${name}_layer INTERFACE ${layer_ON} ${layer_LIBRARIES})
    add_custom_target(${name} DEPENDS ${name}_objects)
endfunction()

function(add_program name)
    cmake_parse_arguments(PARSE_ARGV 1 program "" "HEADERS" "ON;SOURCES")
    add_executable(${name} ${program_SOURCES})
    use_precompiled_headers(${name} ${program_HEADERS})
    list(TRANSFORM program_ON APPEND _layer)
    target_link_libraries(${name} PRIVATE ${program_ON})
endfunction()
