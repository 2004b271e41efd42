#include "foundation/files.h"
#include "uncalled/settingsrows.h"

#include <QTemporaryDir>

#include <gtest/gtest.h>

namespace {
struct Ucet {
    QString jmeno;
    quint32 kod = 0;
    qint8 stav = 0;
    double castka = 0;
    DateDMY den;
};
struct Nastaveni {
    QString text;
    std::array<QString, 2> slozky;
    std::vector<Ucet> ucty;
};
const XMLdataTable accountTable = {
    xmlText("Jmeno", &Ucet::jmeno),      xmlUnsigned("Kod", &Ucet::kod), xmlSigned("Stav", &Ucet::stav),
    xmlReal("Castka", &Ucet::castka, 4), xmlDate("Den", &Ucet::den),
};
const XMLdataTable settingsTable = {
    xmlText("Text", &Nastaveni::text),
    xmlTexts("Slozka", &Nastaveni::slozky),
    xmlCount("Pocet", &Nastaveni::ucty),
    xmlRecords("Ucet", &Nastaveni::ucty, accountTable),
};
} // namespace

TEST(SettingsRows, ListsRealsAndDatesComeBackInAnyLayout)
{
    QTemporaryDir folder;
    const QString path = folder.filePath("cfg.xml");
    const Nastaveni settings = {
        "a &lt; \"b\" \r\n<c>'d'&", {"C:\\x", ""}, {{"č", 4294967295u, -1, 1.25, {1, 2, 2026}}, {}}};
    XMLdata file;
    file.BeginWrite(path);
    file.WriteRecord("Koren", settingsTable, &settings);
    ASSERT_EQ(file.EndWrite(), 0);

    Nastaveni read;
    read.slozky[1] = "x";
    ASSERT_TRUE(file.LoadFile(path));
    file.ReadRecord("Koren", settingsTable, &read);
    EXPECT_EQ(read.text, settings.text);
    EXPECT_EQ(read.slozky, settings.slozky);
    ASSERT_EQ(read.ucty.size(), 2u);
    EXPECT_EQ(read.ucty[0].kod, 4294967295u);
    EXPECT_EQ(read.ucty[0].stav, -1);
    EXPECT_EQ(read.ucty[0].castka, 1.25);
    EXPECT_EQ(read.ucty[0].den, settings.ucty[0].den);

    const char byHand[] = "  <Cizi><Text>ne</Text></Cizi><Ucet><Text>ne</Text></Ucet><Slozka>1</Slozka>\n"
                          "<Slozka>2</Slozka><!-- --><Slozka>3</Slozka><Text>ano</Text>";
    ASSERT_TRUE(writeFileSafely(path, QByteArray("\xEF\xBB\xBF <Koren>") + byHand + "</Koren>"));
    Nastaveni other;
    ASSERT_TRUE(file.LoadFile(path));
    file.ReadRecord("Koren", settingsTable, &other);
    EXPECT_EQ(other.text, "ano");
    EXPECT_EQ(other.slozky[1], "2");
}
