#include "views/server/installupdates.h"

#include "foundation/job.h"
#include "foundation/net/services.h"
#include "foundation/user.h"
#include "platform/webpage.h"
#include "server/programserver.h"
#include "server/update/samples.h"
#include "toolkit/forms/inputdialog.h"
#include "toolkit/frame/commandids.h"
#include "views/pricedata/pricetabs.h"
#include "views/server/programupdates.h"
#include "views/valuation/valuationlistview.h"

// ---- the maker's pages

static void addLink(Commands &commands, CommandId command, Text<200> Services::*site, const char *path,
                    const char *setting)
{
    const auto address = [=] { return sitePage(services().*site, path); };
    commands.on(
        command, [address] { platform::openWebPage(address()); },
        [=](CommandState &state) {
            state.enabled = !address().isEmpty();
            state.whyNot = QString("Adresa není nastavena. Patří do souboru Config_Services.xml (položka %1) ve "
                                   "společném adresáři CFG.")
                               .arg(setting);
        });
}

// ---- sample data

// Nothing when the user gave none.
static std::optional<QString> askPassword(QWidget &window)
{
    InputDlg dialog("Heslo", "Zadejte heslo pro načtení dat", &window);
    dialog.hideText();
    return dialog.exec() == QDialog::Accepted ? std::optional(dialog.value) : std::nullopt;
}

static void OnDownloadSamples(Shell &shell, const SampleArchive &samples)
{
    if (!checkProgramServer(samples.caption) || !user::confirm(samples.question, samples.caption, user::Icon::Question))
        return;
    const auto password = samples.hasPassword ? askPassword(shell.window()) : std::nullopt;
    runJob({.title = samples.jobTitle, .bars = {JobWindow::Normal, JobWindow::Normal}, .log = true},
           [&](Progress2 &job) { fetchSamples(samples, password, job); });
    Documents &documents = shell.documents();
    documents.refresh(documents.find(samples.hasPrices ? View_CU_Tabs::kind : View_PosudekList::kind));
}

void installUpdates(Shell &shell)
{
    new ProgramUpdates(shell);

    Commands &commands = shell.commands();
    addLink(commands, ID_UVOD_WEB, &Services::makerSite, "/podpora", "MakerSite");
    addLink(commands, ID_UVOD_CHAT, &Services::supportChat, "/MerixCORE", "SupportChat");

    static constexpr std::pair<CommandId, const SampleArchive *> downloads[] = {
        {ID_UVOD_DOWN_DATA, &sampleValuations},
        {ID_UVOD_DOWN_KN1, &samplePrices},
        {ID_UVOD_DOWN_KN2, &chosenPrices},
    };
    for (const auto &[command, samples] : downloads)
        commands.on(
            command, [&shell, samples = samples] { OnDownloadSamples(shell, *samples); }, shell.withoutValuation());
}
