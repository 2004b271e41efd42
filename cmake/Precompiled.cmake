# The headers of other people's libraries that most of our sources need are compiled once. A compiler takes them only
# with the options that they were compiled with, hence one form each for models, windows and the tests of both.

set(model_headers
  <algorithm> <array> <atomic> <cmath> <functional> <map> <memory> <optional> <set> <span> <variant> <vector>
  <QCoreApplication> <QDateTime> <QDir> <QFile> <QHash> <QImage> <QLocale> <QPainter> <QPointer> <QSet> <QString>
  <QStringList> <QThread> <QTimer> <QUuid> <QVariant> <pugixml.hpp>)
set(window_headers
  <QAction> <QApplication> <QBoxLayout> <QComboBox> <QDialog> <QKeyEvent> <QLabel> <QLineEdit> <QMenu> <QPushButton>
  <QScrollArea> <QToolButton>)
set(test_headers <QTemporaryDir> <gmock/gmock.h> <support/qt_print.h>)

function(merix_precompile form)
  cmake_parse_arguments(ARG "" "" "HEADERS;LIBRARIES;OPTIONS" ${ARGN})
  set(source ${CMAKE_BINARY_DIR}/precompiled.cpp)
  file(CONFIGURE OUTPUT ${source} CONTENT "")
  add_library(precompiled_${form} OBJECT EXCLUDE_FROM_ALL ${source})
  set_target_properties(precompiled_${form} PROPERTIES AUTOMOC OFF)
  target_include_directories(precompiled_${form} PRIVATE ${CMAKE_SOURCE_DIR}/tests)
  target_compile_options(precompiled_${form} PRIVATE ${ARG_OPTIONS})
  target_link_libraries(precompiled_${form} PRIVATE Qt6::Gui PkgConfig::PUGIXML ${ARG_LIBRARIES})
  target_precompile_headers(precompiled_${form} PRIVATE ${model_headers} ${ARG_HEADERS})
endfunction()

merix_precompile(models)
merix_precompile(windows HEADERS ${window_headers} LIBRARIES Qt6::Widgets)
merix_precompile(model_tests HEADERS ${test_headers} LIBRARIES GTest::gmock OPTIONS ${MERIX_TEST_OPTIONS})
merix_precompile(window_tests
  HEADERS ${window_headers} ${test_headers}
  LIBRARIES Qt6::Widgets GTest::gmock
  OPTIONS ${MERIX_TEST_OPTIONS})
