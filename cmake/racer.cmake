# The compiler flags, and the functions that define modules.
add_library(racer_flags INTERFACE)
# Servers may send any number. With -fwrapv, sums that are too large wrap around instead of being
# undefined behavior.
target_compile_options(racer_flags INTERFACE
  -Wall -Wextra -Werror -Wno-missing-field-initializers -fwrapv $<$<CONFIG:Release>:-O2 -g1>)
target_include_directories(racer_flags INTERFACE ${CMAKE_SOURCE_DIR}/src)
target_compile_definitions(racer_flags INTERFACE
  GLM_FORCE_LEFT_HANDED GLM_FORCE_RADIANS GLM_ENABLE_EXPERIMENTAL GLM_FORCE_CTOR_INIT
  BOOST_ALLOW_DEPRECATED_HEADERS)
target_link_libraries(racer_flags INTERFACE racer_dependencies)
if(RACER_SANITIZE)
  target_compile_options(racer_flags INTERFACE
    -fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
  target_link_options(racer_flags INTERFACE -fsanitize=address,undefined)
endif()

# Clean builds compile several small files as one, which is much faster. cmake/batches.py chooses
# the files.
option(RACER_BATCHES "Compile small files together" OFF)
function(racer_batch target)
  if(NOT RACER_BATCHES)
    return()
  endif()
  execute_process(COMMAND ${CMAKE_SOURCE_DIR}/cmake/batches.py 2000 ${ARGN}
    OUTPUT_VARIABLE batches OUTPUT_STRIP_TRAILING_WHITESPACE COMMAND_ERROR_IS_FATAL ANY)
  string(REPLACE "\n" ";" batches "${batches}")
  foreach(entry ${batches})
    string(REGEX MATCH "^([0-9]+) (.+)$" entry ${entry})
    set_source_files_properties(${CMAKE_MATCH_2} PROPERTIES UNITY_GROUP ${CMAKE_MATCH_1})
  endforeach()
  set_target_properties(${target} PROPERTIES UNITY_BUILD ON UNITY_BUILD_MODE GROUP)
endfunction()

# racer_module(name) compiles every .cpp below the current folder into the object library `name`.
# The next build finds new files by itself. Object libraries also keep components that are only
# registered and never referenced. Only the engine does not use the precompiled header with the
# messages.
function(racer_module name)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.cpp)
  if(NOT RACER_DEVELOPMENT)
    list(FILTER sources EXCLUDE REGEX "_samples\\.cpp$")
  endif()
  if(NOT sources)
    add_library(${name} INTERFACE)
    return()
  endif()
  add_library(${name} OBJECT ${sources})
  racer_batch(${name} ${sources})
  target_link_libraries(${name} PUBLIC racer_flags racer_proto)
  if(name STREQUAL engine)
    target_precompile_headers(${name} PRIVATE <pch.h>)
  else()
    target_precompile_headers(${name} REUSE_FROM racer_proto)
  endif()
endfunction()
