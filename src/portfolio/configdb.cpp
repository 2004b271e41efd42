#include "portfolio/configdb.h"

#include "foundation/net/services.h"
#include "foundation/settingsfile.h"

ConfigDB g_ConfigDB;

std::span<const Field> ConfigDB1::fields()
{
    static constexpr Field table[] = {
        field<&ConfigDB1::Name>("Name"),
        field<&ConfigDB1::SQL_SERVER>("SQL_SERVER"),
        field<&ConfigDB1::SQL_DB>("SQL_DB"),
        field<&ConfigDB1::SQL_LOGIN>("SQL_LOGIN"),
        field<&ConfigDB1::SQL_PASSWORD>("SQL_PASSWORD", {.use = FieldForm::Older}),
        field<&ConfigDB1::SQL_DRIVER>("SQL_DRIVER"),
        field<&ConfigDB1::SQL_CA_FILE>("SQL_CA_FILE"),
    };
    return table;
}

std::span<const Field> ConfigDB::fields()
{
    static constexpr Field table[] = {
        field<&ConfigDB::Pledra>("Pledra"),
        field<&ConfigDB::REV>("REV"),
        field<&ConfigDB::Lumexa>("Lumexa"),
    };
    return table;
}

void ConfigDB::load(const QString &path, const Services &secrets)
{
    loadSettings(*this, path);
    if (!secrets.pledraPassword.isEmpty())
        Pledra.SQL_PASSWORD = secrets.pledraPassword;
    if (!secrets.lumexaPassword.isEmpty())
        Lumexa.SQL_PASSWORD = secrets.lumexaPassword;
}
