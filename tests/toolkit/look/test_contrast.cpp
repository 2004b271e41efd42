// Whether people see what they are to read and to fill in: the ratios that accessibility guidelines ask for.
#include "toolkit/forms/checkbox.h"
#include "toolkit/forms/combobox.h"
#include "toolkit/forms/dateedit.h"
#include "toolkit/forms/longtextedit.h"
#include "toolkit/grid/cellpainter.h"
#include "toolkit/look/look.h"

#include <QApplication>
#include <QPainter>
#include <QPushButton>
#include <QRadioButton>
#include <QVBoxLayout>

#include <gtest/gtest.h>

using look::Colour;

static double luminance(const QColor &colour)
{
    const auto linear = [](double part) {
        return part <= 0.04045 ? part / 12.92 : std::pow((part + 0.055) / 1.055, 2.4);
    };
    return 0.2126 * linear(colour.redF()) + 0.7152 * linear(colour.greenF()) + 0.0722 * linear(colour.blueF());
}

static double ratio(const QColor &one, const QColor &other)
{
    const auto [low, high] = std::minmax({luminance(one), luminance(other)});
    return (high + 0.05) / (low + 0.05);
}

static std::string nameOf(const QColor &colour)
{
    return colour.name().toStdString();
}

TEST(Contrast, PaleTextsCanBeReadOnTheirGrounds)
{
    for (const Colour text : {Colour::Text, Colour::Muted, Colour::Faint})
        for (const Colour ground : {Colour::Sheet, Colour::Form, Colour::Ground, Colour::Stripe, Colour::Selection})
            EXPECT_GE(ratio(look::colour(text), look::colour(ground)), 4.5)
                << nameOf(look::colour(text)) << " on " << nameOf(look::colour(ground));
}

// What stands out most where a line from the left enters the control.
static double edgeRatio(const QImage &picture, const QRect &control)
{
    const QColor ground = picture.pixelColor(control.left() - 3, control.center().y());
    double best = 1;
    for (int x = control.left(); x < control.left() + 4; ++x)
        best = std::max(best, ratio(ground, picture.pixelColor(x, control.center().y())));
    return best;
}

TEST(Contrast, InputsShowTheirEdgesOnEveryGround)
{
    look::apply(*qApp);
    for (const char *ground : {"form", "box", "information"}) {
        QFrame place;
        place.setProperty("look", ground);
        place.setAttribute(Qt::WA_StyledBackground);
        auto *column = new QVBoxLayout(&place);
        const std::vector<QWidget *> controls = {new LineEdit,     new LongTextEdit, new ComboBox,   new DateEdit,
                                                 new CheckBox({}), new QRadioButton, new QPushButton};
        for (QWidget *control : controls)
            column->addWidget(control);
        place.show();
        QApplication::processEvents();
        controls.front()->clearFocus();
        const QImage picture = place.grab().toImage();
        for (const QWidget *control : controls)
            EXPECT_GE(edgeRatio(picture, control->geometry()), 3)
                << control->metaObject()->className() << " on " << ground;
    }
}

TEST(Contrast, CheckBoxesOfTablesShowOnEveryRow)
{
    look::apply(*qApp);
    for (const Colour ground :
         {Colour::Sheet, Colour::Stripe, Colour::Ground, Colour::Selection, Colour::GreenMark, Colour::PaleGreenMark,
          Colour::YellowMark, Colour::RedMark, Colour::BlueMark, Colour::OrangeMark}) {
        QImage picture(40, 28, QImage::Format_RGB32);
        picture.fill(look::colour(ground));
        QPainter painter(&picture);
        const QRect box(12, 6, 16, 16);
        paintCheck(painter, box, Qt::Unchecked);
        painter.end();
        EXPECT_GE(edgeRatio(picture, box), 3) << nameOf(look::colour(ground));
    }
}
