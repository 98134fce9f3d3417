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
  file(RELATIVE_PATH folder ${PROJECT_SOURCE_DIR} ${CMAKE_CURRENT_SOURCE_DIR})
  set_property(GLOBAL APPEND_STRING PROPERTY layers
    "list(APPEND modules ${name})\nset(${name}_folder ${folder})\nset(${name}_depends ${ARG_DEPENDS})\n")
endfunction()

# A test that modules include only what they name: see layers.cmake.
function(add_layers_test)
  get_property(layers GLOBAL PROPERTY layers)
  file(CONFIGURE OUTPUT layers.cmake CONTENT "${layers}" @ONLY)
  add_test(NAME layers COMMAND ${CMAKE_COMMAND} -P ${PROJECT_SOURCE_DIR}/cmake/layers.cmake
    ${CMAKE_CURRENT_BINARY_DIR}/layers.cmake WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
endfunction()

# add_suite(base_test DEPENDS engine_base …): a test program from every .cpp of the calling folder.
# SHARDS 4 lets a long one run as four processes side by side. REAL_TIME: it waits for a network, or plays as people
# do, so that a busy machine can make it fail.
function(add_suite name)
  cmake_parse_arguments(ARG "REAL_TIME" "SHARDS" "DEPENDS;SOURCES" ${ARGN})
  if(NOT ARG_SOURCES)
    file(GLOB ARG_SOURCES CONFIGURE_DEPENDS *.cpp)
  endif()
  add_executable(${name} ${ARG_SOURCES})
  target_link_libraries(${name} PRIVATE ${ARG_DEPENDS} GTest::gmock GTest::gtest_main)
  target_precompile_headers(${name} REUSE_FROM common_test_headers)
  # From where tests run, as they find data/ too: a full path would have them compiled anew in each work tree.
  file(RELATIVE_PATH baked ${PROJECT_SOURCE_DIR} ${CMAKE_BINARY_DIR}/baked)
  target_compile_definitions(${name} PRIVATE BAKED_DATA="${baked}")
  if(NOT ARG_SHARDS)
    set(ARG_SHARDS 1)
  endif()
  foreach(shard RANGE 1 ${ARG_SHARDS})
    set(entry ${name})
    if(ARG_SHARDS GREATER 1)
      string(APPEND entry _${shard})
    endif()
    math(EXPR index "${shard} - 1")
    add_test(NAME ${entry} COMMAND ${name} --gtest_brief=1 WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
    set_tests_properties(${entry} PROPERTIES TIMEOUT 600
      ENVIRONMENT "GTEST_TOTAL_SHARDS=${ARG_SHARDS};GTEST_SHARD_INDEX=${index}")
    if(ARG_REAL_TIME)
      set_tests_properties(${entry} PROPERTIES LABELS real_time)
    endif()
  endforeach()
endfunction()

# Sources made of Boost's networking templates. One of its own assertions fails where a connection's closing takes too
# long, and would end the program. With all sanitizers they take minutes: they keep the one for addresses.
function(build_boost_sources)
  set_source_files_properties(${ARGN} PROPERTIES COMPILE_DEFINITIONS BOOST_DISABLE_ASSERTS)
  if(BRACKENFOLD_SANITIZE)
    set_source_files_properties(${ARGN} PROPERTIES COMPILE_OPTIONS -fno-sanitize=undefined)
  endif()
endfunction()
