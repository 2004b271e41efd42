// Colours, measures and icons of every window. Nothing else in the program names a colour.
#pragma once

#include <QColor>
#include <QIcon>
#include <QString>

class QApplication;
class QVariant;
class QWidget;

namespace look {

enum class Colour {
    Text,
    Muted,
    Faint, // from strong to weak
    Sheet,
    Form,
    Ground,
    Stripe, // white paper, what it lies on, bars and headers, every other row
    Line,
    Border,
    Active,
    ActiveDark,
    Selection, // the one blue
    Safe,
    SafeGround,
    Warning,
    WarningGround,
    WarningLine,
    Danger,
    GreenMark,
    PaleGreenMark,
    YellowMark,
    RedMark,
    BlueMark,
    OrangeMark, // grounds that tell kinds of rows apart; red also marks what is still to be filled in
    DangerGround,
    DangerLine,
    SafeLine,
};
QColor colour(Colour colour);

// Distances in device-independent pixels.
constexpr int spacing = 8;       // between controls of one row
constexpr int rowSpacing = 6;    // between the rows of a form
constexpr int groupSpacing = 12; // between groups that stand below each other
constexpr int wideSpacing = 16;  // around a form and between its columns
constexpr int rowHeight = 28;    // of tables

// An icon of the program by its name, such as "document-edit". resources/icons lists them.
QIcon icon(const QString &name);
// The same icon in one colour, for coloured grounds.
QIcon icon(const QString &name, Colour colour);

// Sets a property that the style sheet asks for, such as "look", also on a widget that is shown already.
void restyle(QWidget *widget, const char *property, const QVariant &value);

// Fonts, colours, style and Czech standard texts of the whole application.
void apply(QApplication &application);

} // namespace look
