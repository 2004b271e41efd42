// A main window with the commands of the cadastre's web services, whose jobs run behind their real progress windows.
#pragma once

#include "support/controls.h"
#include "support/test_frame.h"
#include "support/test_user.h"
#include "support/wsdp_fixture.h"
#include "support/wsdp_matchers.h"
#include "toolkit/frame/progressdialog.h"
#include "toolkit/grid/grid.h"
#include "views/valuation/install.h"
#include "views/wsdp/install.h"
#include "views/wsdp/reportsdialog.h"
#include "views/wsdp/sheetorderdialog.h"

class WsdpWindows : public testing::Test, public WsdpFixture, public TestFrame {
protected:
    using Dlg = WsdpDialog;
    using Reports = WSDP_SestavyDlg;

    WsdpWindows()
    {
        installValuation(shell);
        installWsdp(shell);
    }
    ~WsdpWindows() override
    {
        EXPECT_EQ(awaited, 0) << "a window didn't come";
        installJobRunner(plainRunner);
    }

    bool isEnabled(CommandId id) const
    {
        CommandState state;
        commands.find(id)->update(state);
        return state.enabled;
    }

    // Works with the next such window while its caller waits for it, and closes it afterwards.
    template <class Dialog> void inNext(std::function<void(Dialog &)> work)
    {
        ++awaited;
        QTimer::singleShot(1, &shell, [this, work] {
            --awaited;
            QPointer dialog = qobject_cast<Dialog *>(QApplication::activeModalWidget());
            if (!dialog)
                return inNext<Dialog>(work);
            work(*dialog);
            if (dialog && dialog->isVisible())
                dialog->reject();
        });
    }
    template <class Dialog> void open(CommandId command, std::function<void(Dialog &)> work)
    {
        ASSERT_TRUE(isEnabled(command));
        inNext<Dialog>(work);
        commands.run(command);
    }
    // Sends the dialog's list, and buys what is then ticked in the list of reports.
    void orderAndDownload(QWidget &order)
    {
        press(order, "Objednat");
        inNext<Reports>([](Reports &reports) { press(reports, "Stáhnout označené"); });
    }

    static void enter(QWidget &window, const ControlName &name, const QString &text)
    {
        type(window, name, text);
        QTest::keyClick(control<QLineEdit>(window, name), Qt::Key_Return);
    }
    // The texts of each row, joined by "|"; a tick is "x".
    static QStringList rows(QWidget &window, const ControlName &name)
    {
        QStringList texts;
        const Grid &grid = *control<Grid>(window, name);
        for (int row = 0; row < grid.rowCount(); ++row) {
            QStringList cells;
            for (const Cell &cell : grid.row(row).cells())
                cells += cell.check == Qt::Checked ? "x" : cell.text();
            texts += cells.join('|');
        }
        return texts;
    }

    TestUser person;

private:
    int awaited = 0;
    const JobRunner plainRunner = installJobRunner(runInProgressDialog);
};
