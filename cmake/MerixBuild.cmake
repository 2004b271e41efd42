# What every library, test and benchmark of the program shares.

find_program(CCACHE ccache)
if(CCACHE AND NOT CMAKE_CXX_COMPILER_LAUNCHER)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CCACHE})
endif()

add_compile_options(-Wall -Wextra -Wno-missing-field-initializers)
add_compile_definitions(QT_NO_CAST_FROM_BYTEARRAY QT_NO_FOREACH)
find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

# merix_library(name [PUBLIC libs...] [PRIVATE libs...])
# A library of the sources that lie directly in the calling folder. Other folders include its
# headers by their path below src/, so that an include tells where it comes from.
function(merix_library name)
  cmake_parse_arguments(ARG "" "" "PUBLIC;PRIVATE" ${ARGN})
  file(GLOB sources CONFIGURE_DEPENDS *.cpp *.h)
  add_library(${name} STATIC ${sources})
  target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/src)
  target_link_libraries(${name} PUBLIC ${ARG_PUBLIC} PRIVATE ${ARG_PRIVATE})
endfunction()

# merix_test(name [GUI] libs...)
# One test program of the sources in the calling folder, with GUI for code that opens windows. It runs without a screen,
# from the project's folder.
function(merix_test name)
  file(GLOB sources CONFIGURE_DEPENDS *.cpp *.h)
  add_executable(${name} ${sources})
  if("GUI" IN_LIST ARGN)
    list(REMOVE_ITEM ARGN GUI)
    target_link_libraries(${name} PRIVATE test_support_gui ${ARGN})
  else()
    target_link_libraries(${name} PRIVATE test_support ${ARGN})
  endif()
  target_compile_definitions(${name} PRIVATE SAMPLES_DIR="tests/samples" SOURCE_DIR=".")
  target_compile_options(${name} PRIVATE -O0) # what is tested stays optimised
  add_test(NAME ${name} COMMAND ${name} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
  set_tests_properties(${name} PROPERTIES ENVIRONMENT "QT_QPA_PLATFORM=offscreen;LANG=C.UTF-8" TIMEOUT 600)
endfunction()

# merix_bench(name libs...)
# One benchmark program of the source NAME.cpp in the calling folder. Run it from the project's folder.
function(merix_bench name)
  add_executable(${name} ${name}.cpp)
  target_link_libraries(${name} PRIVATE benchmark::benchmark_main ${ARGN})
  target_compile_definitions(${name} PRIVATE SAMPLES_DIR="tests/samples")
endfunction()
