# Fails when a source in FOLDER includes one of our headers that lies in none of the folders ALLOWED, or one of Qt's
# widgets unless "widgets" is among them.
cmake_minimum_required(VERSION 3.25)
file(GLOB sources ${FOLDER}/*.cpp ${FOLDER}/*.h)
foreach(source IN LISTS sources)
  file(STRINGS ${source} includes REGEX "^#include (\".*/|<.*/|<QtWidgets)")
  foreach(include IN LISTS includes)
    string(REGEX REPLACE "^#include .([^\">]*)/.*" "\\1" folder "${include}")
    if(include MATCHES "<QtWidgets")
      if(NOT "widgets" IN_LIST ALLOWED)
        message(SEND_ERROR "${source}: ${include}\nWidgets belong in toolkit, views and app.")
      endif()
    elseif(NOT folder IN_LIST ALLOWED
           AND (include MATCHES "^#include \"" OR IS_DIRECTORY ${CMAKE_CURRENT_LIST_DIR}/../src/${folder}))
      message(SEND_ERROR "${source}: ${include}\nIts library doesn't link that of src/${folder}.")
    endif()
  endforeach()
endforeach()
