// The servers and public services that the program talks to: services().companyRegister, services().dataServer ...
//
// Their addresses, accounts and fingerprints stand in "Config_Services.xml" in the shared settings folder; a service
// that the file doesn't name keeps its preset address:
//
//     <Services>
//         <DataServer>
//             <SFTP_SERVER>data.example.cz</SFTP_SERVER>
//             <SFTP_PORT>22</SFTP_PORT>
//             <SFTP_FINGERPRINT>SHA256:...</SFTP_FINGERPRINT>  (the server's "ssh-keygen -lf" prints it)
//             <SFTP_LOGIN>...</SFTP_LOGIN>
//         </DataServer>
//     </Services>
//
// Passwords stand in "Config_Secrets.xml" in the user's own folder, which nobody else may read, with the key and the
// vector that they are enciphered with, all in hexadecimal digits. The password is what this command prints:
//     printf %s PASSWORD | openssl enc -aes-256-cbc -K KEY -iv VECTOR | xxd -p -c 0
//
//     <Secrets><Key>...</Key><Vector>...</Vector><DataServer>...</DataServer><ProgramServer>...</ProgramServer></Secrets>
#pragma once

#include "foundation/net/sftpconfig.h"

struct Services {
    static constexpr const char *element = "Services";
    static std::span<const Field> fields();

    SFTPConfigFile dataServer; // parcels, buildings and boundaries of the country

    // The server of the program's maker, which sends mail for its users, takes their reports and offers updates.
    SFTPConfigFile programServer;
    quint32 userNumber = 0;    // of this installation at that server
    quint32 updateChannel = 0; // which updates it gets
    Text<200> noReplyMail;     // the address that the server sends from
    Text<200> supportMail;     // the maker's; also hears when a portal's pages have changed
    Text<200> fioMail;         // where Fio banka takes valuations
    Text<200> makerSite;
    Text<200> supportChat;

    // The cadastre's web services, and the sites that their links lead to. A link without its site is disabled.
    Text<200> wsdp = "https://katastr.cuzk.gov.cz/ws/wsdp/3.1";
    Text<200> wsdpTrial = "https://wsdptrial.cuzk.gov.cz/trial/ws/wsdp/3.1";
    Text<200> wsdpAccounts = "https://katastr.cuzk.gov.cz"; // the whole link
    Text<200> cadastreViewer = "https://nahlizenidokn.cuzk.gov.cz";
    Text<200> cadastralOffice = "https://www.cuzk.gov.cz";

    Text<200> companyRegister = "https://ares.gov.cz";
    Text<200> googleMaps = "https://www.google.com"; // where the inspector's links show a place; always by https
    Text<200> seznamMaps = "https://mapy.com";
    Text<200> valuationGuide; // a page that tells people how to create a valuation; no link while it is empty
    Text<200> accessGuide;    // the same for access routes
    Text<200> exchangeRates =
        "https://www.cnb.cz/cs/financni-trhy/devizovy-trh/kurzy-devizoveho-trhu/kurzy-devizoveho-trhu/";
    Text<200> inflationCSU = "https://csu.gov.cz/mira_inflace"; // pages with the rates by which rents are indexed
    Text<200> inflationEurostat = "https://ec.europa.eu/eurostat/databrowser/view/tec00118/default/table?lang=en";
    Text<200> laws = "https://e-sbirka.gov.cz"; // the collection of laws
    Text<200> noiseMapPage = "https://geoportal.mzcr.cz/SHM2022/";

    // The portals whose adverts become comparables.
    Text<200> sreality = "https://www.sreality.cz";
    Text<200> secondPortal = "https://reality.idnes.cz";

    // The service that tells the flood zones of parcels; none are fetched while it is empty. Only https is spoken.
    Text<200> riskService;
    Text<200> riskServicePartner; // the site in the service's namespace; empty: that of the service itself

    // The map's layers.
    Text<200> openStreetMap = "https://tile.openstreetmap.org";
    Text<200> officeMaps = "https://ags.cuzk.gov.cz"; // the basic map and the orthophoto
    Text<200> cadastralMap = "https://services.cuzk.gov.cz";
    Text<200> floodMap; // no floods can be shown while it is empty
    Text<200> noiseMap = "https://geoportal.mzcr.cz";

    QString pledraPassword, lumexaPassword; // of the corporate databases, in the clear; empty when there is none

    // "00042", by which the program's server tells what comes from whom.
    QString userNumberText() const { return QString("%1").arg(userNumber, 5, 10, QChar('0')); }

    // Reads both files. One that can't be read is named to the user.
    void load(const QString &sharedFolder, const QString &ownFolder);
};

// Filled at start-up and only read afterwards.
Services &services();

// The address of a page, whose path begins with a slash, on one of these sites. Empty while the site isn't set.
QString sitePage(const QString &site, const QString &path);
