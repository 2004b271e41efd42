// Where the databases of the corporate client are: "CFG/Config_ExtDB.xml" beside the program, which only reads it.
//
//     <DBConfig>
//         <Pledra>
//             <SQL_SERVER>sql.example.cz\ZASTAVY</SQL_SERVER>  (or host, or host,port)
//             <SQL_DB>...</SQL_DB>
//             <SQL_LOGIN>...</SQL_LOGIN>
//         </Pledra>
//         <Lumexa>...</Lumexa>
//     </DBConfig>
//
// The passwords belong in the user's secrets file (foundation/net/services.h), as <Pledra> and <Lumexa>.
#pragma once

#include "foundation/record.h"

struct Services;

struct ConfigDB1 {
    static constexpr const char *element = "SQL_Info";
    static std::span<const Field> fields();

    Text<80> Name; // for people
    Text<80> SQL_SERVER;
    Text<80> SQL_DB;
    Text<80> SQL_LOGIN;     // empty: the user is who the operating system says
    Text<256> SQL_PASSWORD; // older files hold it in the clear
    Text<80> SQL_DRIVER = "FreeTDS";
    // The certificate of the authority that signed the server's own. With it the whole link has to be enciphered and
    // the server is checked (other drivers than FreeTDS ask the system's authorities instead). Without it the server
    // decides what is enciphered: at least the login, usually nothing else.
    Text<260> SQL_CA_FILE;
};

struct ConfigDB {
    static constexpr const char *element = "DBConfig";
    static std::span<const Field> fields();

    ConfigDB1 Pledra; // collateral
    ConfigDB1 REV;    // nothing uses it
    ConfigDB1 Lumexa; // revaluations

    // Reads the file; without a usable one all entries are empty. A secret password goes before a plain one.
    void load(const QString &path, const Services &secrets);
};

// Filled at start-up and only read afterwards.
extern ConfigDB g_ConfigDB;
