set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR})

# The sanitizers stay unoptimised: with -O1 they compile five times slower. The checks that are left out cost up to half
# of the compile time, and find little that the address sanitizer misses.
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -DNDEBUG")
set(CMAKE_CXX_FLAGS_DEBUG "-O0 -g1")
set(CMAKE_CXX_FLAGS_SANITIZE
    "-O0 -g1 -fsanitize=address,undefined,float-cast-overflow -fno-sanitize-recover=all -D_GLIBCXX_ASSERTIONS")
string(APPEND CMAKE_CXX_FLAGS_SANITIZE
    " -fno-sanitize=null,alignment,vptr,pointer-overflow,object-size,nonnull-attribute")

# Screens spend their time in the engine, and the server in its database, so optimising these less costs nothing that a
# player sees.
set(less_optimised $<$<CONFIG:Release>:-Og>)

# g++ 12 reports -Wrestrict for plain std::string concatenation. Designated initialisers may leave fields out.
add_compile_options(-Wall -Wextra -Werror -Wno-restrict -Wno-missing-field-initializers)
# With g++ 12 this is the only way to allow a field that is named like its type: `Ref<Image> Image`.
add_compile_options(-fms-extensions)
# Programs at a fixed address are a third smaller and start in half the time.
add_compile_options(-fno-pie)
add_link_options(-fuse-ld=mold -no-pie)
include_directories(${PROJECT_SOURCE_DIR}/src ${PROJECT_SOURCE_DIR})
# A failed test names its source from the root of the checkout, since the cache may hold what another one has compiled.
add_compile_options(-fmacro-prefix-map=${PROJECT_SOURCE_DIR}/=)

# With these settings ccache stores what uses a precompiled header, runs no preprocessor of its own, and checkouts share
# one cache.
set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_DEPEND=1
    CCACHE_PCH_EXTSUM=1 CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ccache)

# For number crunching that would make the unoptimised builds crawl. GLM is inlined by force, or the linker would
# hand these files its unoptimised copies.
function(always_optimise)
    set_source_files_properties(${ARGN} PROPERTIES COMPILE_OPTIONS "-O2;-fno-sanitize=all;-DGLM_FORCE_INLINE"
        SKIP_PRECOMPILE_HEADERS ON SKIP_UNITY_BUILD_INCLUSION ON)
endfunction()
