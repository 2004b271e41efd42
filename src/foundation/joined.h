// Texts in a row.
#pragma once

#include <QStringList>

// The parts that aren't empty or blank.
QString joined(const QStringList &parts, const QString &separator = ", ");
