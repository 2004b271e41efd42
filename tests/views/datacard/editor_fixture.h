// The cards of support/cards_fixture.h in the program's main window, worked with as a person does:
//
//     CardTab &tab = openTab(house, TabId::Areas);
//     type(tab, "Dokončení stavby", "80");                    // support/controls.h
//     typeInCell(grid(tab, "Plochy"), 0, "Výměra", "12,5*7"); // support/cells.h
//     EXPECT_EQ(shown(tab, "Cena celkem"), "4 650 000");
#pragma once

#include "support/cards_fixture.h"
#include "support/cells.h"
#include "support/test_frame.h"
#include "valuation/methodology.h"
#include "views/datacard/cardtab.h"
#include "views/datacard/cardwindow.h"
#include "views/datacard/install.h"

inline QString shown(const QWidget &tab, const ControlName &name)
{
    return control<QLineEdit>(tab, name)->text();
}

class EditorFixture : public CardsFixture, public TestFrame {
protected:
    EditorFixture()
    {
        addCardWindows(shell);
        frame.resize(1366, 768);
        frame.show();
        settle();
        notices::receive(Notice::ValuesChanged, &shell,
                         [this](const ValuesNotice &data) { told.values.push_back(data.onlyOf); });
        notices::receive(Notice::SelectedCard, &shell,
                         [this](const PropertyNotice &data) { told.selected.push_back(data.property); });
        notices::receive(Notice::PropertyListChanged, &shell, [this] { ++told.lists; });
    }
    ~EditorFixture() override
    {
        abandonInput(&frame);
        documents.closeAll();
        settle();
    }

    // Lets posted notices arrive, and those that they cause, and closed windows go.
    static void settle()
    {
        for (int round = 0; round < 4; ++round) {
            QApplication::processEvents();
            QApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        }
    }

    // Null when it isn't open.
    View_DKarta_Tabs *windowOf(const PropertyKey &property, bool future = false) const
    {
        return static_cast<View_DKarta_Tabs *>(
            documents.find(View_DKarta_Tabs::kind, View_DKarta_Tabs::documentKey(keyOf(property, future))));
    }

    // Opens the card as the list of properties does, and goes to one of its tabs.
    CardTab &openTab(const PropertyKey &property, TabId id = TabId::Information, bool future = false)
    {
        settle();
        notices::send(Notice::OpenDataCard, {.property = property});
        View_DKarta_Tabs *window = windowOf(property, future);
        if (!window || !window->isPageVisible(int(id)))
            throw std::runtime_error("no such tab");
        documents.activate(window);
        window->showPage(int(id));
        settle();
        return *window->currentTab();
    }

    // After a test changed the methodology.
    static void applyMethodology()
    {
        notices::send(Notice::CardMethodsChanged);
        notices::send(Notice::CardsChanged);
        settle();
    }

    struct {
        std::vector<quint64> values; // of which property, or 0
        std::vector<PropertyKey> selected;
        int lists = 0;
    } told;
};
