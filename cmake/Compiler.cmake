set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR})

# The sanitizers stay unoptimised: with -O1 they compile five times slower.
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -DNDEBUG")
set(CMAKE_CXX_FLAGS_DEBUG "-O0 -g1")
set(CMAKE_CXX_FLAGS_SANITIZE "-O0 -g1 -fsanitize=address,undefined -fno-sanitize-recover=all -D_GLIBCXX_ASSERTIONS")

# g++ 12 reports -Wrestrict for plain std::string concatenation. Designated initialisers may leave fields out.
add_compile_options(-Wall -Wextra -Werror -Wno-restrict -Wno-missing-field-initializers)
add_link_options(-fuse-ld=mold)
include_directories(${PROJECT_SOURCE_DIR}/src)

# With these settings ccache stores what uses a precompiled header, and checkouts share one cache.
set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1
    CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ccache)

# For number crunching that would make the unoptimised builds crawl. GLM is inlined by force, or the linker would
# hand these files its unoptimised copies.
function(always_optimise)
    set_source_files_properties(${ARGN} PROPERTIES COMPILE_OPTIONS "-O2;-fno-sanitize=all;-DGLM_FORCE_INLINE"
        SKIP_PRECOMPILE_HEADERS ON)
endfunction()
