# A module includes headers only of modules that it names, or that these name. Folders without a module belong to the
# one above them, and two modules of one folder count as one.
cmake_minimum_required(VERSION 3.25)
include(${CMAKE_ARGV3})  # all modules, with their folders and what each names

foreach(module ${modules})
  set(reached "")
  set(next ${module})
  while(next)
    list(POP_FRONT next one)
    if(NOT one IN_LIST reached)
      list(APPEND reached ${one})
      list(APPEND next ${${one}_depends})
      list(APPEND may_${${module}_folder} ${${one}_folder})
    endif()
  endwhile()
  list(APPEND folders ${${module}_folder})
endforeach()

function(find_module path result)
  while(path AND NOT path IN_LIST folders)
    cmake_path(GET path PARENT_PATH path)
  endwhile()
  set(${result} "${path}" PARENT_SCOPE)
endfunction()

file(GLOB_RECURSE sources RELATIVE ${CMAKE_CURRENT_SOURCE_DIR}
  engine/*.h engine/*.cpp game/*.h game/*.cpp local_world/*.h local_world/*.cpp)
foreach(source ${sources})
  find_module(${source} module)
  file(STRINGS ${source} includes REGEX "^#include \"")
  foreach(include ${includes})
    string(REGEX REPLACE "^#include \"([^\"]*)\".*" "\\1" header "${include}")
    find_module(${header} from)
    if(module AND from AND NOT from IN_LIST may_${module})
      message(SEND_ERROR "${source} needs ${from}, which its module doesn't name")
    endif()
  endforeach()
endforeach()
