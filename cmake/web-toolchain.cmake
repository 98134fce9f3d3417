# The browser build, with Debian's Emscripten.
find_program(EMCC emcc REQUIRED)
file(REAL_PATH ${EMCC} emcc_script)
get_filename_component(emscripten_root ${emcc_script} DIRECTORY)
include(${emscripten_root}/cmake/Modules/Platform/Emscripten.cmake)

# Its optimiser needs a node package that Debian installs outside of node's own search path.
set(ENV{NODE_PATH} /usr/share/nodejs)
set_property(GLOBAL PROPERTY RULE_LAUNCH_LINK "env NODE_PATH=/usr/share/nodejs")
