// Tests find a control by what people read there. A name that fits none, or several, must end the test, not pick one.
#include "support/controls.h"
#include "toolkit/forms/formview.h"

#include <QPlainTextEdit>

#include <gtest/gtest-spi.h>

namespace {

struct Building {
    double width = 0, depth = 0;
    QString note;
};

class BuildingView : public MyFormView {
public:
    BuildingView()
    {
        form.record([this] { return &building; });
        width = &form.edit("Šířka:", &Building::width);
        form.button({}, "list-add", [] {}).tip("Nová budova\n\nUloží předchozí.");
        form.group("Garáž");
        depth = &form.edit("Hloubka", &Building::depth).sideButton("edit-paste", "Připravené texty", [] {});
        form.longText({}, &Building::note);
        form.group("Sklep");
        form.edit("Hloubka", &Building::depth);
        form.check("Hloubka");
    }

    Building building;
    FormItem *width = nullptr, *depth = nullptr;
    std::vector<int> heard;

protected:
    void OnDataChanged(int id) override { heard.push_back(id); }
};

} // namespace

TEST(Names, AreWhatPeopleRead)
{
    BuildingView view;
    type(view, "Šířka", "12");
    type(view, "Garáž: Hloubka", "7");
    EXPECT_EQ(view.building.width, 12);
    EXPECT_EQ(view.building.depth, 7);
    EXPECT_EQ(view.heard, (std::vector{view.width->id(), view.width->id(), view.depth->id()}));
    press(view, "Nová budova");
    press(view, "Připravené texty: Hloubka");
    press(view, "Hloubka"); // the only one that can be pressed
    EXPECT_TRUE(control<QPlainTextEdit>(view, "Garáž"));
}

TEST(Names, MustFitExactlyOneControl)
{
    BuildingView view;
    EXPECT_NONFATAL_FAILURE(control<QLineEdit>(view, "Výška"), "0 controls are called \"Výška\"; there is\n  Šířka");
    EXPECT_NONFATAL_FAILURE(control<QLineEdit>(view, "Hloubka"), "Sklep: Hloubka");
    view.depth->setVisible(false);
    EXPECT_EQ(control<QLineEdit>(view, "Hloubka"), control<QLineEdit>(view, "Sklep: Hloubka"));
}
