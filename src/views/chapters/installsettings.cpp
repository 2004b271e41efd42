#include "views/chapters/installsettings.h"

#include "valuation/open/openvaluation.h"
#include "views/chapters/conclusionview.h"
#include "views/chapters/expertsettingsdialog.h"
#include "views/chapters/identitydialog.h"
#include "views/chapters/methodologyview.h"
#include "views/chapters/monitoringview.h"
#include "views/chapters/processorsdialog.h"
#include "views/chapters/protocollist.h"
#include "views/chapters/protocolview.h"
#include "views/reports/install.h"
#include "views/shell/shell.h"

template <class Dialog> static void addDialog(Shell &shell, CommandId command, CommandUpdate update = {})
{
    shell.commands().on(
        command, [&shell] { Dialog(&shell.window()).exec(); }, std::move(update));
}

static void addProtocols(Shell &shell)
{
    Documents &documents = shell.documents();
    documents.add({.name = View_ProtokolList::kind,
                   .title = "Seznam protokolů",
                   .icon = "view-calendar-tasks",
                   .create = [&documents](const QString &) { return new View_ProtokolList(documents); }});
    documents.add(
        {.name = View_Protokol_Tabs::kind, .icon = "view-calendar-tasks", .create = View_Protokol_Tabs::create});
    shell.addViewCommand(ID_PROTOKOL_LIST, View_ProtokolList::kind, shell.withValuation());
    notices::receive(Notice::OpenProtocol, &shell, [&documents](const ProtocolNotice &data) {
        QWidget *list = documents.find(View_ProtokolList::kind);
        if (documents.open(View_Protokol_Tabs::kind, QString::number(data.number)) && list)
            documents.close(list);
    });
}

void installSettings(Shell &shell)
{
    shell.addValuationView<View_Metodika>(ID_POSUDEK_METODIKA, "Metodika", "adjustlevels");
    shell.addValuationView<View_Monitor>(ID_MONITOR_CENY, "Ceny přehled", "price", {Notice::SubjectChanged});
    shell.addValuationView<View_Zaver>(ID_ZAVER_CENA, "Závěr", "price",
                                       {Notice::ValuesChanged, Notice::CardsChanged, Notice::SubjectChanged,
                                        Notice::PropertyListChanged, Notice::ValuedShareChanged});
    addProtocols(shell);

    addDialog<IdentityDialog>(shell, ID_UVOD_SETUP_ZPRACOVATEL);
    addDialog<SetupZPDlg>(shell, ID_UVOD_SETUP_ZP);
    addDialog<ZPZpracovateleDlg>(shell, ID_ZAVER_ZP_ZPRACOVAL, withOpinion(shell));
}
