#include "foundation/net/services.h"

#include "foundation/settingsfile.h"
#include "foundation/user.h"

#include <QDir>
#include <QFile>

std::span<const Field> Services::fields()
{
    static constexpr Field table[] = {
        field<&Services::dataServer>("DataServer"),
        field<&Services::programServer>("ProgramServer"),
        field<&Services::userNumber>("UserNumber"),
        field<&Services::updateChannel>("UpdateChannel"),
        field<&Services::noReplyMail>("NoReplyMail"),
        field<&Services::supportMail>("SupportMail"),
        field<&Services::fioMail>("FioMail"),
        field<&Services::makerSite>("MakerSite"),
        field<&Services::supportChat>("SupportChat"),
        field<&Services::wsdp>("Wsdp"),
        field<&Services::wsdpTrial>("WsdpTrial"),
        field<&Services::wsdpAccounts>("WsdpAccounts"),
        field<&Services::cadastreViewer>("CadastreViewer"),
        field<&Services::cadastralOffice>("CadastralOffice"),
        field<&Services::companyRegister>("CompanyRegister"),
        field<&Services::valuationGuide>("ValuationGuide"),
        field<&Services::riskService>("RiskService"),
        field<&Services::riskServicePartner>("RiskServicePartner"),
        field<&Services::exchangeRates>("ExchangeRates"),
        field<&Services::inflationCSU>("InflationCSU"),
        field<&Services::inflationEurostat>("InflationEurostat"),
        field<&Services::googleMaps>("GoogleMaps"),
        field<&Services::seznamMaps>("SeznamMaps"),
        field<&Services::laws>("Laws"),
        field<&Services::accessGuide>("AccessGuide"),
        field<&Services::noiseMapPage>("NoiseMapPage"),
        field<&Services::sreality>("Sreality"),
        field<&Services::secondPortal>("SecondPortal"),
        field<&Services::openStreetMap>("OpenStreetMap"),
        field<&Services::officeMaps>("OfficeMaps"),
        field<&Services::cadastralMap>("CadastralMap"),
        field<&Services::floodMap>("FloodMap"),
        field<&Services::noiseMap>("NoiseMap"),
    };
    return table;
}

namespace {
struct Secrets {
    static constexpr const char *element = "Secrets";
    static std::span<const Field> fields();

    Text<65> key;
    Text<33> vector;
    Text<256> dataServer, programServer;
    QString pledra, lumexa;
};
} // namespace

std::span<const Field> Secrets::fields()
{
    static constexpr Field table[] = {
        field<&Secrets::key>("Key"),
        field<&Secrets::vector>("Vector"),
        field<&Secrets::dataServer>("DataServer"),
        field<&Secrets::programServer>("ProgramServer"),
        field<&Secrets::pledra>("Pledra"),
        field<&Secrets::lumexa>("Lumexa"),
    };
    return table;
}

template <class File> static void read(File &record, const QString &path)
{
    if (LoadFileAsRoot(record, path) == FileForeign)
        user::error("Soubor nelze přečíst:\r\n\r\n" + QDir::toNativeSeparators(path), "Chyba");
}

void Services::load(const QString &sharedFolder, const QString &ownFolder)
{
    Reset(*this);
    read(*this, sharedSettingsPath(sharedFolder, "Config_Services.xml"));

    Secrets secrets;
    const QString path = ownFolder + "/Config_Secrets.xml";
    QFile::setPermissions(path, QFile::ReadOwner | QFile::WriteOwner);
    read(secrets, path);
    for (const auto &[server, password] :
         {std::pair(&dataServer, secrets.dataServer), std::pair(&programServer, secrets.programServer)}) {
        server->SFTP_PASSW = password;
        server->passwordKey = secrets.key;
        server->passwordVector = secrets.vector;
    }
    pledraPassword = decipherPassword(secrets.pledra, secrets.key, secrets.vector);
    lumexaPassword = decipherPassword(secrets.lumexa, secrets.key, secrets.vector);
}

Services &services()
{
    static Services instance;
    return instance;
}

QString sitePage(const QString &site, const QString &path)
{
    const QString root = site.trimmed();
    return root.isEmpty() ? root : root.chopped(root.endsWith('/') ? 1 : 0) + path;
}
