// A list of photographs as the figures of a report.
#pragma once

#include "chapters/photoalbum.h"
#include "reports/report.h"

// As the list's file has them.
QList<Figure> photoFigures(const PhotoPlace &place);
