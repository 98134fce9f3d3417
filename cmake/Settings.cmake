# Language, warnings and sanitizers, the same for every target of ours.
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)

option(BRACKENFOLD_SANITIZE "Build with address and undefined-behaviour sanitizers" OFF)
option(BRACKENFOLD_EXTRAS "Also build what only samples and tests show" OFF)

# Pictures are baked and worlds simulated bit for bit alike everywhere: no fused multiply-add.
add_compile_options(-Wall -Wextra -Wno-missing-field-initializers -Wpedantic -Wshadow -Wnon-virtual-dtor -Werror
  -ffp-contract=off)
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
  add_compile_options(-Wno-maybe-uninitialized)  # GCC 12 sees ghosts in optimised variants
endif()

# Compiled once natively; the browser build has no such library.
if(EMSCRIPTEN)
  add_compile_definitions(FMT_HEADER_ONLY=1)
else()
  find_package(fmt REQUIRED)
  link_libraries(fmt::fmt)
endif()

# What another work tree or an earlier state has compiled isn't compiled again.
find_program(CCACHE ccache)
if(CCACHE AND NOT EMSCRIPTEN)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1
    CCACHE_INODECACHE=1  # or the precompiled header is read anew for each file
    CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${CCACHE})
endif()

set(CMAKE_CXX_FLAGS_DEBUG "-O1 -g1")
set(CMAKE_CXX_FLAGS_RELEASE "-O2")

if(BRACKENFOLD_SANITIZE)
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined)
endif()

find_program(MOLD_LINKER mold)
if(MOLD_LINKER AND CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
  add_link_options(-fuse-ld=mold)
endif()

if(EMSCRIPTEN)
  add_compile_options(-Wno-shadow)  # clang counts parameters named like members of their own class
  # Headers of libraries through links, never all of the machine's own headers.
  file(MAKE_DIRECTORY ${PROJECT_BINARY_DIR}/include)
  foreach(library nlohmann fmt stb webp)
    file(CREATE_LINK /usr/include/${library} ${PROJECT_BINARY_DIR}/include/${library} SYMBOLIC)
  endforeach()
  include_directories(SYSTEM ${PROJECT_SOURCE_DIR}/web/include ${PROJECT_BINARY_DIR}/include)
endif()
