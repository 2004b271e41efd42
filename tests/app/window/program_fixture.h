// An appraiser at the program's main window, in a place of its own.
#pragma once

#include "app/config.h"
#include "app/fresh_program.h"
#include "app/window/program.h"
#include "app/window/startup.h"
#include "support/commands.h"
#include "support/controls.h"
#include "support/own_settings.h"
#include "support/sample_territories.h"
#include "toolkit/grid/grid.h"
#include "views/valuation/newvaluationdialog.h"
#include "views/valuation/valuationlistview.h"

#include <QFileDialog>

class ProgramFixture : public FreshProgram {
protected:
    ProgramFixture()
    {
        QCoreApplication::setOrganizationName("Borvane");
        QCoreApplication::setApplicationName("MerixCORE");
    }

    // As if somebody had chosen the folders before.
    void chooseFolders() const
    {
        Master_Cfg master;
        master.cfgChoice = master.dataChoice = master.knChoice = ProgramFolder;
        master.Save(masterConfigPath());
        User_Cfg().Save(programFolder + "/CFG/Config_User.xml");
    }

    // Of the sample sheets, as if the program had loaded them.
    void writeTerritories() const
    {
        QDir().mkpath(programFolder + "/_RUIAN_CACHE");
        SampleTerritories::write(programFolder + "/_RUIAN_CACHE");
    }

    // Does something in the next dialog, which the code under test waits for.
    template <class Dialog> static void inNextDialog(std::function<void(Dialog &)> act)
    {
        QTimer::singleShot(0, [act] {
            auto *dialog = dynamic_cast<Dialog *>(QApplication::activeModalWidget());
            if (!dialog)
                return inNextDialog<Dialog>(act);
            act(*dialog);
        });
    }
    // Names of files in one folder, each in quotation marks. Without a folder the dialog stays where it begins.
    static void chooseInNextDialog(const QString &names, const QString &folder = {})
    {
        inNextDialog<QFileDialog>([=](QFileDialog &dialog) {
            if (!folder.isEmpty())
                dialog.setDirectory(QDir(folder).absolutePath());
            dialog.findChild<QLineEdit *>()->setText(names);
            static_cast<QDialog &>(dialog).accept();
        });
    }
    // Lets the program do what it has put off.
    static void settle()
    {
        for (int i = 0; i < 5; ++i)
            QApplication::processEvents();
    }
    static bool command(Program &program, CommandId id)
    {
        QAction &action = commandIn(program.frame(), id);
        if (!action.isEnabled())
            return false;
        action.trigger();
        settle();
        return true;
    }
    static void startWithNewValuation(Program &program)
    {
        program.frame().show();
        ASSERT_TRUE(startProgram(program.shell()));
        inNextDialog<PosudekNewDlg>([](PosudekNewDlg &dialog) {
            type(dialog, "Název", "Dům");
            press(dialog, "Vytvořit ocenění");
        });
        ASSERT_TRUE(command(program, ID_POSUDEK_NEW));
    }
    // From the list of valuations, which has no other one.
    static void openOnlyValuation(Program &program)
    {
        ASSERT_TRUE(command(program, ID_POSUDEK_OPEN_LOCAL));
        QWidget *list = program.frame().documents().find(View_PosudekList::kind);
        ASSERT_TRUE(list);
        Grid &valuations = *list->findChild<Grid *>();
        ASSERT_EQ(valuations.rowCount(), 1);
        QTest::mouseClick(valuations.viewport(), Qt::LeftButton, {}, valuations.cellRect(0, 3).center());
        press(*list, "Otevřít");
        settle();
        ASSERT_TRUE(program.shell().hasValuation());
    }

private:
    const OwnSettings settings;
};
