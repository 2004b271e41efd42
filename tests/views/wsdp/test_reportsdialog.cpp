// Whatever hands and the office do in the middle of it, the bill shows what was confirmed, once.
#include "toolkit/forms/messagebox.h"
#include "toolkit/frame/commandids.h"
#include "views/wsdp/wsdp_windows.h"

#include <QLabel>

namespace {

class ReportsWindow : public WsdpWindows {
protected:
    ReportsWindow()
    {
        logIn();
        wsdpOrderLists().sheets.items = {house, farm};
    }

    static void hold(QWidget *widget, Qt::Key key)
    {
        QKeyEvent repeated(QEvent::KeyPress, key, Qt::NoModifier, {}, true);
        QApplication::sendEvent(widget, &repeated);
        // As X11 tells it when Qt misses that the two belong together.
        for (const QEvent::Type type : {QEvent::KeyRelease, QEvent::KeyPress}) {
            QKeyEvent half(type, key, Qt::NoModifier);
            half.setTimestamp(5000);
            QApplication::sendEvent(widget, &half);
        }
    }
    // The second half of one.
    static void doubleClick(QWidget *button)
    {
        const QPointF middle = button->rect().center(), onScreen = button->mapToGlobal(middle);
        QMouseEvent press(QEvent::MouseButtonDblClick, middle, onScreen, Qt::LeftButton, Qt::LeftButton, {});
        QApplication::sendEvent(button, &press);
        QTest::mouseRelease(button, Qt::LeftButton);
    }
    // The office carries out the next such call but doesn't answer; meanwhile the user does something.
    void during(const QString &operation, std::function<void(QWidget &progress)> work)
    {
        office.meddle(operation, [this, work](HttpServer::Reply &reply) {
            reply.withheld = true;
            QMetaObject::invokeMethod(&shell, [work] { work(*QApplication::activeModalWidget()); });
        });
    }
};

} // namespace

TEST_F(ReportsWindow, TicksOwnReportsOnceTheyAreReadyAndRespectsTheUser)
{
    const quint64 colleagues = office.add({.content = "<Vypis/>"});
    office.makesSlowly = true;
    orderSheets({}, false);
    open<Reports>(ID_WSDP_SESTAVY, [&](Reports &reports) {
        const auto *download = control(reports, "Stáhnout označené");
        EXPECT_FALSE(download->isEnabled());
        office.finishAll();
        ASSERT_TRUE(QTest::qWaitFor([&] { return download->isEnabled(); }, 120'000));
        Grid *grid = control<Grid>(reports, "Seznam sestav");
        const auto toggle = [grid](quint64 id) {
            grid->selectId(id);
            QTest::keyClick(grid, Qt::Key_Space);
        };
        toggle(third);
        press(reports, "Obnovit");
        EXPECT_TRUE(isShown(reports, "Označeno: 1, k zaplacení 100 Kč"));

        press(reports, "Stáhnout označené");
        EXPECT_THAT(office.bill(), IsEmpty());
        person.willAnswer({Yes, Yes});
        press(reports, "Stáhnout označené");
        EXPECT_FALSE(download->isEnabled());
        toggle(colleagues);
        press(reports, "Smazat označené");
        EXPECT_THAT(rows(reports, "Seznam sestav"),
                    ElementsAre(Says("|zpracován|"), Says("|zaúčtován|100 Kč|LV_781118_212_5000000002.xml")));
    });
    EXPECT_THAT(office.bill(), ElementsAre(second));
}

TEST_F(ReportsWindow, SaysWhenItNoLongerWatchesWhatIsPending)
{
    office.add({.stav = "čeká"});
    open<Reports>(ID_WSDP_SESTAVY, [this](Reports &reports) {
        const auto *note = control<QLabel>(reports, "Ještě se připravuje: 1");
        office.refuse("seznamSestav", WsdpServer::message(210));
        ASSERT_TRUE(QTest::qWaitFor([&] { return note->text().contains("není aktuální"); }, 120'000));
        EXPECT_THAT(rows(reports, "Seznam sestav"), SizeIs(1));
        press(reports, "Obnovit");
        EXPECT_EQ(note->text(), "Ještě se připravuje: 1");
    });
}

TEST_F(ReportsWindow, HeldKeysAndDoubleClicksAnswerNothing)
{
    open<WSDP_LVDlg>(ID_WSDP_LV, [](auto &order) {
        doubleClick(control(order, "Objednat"));
        hold(control(order, "Objednat"), Qt::Key_Return);
        hold(&order, Qt::Key_Escape);
        EXPECT_TRUE(order.isVisible());
    });
    EXPECT_THAT(office.fieldsOf("generujLVZjednodusene"), IsEmpty());

    orderSheets({}, false);
    int questions = 0;
    const auto beHasty = [&](QWidget &box) {
        ++questions;
        QPushButton *yes = box.findChildren<QPushButton *>().first();
        ASSERT_EQ(yes->text(), "&Ano");
        doubleClick(yes);
        for (const Qt::Key key : {Qt::Key_Return, Qt::Key_Enter, Qt::Key_Space, Qt::Key_A})
            hold(yes, key);
        EXPECT_TRUE(box.isVisible());
        QTest::keyClick(box.focusWidget(), Qt::Key_Return);
    };
    user::install([&](const user::Message &message) {
        user::Answer answer{};
        onUiThread([&] {
            inNextDialog(beHasty);
            answer = showMessageBox(message);
        });
        return answer;
    });
    open<Reports>(ID_WSDP_SESTAVY, [](Reports &reports) {
        QTest::keyClick(&reports, Qt::Key_Return);
        hold(&reports, Qt::Key_Return);
        doubleClick(control(reports, "Stáhnout označené"));
    });
    EXPECT_EQ(questions, 1);
    EXPECT_THAT(office.bill(), IsEmpty());
}

TEST_F(ReportsWindow, EscapeInAFetchStopsThePurchaseAndTheSameReportComesFree)
{
    orderSheets({}, false);
    open<Reports>(ID_WSDP_SESTAVY, [this](Reports &reports) {
        during("vratSestavu", [&reports](QWidget &progress) {
            press(reports, "Stáhnout označené");
            reports.reject();
            // The second click on the question's button falls on the one that lay beneath it.
            QPushButton *stop = progress.findChild<QPushButton *>();
            doubleClick(stop);
            hold(&progress, Qt::Key_Escape);
            EXPECT_TRUE(stop->isEnabled());
            QTest::keyClick(&progress, Qt::Key_Escape);
            EXPECT_FALSE(stop->isEnabled());
        });
        person.willAnswer({Yes});
        press(reports, "Stáhnout označené");
        EXPECT_TRUE(reports.isVisible());
        EXPECT_THAT(office.bill(), ElementsAre(first));
        EXPECT_THAT(person.heard, ElementsAre(Says("200 Kč"), Says("může být zaplacena")));
        EXPECT_THAT(rows(reports, "Seznam sestav").last(), AllOf(Says("x|"), Says("neuloženo")));

        person.willAnswer({Yes});
        press(reports, "Stáhnout označené");
        EXPECT_THAT(person.heard.last(), AllOf(Says("již zaplaceno"), Says("zaplacení:  100 Kč")));
    });
    EXPECT_THAT(office.bill(), ElementsAre(first, second));
    EXPECT_THAT(savedFiles(), SizeIs(2));
}

TEST_F(ReportsWindow, AStoppedOrderShowsTheReportsAndIsNotSentAgainUnasked)
{
    open<WSDP_LVDlg>(ID_WSDP_LV, [this](auto &order) {
        during("generujLVZjednodusene", [&order](QWidget &progress) {
            press(order, "Objednat");
            progress.close();
        });
        press(order, "Objednat");
        inNext<Reports>([this](Reports &reports) {
            EXPECT_THAT(rows(reports, "Seznam sestav"), ElementsAre(Says("|Výpis z katastru|")));
            inNext<WSDP_LVDlg>([this](auto &rest) {
                press(rest, "Objednat");
                inNext<Reports>([this](Reports &) { inNext<WSDP_LVDlg>([](auto &) {}); });
            });
        });
    });
    EXPECT_THAT(office.fieldsOf("generujLVZjednodusene"), ElementsAre(Says("lvCislo=212"), Says("lvCislo=48")));
    EXPECT_THAT(office.bill(), IsEmpty());
}

TEST_F(ReportsWindow, TheEndOfTheLoginClosesTheWindowsAndKeepsWhatWasBought)
{
    const auto refusal = WsdpServer::fault("wsse:FailedAuthentication");
    office.refuse("generujLVZjednodusene", refusal, 1);
    open<WSDP_LVDlg>(ID_WSDP_LV, [](auto &order) {
        press(order, "Objednat");
        EXPECT_FALSE(order.isVisible());
    });
    logIn();
    EXPECT_EQ(orderSheets({}, false).accepted, 1);

    office.refuse("vratSestavu", refusal, 1);
    WsdpPurchased received;
    inNext<Reports>([this](Reports &reports) {
        person.willAnswer({Yes});
        press(reports, "Stáhnout označené");
        EXPECT_FALSE(reports.isVisible());
    });
    Reports([&](const WsdpPurchased &bought) { received = bought; }).exec();
    EXPECT_THAT(received.files, SizeIs(1));
    EXPECT_THAT(office.bill(), ElementsAre(first));

    // Also while the window only waits.
    logIn();
    office.add({.stav = "čeká"});
    open<Reports>(ID_WSDP_SESTAVY, [&](Reports &reports) {
        office.refuse("seznamSestav", refusal);
        EXPECT_TRUE(QTest::qWaitFor([&] { return !reports.isVisible(); }, 120'000));
    });
    EXPECT_FALSE(isEnabled(ID_WSDP_SESTAVY));
}
