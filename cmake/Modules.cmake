# One module is one folder: its sources are found, its dependencies named.

# The headers nearly every file reads, compiled once.
add_library(common_headers OBJECT ${PROJECT_SOURCE_DIR}/cmake/common_headers.cpp)
target_precompile_headers(common_headers PRIVATE
  <nlohmann/json.hpp> <fmt/format.h>
  <algorithm> <array> <cmath> <coroutine> <cstdint> <functional> <map> <memory> <optional> <span>
  <string> <string_view> <unordered_map> <utility> <variant> <vector>)

# add_module(engine_canvas DEPENDS engine_base …): a library from every .cpp of the calling folder.
function(add_module name)
  cmake_parse_arguments(ARG "" "" "DEPENDS;SOURCES" ${ARGN})
  if(NOT ARG_SOURCES)
    file(GLOB ARG_SOURCES CONFIGURE_DEPENDS *.cpp)
  endif()
  add_library(${name} STATIC ${ARG_SOURCES})
  target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR})
  target_link_libraries(${name} PUBLIC ${ARG_DEPENDS})
  target_precompile_headers(${name} REUSE_FROM common_headers)
endfunction()

# add_suite(base_test DEPENDS engine_base …): a test program from every .cpp of the calling folder.
function(add_suite name)
  cmake_parse_arguments(ARG "" "" "DEPENDS;SOURCES" ${ARGN})
  if(NOT ARG_SOURCES)
    file(GLOB ARG_SOURCES CONFIGURE_DEPENDS *.cpp)
  endif()
  add_executable(${name} ${ARG_SOURCES})
  target_link_libraries(${name} PRIVATE ${ARG_DEPENDS} GTest::gmock GTest::gtest_main)
  target_precompile_headers(${name} REUSE_FROM common_test_headers)
  target_compile_definitions(${name} PRIVATE BAKED_DATA="${CMAKE_BINARY_DIR}/baked")
  gtest_discover_tests(${name} DISCOVERY_MODE PRE_TEST WORKING_DIRECTORY ${PROJECT_SOURCE_DIR}
    PROPERTIES TIMEOUT 120)
endfunction()

# Sources made of Boost's networking templates take minutes with all sanitizers: they keep the one for addresses.
function(build_boost_sources)
  if(BRACKENFOLD_SANITIZE)
    set_source_files_properties(${ARGN} PROPERTIES COMPILE_OPTIONS -fno-sanitize=undefined)
  endif()
endfunction()
