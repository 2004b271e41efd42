#include "valuation/protocols.h"

#include "foundation/files.h"
#include "foundation/number.h"
#include "foundation/user.h"
#include "platform/platform.h"

#include <cerrno>

std::span<const Field> Protokol::fields()
{
    static constexpr Field table[] = {
        field<&Protokol::Poradi>("Poradi"),       field<&Protokol::TypKod>("TypKod"),
        field<&Protokol::TypText>("TypText"),     field<&Protokol::Vyhotoveni>("Vyhotoveni"),
        field<&Protokol::Prohlidka>("Prohlidka"), field<&Protokol::ProhlidkaPritomnost>("ProhlidkaPritomnost"),
        field<&Protokol::Poznamka>("Poznamka"),   inMemory<&Protokol::changed>(),
    };
    return table;
}

static constexpr IdText kinds[] = {
    {1, "Zpráva o stavu výstavby"},
    {2, "Zpráva o stavu výstavby spojená se stavebním monitoringem"},
    {3, "Protokol o stavu výstavby"},
    {4, "Protokol o pojistné události"},
};
const CodeTable Protokol::TypTable = kinds;

QString protocolFolder(quint32 number, const QString &folder)
{
    return folder + '/' + QString::number(number);
}

static QString fileOf(quint32 number, const QString &folder)
{
    return protocolFolder(number, folder) + "/Protokol.xml";
}

bool saveProtocol(Protokol &protocol, const QString &folder)
{
    return saveIfChanged(protocol, fileOf(protocol.Poradi, folder));
}

void Protokoly::load(const QString &folder)
{
    if (loaded)
        return;
    WalkFolder(folder, Walk::Folders, "*.*", [&](const QString &name, const QString &) {
        const quint32 number = uintFromXml(name.toUtf8().constData());
        if (number == 0 || name != QString::number(number))
            return;
        auto protocol = std::make_unique<Protokol>();
        loadOwnFile(*protocol, existingPath(fileOf(number, folder)));
        // Without its file a protocol would have no number, and the next new one would take that of its folder.
        protocol->Poradi = number;
        protocols.push_back(std::move(protocol));
    });
    std::sort(protocols.begin(), protocols.end(), [](const auto &a, const auto &b) { return a->Poradi < b->Poradi; });
    loaded = true;
}

int Protokoly::add(const QString &folder, quint32 number)
{
    if (FileExists(protocolFolder(number, folder)))
        return 0;
    if (!CreateFolderChecked(protocolFolder(number, folder)))
        return -1;
    auto protocol = std::make_unique<Protokol>();
    protocol->Poradi = number;
    protocol->Vyhotoveni = DateDMY::today();
    protocol->changed = true;
    saveProtocol(*protocols.emplace_back(std::move(protocol)), folder);
    return 0;
}

int Protokoly::remove(const QString &folder, quint32 number)
{
    const QString path = protocolFolder(number, folder);
    if (!FileExists(path))
        return 0;
    if (!MoveToRecycleBin(path)) {
        user::error(QString("Chyba (%1) :  nelze odstranit protokol\r\n\r\n%2\r\n\r\n%3")
                        .arg(EACCES)
                        .arg(path, platform::errorText(EACCES)),
                    "Chyba");
        return -1;
    }
    const auto protocol = std::find_if(protocols.begin(), protocols.end(),
                                       [&](const auto &protocol) { return protocol->Poradi == number; });
    if (protocol != protocols.end())
        protocols.erase(protocol);
    return 0;
}

Protokol *Protokoly::find(quint32 number) const
{
    const auto found = std::ranges::find(protocols, number, &Protokol::Poradi);
    return found == protocols.end() ? nullptr : found->get();
}

quint32 Protokoly::nextNumber() const
{
    return protocols.empty() ? 1 : (*std::ranges::max_element(protocols, {}, &Protokol::Poradi))->Poradi + 1;
}

void Protokoly::addChanged(ChangedFiles &files, const QString &folder)
{
    for (const auto &protocol : protocols)
        files.add(*protocol, fileOf(protocol->Poradi, folder));
}

void Protokoly::clear()
{
    protocols.clear();
    loaded = false;
}
