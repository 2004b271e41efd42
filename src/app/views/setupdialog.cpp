#include "app/views/setupdialog.h"

#include "app/config.h"
#include "foundation/files.h"
#include "foundation/user.h"
#include "platform/account.h"
#include "platform/platform.h"
#include "toolkit/forms/browse.h"

#include <QFileInfo>
#include <QLabel>

static const QString caption = "Nastavení programu a adresářů";

namespace {

enum FolderIndex { Cfg, Data, Kn, Map, Ruian, User }; // the first three are shared by all users

struct FolderRow {
    const char *name;
    const char *heading;
    int radio[3], path[3], open[3]; // by FolderChoice; 0 where there is no such place
    int browse;
    const char *missing; // when no own folder has been chosen
};

constexpr int WhoMayWrite = 1303;

constexpr const char *placeNames[] = {"LocalApplicationData", "adresář programu", "vlastní adresář"};

constexpr FolderRow rows[] = {
    {"CFG", "CFG - adresář pro konfigurační soubory", {25101, 25102}, {25135, 25136}, {25130, 25131}, 0, nullptr},
    {"DATA",
     "DATA - adresář pro ocenění",
     {25111, 25112, 25113},
     {25145, 25146, 25147},
     {25141, 25142, 25143},
     25160,
     "Je nutné vybrat existující vlastní adresář DATA!"},
    {"KN",
     "KN - stahovaná data z katastru nemovitostí",
     {25121, 25122, 25123},
     {25155, 25156, 25157},
     {25151, 25152, 25153},
     25161,
     "Je nutné vybrat existující vlastní adresář KN!"},
    {"_MAP_CACHE",
     "_MAP_CACHE - Dočasné úložiště map",
     {25124, 25125, 25126},
     {25158, 25159, 25163},
     {25154, 25162, 25164},
     25165,
     "Je nutné vybrat existující vlastní adresář _MAP_CACHE !"},
    {"_RUIAN_CACHE",
     "_RUIAN_CACHE - Dočasné úložiště dat RUIAN",
     {25127, 25128, 25129},
     {25166, 25167, 25168},
     {25170, 25171, 25172},
     25169,
     "Je nutné vybrat existující vlastní adresář _RUIAN_CACHE !"},
    {"_USER",
     "_USER - Uživatelské šablony a vzory",
     {25132, 25133, 25134},
     {25173, 25175, 25177},
     {25174, 25176, 25179},
     25178,
     "Je nutné vybrat existující vlastní adresář _USER !"},
};

} // namespace

SetupDlg::SetupDlg(QWidget *parent, Occasion occasion)
    : MyDialog(parent)
    , occasion(occasion)
    , choices{g_MasterCfg.cfgChoice, g_MasterCfg.dataChoice, g_MasterCfg.knChoice,
              g_UserCfg.mapChoice,   g_UserCfg.ruianChoice,  g_UserCfg.userChoice}
    , ownFolders{Text<256>(),      g_MasterCfg.ownData, g_MasterCfg.ownKn,
                 g_UserCfg.ownMap, g_UserCfg.ownRuian,  g_UserCfg.ownUser}
    , isReadOnly(!g_MasterCfg.firstRun && !CanWriteFile(masterConfigPath())) // at first its folder may be missing
    , isAdministrator(platform::isAdministrator())
    , isForAll(FileExists(sharedMasterConfigPath()))
{
    setWindowTitle(caption);
    if (addWarnings())
        form.wide();
    for (int i = 0; i < folderCount; ++i) {
        if (i == Map)
            form.column();
        addFolder(i);
    }
    addExplanation();
    okButton(1002, "  Uložit změny", "document-save", [this] { save(); });
    cancelButton(2, "    Zpět");
    if (isReadOnly)
        lockSharedFolders();
    form.DataToControls();
}

// What the user should know before he changes anything; false when there is nothing.
bool SetupDlg::addWarnings()
{
    const bool isNew = g_MasterCfg.firstRun || g_UserCfg.newUser;
    const QStringList away = occasion == FoldersAway ? missingWorkFolders(g_MasterCfg, g_UserCfg) : QStringList();
    if (!away.isEmpty())
        form.warning(
            "Vyberte, kde vaše data leží teď. Co uložíte, při příštím startu vznikne nové a prázdné, pokud tam nic "
            "není.\r\n\r\n"
                + away.join("\r\n"),
            "Adresář s vašimi daty chybí nebo je prázdný");
    if (isNew) {
        QString text;
        if (g_MasterCfg.firstRun)
            text += "Nová instalace programu - nastavte adresáře CFG, DATA, KN\r\n\r\n";
        if (g_UserCfg.newUser)
            text += "Nový uživatel programu - nastavte adresář _MAP_CACHE a _RUIAN_CACHE\r\n(nebo ponechte společné "
                    "nastavení)";
        form.warning(1302, text, "Nová instalace programu nebo nový uživatel");
    }
    if (isReadOnly)
        form.warning(1301, "Změny CFG, DATA, KN nelze provést - nemáte práva zápisu konfiguračního souboru (nebo práva "
                           "k adresářům programu) !\r\n\r\nPro změny spusťte program MerixCORE jako správce (nebo se "
                           "obraťte na správce sítě/počítače).");
    return isNew || isReadOnly || !away.isEmpty();
}

// Whether the choice of the shared folders does.
bool SetupDlg::holdsForAll() const
{
    return isAdministrator ? isForAll : masterConfigPath() == sharedMasterConfigPath();
}

// An administrator reads in the box above for whom his choice holds.
void SetupDlg::addExplanation()
{
    form.wide();
    if (isAdministrator)
        form.check("Adresáře CFG, DATA a KN jsou takto nastavené všem uživatelům počítače", &isForAll)
            .tip("Platí i pro ty, kteří už mají vlastní nastavení.\r\n\r\nBez zaškrtnutí má každý svoje.");
    if (isAdministrator)
        form.label(WhoMayWrite, {});
    form.info(1300, "Nastavení adresářů programu MerixCORE",
              QString("Změny nastavení se projeví při příštím startu programu.\r\n\r\n"
                      "Pokud změníte stávající adresář na jiné místo tak musíte přesunout data ručně.\r\n\r\n")
                  + (!isAdministrator && holdsForAll()
                         ? "Změna platí pro všechny uživatele programu v počítači nebo na síti (i když mohou mít "
                           "vlastní lokální adresáře).\r\n\r\n"
                         : "")
                  + "Při instalaci programu do Program Files nelze použít pro data adresáře programu.\r\n\r\n"
                    "Úložiště map si může každý uživatel nastavit samostatně - to má význam hlavně pro síťové "
                    "instalace, kde by mapy ze serveru byly příliš pomalé.\r\n");
}

// A path that is too long for its place goes on in another line, since its end matters as much as its beginning.
static QLabel *createPath()
{
    auto *path = new QLabel;
    path->setProperty("look", "path");
    path->setTextFormat(Qt::PlainText);
    path->setTextInteractionFlags(Qt::TextSelectableByMouse);
    path->setIndent(0);
    path->setWordWrap(true);
    return path;
}

void SetupDlg::addFolder(int index)
{
    const FolderRow &row = rows[index];
    form.group(row.heading);
    for (int place : {LocalFolder, ProgramFolder, OwnFolder}) {
        if (!row.radio[place])
            continue;
        const auto &radio = form.radio(row.radio[place], placeNames[place], &choices[index], place).columns(20);
        if (place == ProgramFolder && !isProgramFolderUsable())
            form[radio.id()].setEnabled(false, "Do adresáře programu nelze ukládat data.");
        form.add(row.path[place], {}, createPath())
            .fill()
            .beside()
            .setText(chosenFolder(place, row.name, ownFolders[index]));
        form.button(row.open[place], {}, "folder-open", [=, this] { showFolder(index, place); })
            .beside()
            .tip("Otevřít adresář")
            .named(QString("Otevřít adresář: ") + placeNames[place]);
        if (place == OwnFolder)
            form.button(row.browse, "Vybrat", {}, [=, this] { browse(index); }).beside();
    }
}

// Leaves a way to see the folders that the user can't change.
void SetupDlg::lockSharedFolders()
{
    for (int i : {Cfg, Data, Kn}) {
        const FolderRow &row = rows[i];
        for (int place : {LocalFolder, ProgramFolder, OwnFolder}) {
            if (!row.radio[place])
                continue;
            form[row.radio[place]].setEnabled(false);
            form[row.open[place]].setVisible(place == choices[i]);
        }
        if (row.browse)
            form[row.browse].setVisible(false);
    }
}

// The program gives new files there to the folder's group.
static QString whoMayWrite(const QString &folder)
{
    const QFileInfo info(folder);
    if (!info.exists())
        return "jen vy (vznikne při příštím startu)";
    if (info.permission(QFile::WriteOther))
        return "všichni";
    return "uživatel " + info.owner() + (info.permission(QFile::WriteGroup) ? " a skupina " + info.group() : QString());
}

void SetupDlg::OnDataChanged(int)
{
    if (isAdministrator) {
        QStringList rights;
        for (int i : {Cfg, Data, Kn})
            rights += QString(rows[i].name) + ": " + whoMayWrite(chosenFolder(choices[i], rows[i].name, ownFolders[i]));
        form[WhoMayWrite].setText("Zapisovat tam smí   " + rights.join(",   "));
        form[WhoMayWrite].setVisible(isForAll);
    }
    for (int i = 0; i < folderCount; ++i)
        for (int place : {LocalFolder, ProgramFolder, OwnFolder})
            if (const int path = rows[i].path[place]) {
                const bool isChosen = place == choices[i];
                form[path].font(1.0, isChosen ? 600 : 400).setEnabled(isChosen);
            }
}

void SetupDlg::showFolder(int index, int place)
{
    const QString folder = chosenFolder(place, rows[index].name, ownFolders[index]);
    if (folder.isEmpty())
        return;
    if (!FileExists(folder)) {
        if (!user::confirm(QString("Adresář neexistuje. Vytvořit ?\r\n\r\n%1").arg(folder), "Adresář"))
            return;
        if (const int code = CreateFolderPath(folder)) {
            user::error(QString("Chyba - adresář nelze vytvořit!\r\n\r\n%1").arg(platform::errorText(code)), "Adresář");
            return;
        }
    }
    platform::openWithDesktop(folder);
}

void SetupDlg::browse(int index)
{
    const FolderRow &row = rows[index];
    QString folder = ownFolders[index];
    if (!BrowseForFolder(this, QString("Adresář %1").arg(row.name), folder))
        return;
    ownFolders[index] = folder;
    form[row.path[OwnFolder]].setText(folder);
    choices[index] = OwnFolder; // or the folder would look chosen, and the old place be saved
    form.DataToControls();
}

// What is saved although it is away.
QStringList SetupDlg::madeAnew() const
{
    if (occasion != FoldersAway)
        return {};
    Master_Cfg master = g_MasterCfg;
    User_Cfg own = g_UserCfg;
    if (isReadOnly)
        master.data = master.kn = QString();
    else {
        master.data = chosenFolder(choices[Data], "DATA", ownFolders[Data]);
        master.kn = chosenFolder(choices[Kn], "KN", ownFolders[Kn]);
    }
    own.userChoice = choices[User];
    own.user = chosenFolder(choices[User], "_USER", ownFolders[User]);
    return missingWorkFolders(master, own);
}

QString SetupDlg::question() const
{
    QString text = "Uložit změny nastavení";
    if (const QStringList anew = madeAnew(); !anew.isEmpty())
        text += "\r\n\r\nTyto adresáře při příštím startu vzniknou znovu a prázdné:\r\n\r\n" + anew.join("\r\n");
    if (occasion == FoldersAway && !isReadOnly && holdsForAll())
        text +=
            "\r\n\r\nAdresáře CFG, DATA a KN změníte všem uživatelům. Možná jen tento počítač není připojený k disku, "
            "na kterém leží.";
    return text;
}

void SetupDlg::save()
{
    for (int i = 0; i < folderCount; ++i)
        if (choices[i] == OwnFolder && (ownFolders[i].isEmpty() || !QFileInfo(ownFolders[i]).isDir())) {
            user::error(rows[i].missing, "Chyba");
            return;
        }
    if (!(occasion == FoldersAway ? user::confirmCautiously(question(), caption) : user::confirm(question(), caption)))
        return;
    const QStringList anew = madeAnew();
    const bool endsProgram = g_MasterCfg.firstRun || g_UserCfg.newUser || occasion == FoldersAway;
    if (!isReadOnly && !saveShared()) {
        if (g_MasterCfg.firstRun)
            done(Rejected);
        return;
    }
    if (!saveOwn())
        return;
    forgetUsed(anew);
    const QString end = endsProgram ? "\r\n\r\nProgram se teď ukončí. Spusťte ho prosím znovu." : "";
    user::tell("Změny uloženy.\r\n\r\nZměny nastavení se projeví při příštím startu programu." + end, caption);
    accept();
}

bool SetupDlg::saveShared()
{
    Master_Cfg changed = g_MasterCfg;
    changed.cfgChoice = choices[Cfg];
    changed.dataChoice = choices[Data];
    changed.knChoice = choices[Kn];
    changed.ownData = ownFolders[Data];
    changed.ownKn = ownFolders[Kn];
    if (!saveMaster(changed))
        return false;
    g_MasterCfg = changed;
    return true;
}

// Some administrators' new files are for them alone.
static void letEverybodyRead(const QString &path)
{
    const QString folder = QFileInfo(path).path();
    QFile::setPermissions(folder, QFile::permissions(folder) | QFile::ReadGroup | QFile::ExeGroup | QFile::ReadOther
                                      | QFile::ExeOther);
    QFile::setPermissions(path, QFile::permissions(path) | QFile::ReadGroup | QFile::ReadOther);
}

// A shared file holds for whoever has one of his own, too, so it goes when everybody is to decide for himself.
bool SetupDlg::saveMaster(const Master_Cfg &changed) const
{
    const QString shared = sharedMasterConfigPath();
    const QString path = !isAdministrator ? masterConfigPath() : isForAll ? shared : ownMasterConfigPath();
    if (changed.Save(path) != 0) {
        user::error(QString("Soubor Config_Master.xml se nepodařilo uložit!\r\n\r\n%1").arg(path), caption);
        return false;
    }
    if (!isAdministrator)
        return true;
    if (isForAll)
        letEverybodyRead(shared);
    return isForAll || !FileExists(shared) || DeleteFileChecked(shared);
}

// The user's file lies in the CFG folder that holds from the next start on.
bool SetupDlg::saveOwn()
{
    User_Cfg changed = g_UserCfg;
    changed.mapChoice = choices[Map];
    changed.ruianChoice = choices[Ruian];
    changed.userChoice = choices[User];
    changed.ownMap = ownFolders[Map];
    changed.ownRuian = ownFolders[Ruian];
    changed.ownUser = ownFolders[User];
    const QString path = userConfigPath(chosenFolder(choices[Cfg], "CFG", {}));
    if (changed.Save(path) != 0) {
        user::error(QString("Soubor Config_User.xml se nepodařilo uložit!\r\n\r\n%1").arg(path), caption);
        return false;
    }
    g_UserCfg = changed;
    return true;
}

void SetupDlg::reject()
{
    if (occasion == AnyTime && (g_MasterCfg.firstRun || g_UserCfg.newUser))
        user::warn("První nastavení programu potvrďte uložením změn.", caption);
    else
        MyDialog::reject();
}
