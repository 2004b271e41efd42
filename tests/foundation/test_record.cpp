#include "foundation/record.h"

#include "foundation/changedfiles.h"
#include "foundation/settingsfile.h"
#include "foundation/usertexts.h"
#include "support/test_user.h"

#include <QFile>
#include <QTemporaryDir>

#include <gmock/gmock.h>

namespace {

struct Item {
    static constexpr const char *element = "Polozka";
    static std::span<const Field> fields()
    {
        static constexpr Field table[] = {field<&Item::cislo>("cislo"), field<&Item::popis>("popis")};
        return table;
    }
    quint32 cislo = 7;
    Text<6> popis;
};

struct Base {
    static std::span<const Field> fields()
    {
        static constexpr Field table[] = {field<&Base::jmeno>("jmeno"), field<&Base::vznik>("vznik")};
        return table;
    }
    Text<20> jmeno;
    DateDMY vznik;
};

struct Part : Base {
    static constexpr const char *element = "Cast";
    static std::span<const Field> fields()
    {
        static constexpr Field table[] = {
            inherits<Part, Base>(),
            field<&Part::cena>("stara_cena", {.use = FieldForm::Older}),
            field<&Part::cena>("cena"),
            field<&Part::cena>("cena_znovu", {.use = FieldForm::Repeated}),
            field<&Part::sirka>("sirka", {.decimals = 2}),
            field<&Part::zamek>("zamek", {.isSigned = true}),
            field<&Part::priznak>("priznak"),
            field<&Part::polozky>("polozky"),
            field<&Part::ids>("ids", {.item = "id"}),
            field<&Part::zapsano>("zapsano"),
            inMemory<&Part::vyber>(),
        };
        return table;
    }
    double cena = 0;
    double sirka = 3.5;
    qint32 zamek = -1;
    quint8 priznak = 0;
    std::vector<Item> polozky;
    std::vector<quint64> ids;
    QDateTime zapsano;
    int vyber = 0;
};

// Two forms of a file: wrapped in a root element, and the record as the root.
struct Wrapped {
    static constexpr const char *element = "Obsah";
    static constexpr const char *fileRoot = "Obal";
    static std::span<const Field> fields()
    {
        static constexpr Field table[] = {
            field<&Wrapped::polozka>("polozka"), field<&Wrapped::casti>("casti", {.item = "item"}),
            field<&Wrapped::id>("id"),           field<&Wrapped::platne>("platne"),
            inMemory<&Wrapped::changed>(),
        };
        return table;
    }
    Item polozka;
    std::array<quint32, 3> casti = {9, 0, 1};
    QUuid id;
    bool platne = false;
    bool changed = false;
};

Part filled()
{
    Part part;
    part.jmeno = " Dům \r\n čp. 12 & <zahrada>  ";
    part.vznik = {5, 1, 2024};
    part.cena = 12345678;
    part.sirka = 2.25;
    part.zamek = -3;
    part.priznak = 200;
    part.polozky = {{1, "a"}, {4294967295u, " "}};
    part.ids = {18446744073709551615u, 1};
    part.zapsano = QDateTime(QDate(2026, 12, 1), QTime(7, 5, 9));
    return part;
}

XmlNode parsed(XmlDocument &document, const char *xml)
{
    EXPECT_TRUE(document.parse(xml));
    return document.root();
}

} // namespace

TEST(Record, ComesBackFromItsFileAsItWas)
{
    QTemporaryDir folder;
    const QString path = folder.filePath("Cast.xml");
    const Part part = filled();
    ASSERT_EQ(SaveFile(part, path, "Koren"), FileOk);

    Part read;
    read.vyber = 5;
    ASSERT_EQ(LoadFile(read, path, "Koren"), FileOk);
    EXPECT_TRUE(sameFields(part, read));
    EXPECT_EQ(read.jmeno, part.jmeno);
    EXPECT_EQ(read.vyber, 0);
    EXPECT_FALSE(sameFields(part, Part()));
}

TEST(Record, MissingForeignAndDamagedFilesDiffer)
{
    QTemporaryDir folder;
    const QString path = folder.filePath("Cast.xml");
    Part part = filled();
    ASSERT_EQ(SaveFile(part, path, "Koren"), FileOk);
    EXPECT_EQ(LoadFile(part, path, "koren"), FileForeign);
    EXPECT_TRUE(sameFields(part, filled()));

    // Cut in the middle, the file still shows its right root.
    QFile file(path);
    ASSERT_TRUE(file.resize(file.size() - 20));
    EXPECT_EQ(LoadFile(part, path), FileForeign);
    EXPECT_EQ(LoadFileAsRoot(part, path, "Koren"), FileForeign);
    EXPECT_TRUE(sameFields(part, filled()));

    // The damaged file is kept beside the one that replaces it.
    ASSERT_EQ(SaveFile(part, path, "Koren"), FileOk);
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files).size(), 2);

    EXPECT_EQ(LoadFile(part, folder.filePath("neni.xml"), "Koren"), FileMissing);
    ASSERT_TRUE(QFile::link(folder.filePath("odpojeno/cast.xml"), folder.filePath("odkaz.xml")));
    EXPECT_EQ(LoadFile(part, folder.filePath("odkaz.xml"), "Koren"), FileForeign) << "its disk is away";
    EXPECT_TRUE(sameFields(part, Part()));
}

TEST(Record, ReadsWhatFilesReallyHold)
{
    XmlDocument document;
    Part part;
    ReadXml(part,
            parsed(document, "<Cast><cizi>1</cizi><cena>5</cena><stara_cena>9</stara_cena><cena>6</cena>"
                             "<vznik>2024-3-x</vznik><priznak>511</priznak><jmeno>012345678901234567890</jmeno>"
                             "<polozky ArrayCount=\"5\"><Polozka/><Jina/><Polozka><cislo>x</cislo></Polozka></polozky>"
                             "</Cast>"));
    EXPECT_EQ(part.cena, 5); // the first of two, and never the older name
    EXPECT_EQ(part.vznik, (DateDMY{0, 3, 2024}));
    EXPECT_EQ(part.priznak, 255);
    EXPECT_EQ(part.jmeno->size(), 19);
    ASSERT_EQ(part.polozky.size(), 2u);
    EXPECT_EQ(part.polozky[0].cislo, 7u);
    EXPECT_EQ(part.polozky[1].cislo, 0u);
    EXPECT_EQ(part.sirka, 3.5);

    ReadXml(part, parsed(document, "<Cast><stara_cena>9</stara_cena></Cast>"));
    EXPECT_EQ(part.cena, 9);
}

TEST(Record, ListsAndNestedRecordsComeFromTheFileAlone)
{
    XmlDocument document;
    Wrapped record;
    record.polozka.cislo = 1;
    ReadXml(record, parsed(document, "<Obsah><id>nic</id><platne>257</platne></Obsah>"));
    EXPECT_EQ(record.polozka.cislo, 7u);
    EXPECT_THAT(record.casti, testing::ElementsAre(0, 0, 0));
    EXPECT_TRUE(record.id.isNull());
    EXPECT_TRUE(record.platne);

    ReadXml(record, parsed(document, "<Obsah><casti ArrayCount=\"2\"><item>4</item><jina>5</jina><item>6</item>"
                                     "<item>7</item><item>8</item></casti><platne>256</platne></Obsah>"));
    EXPECT_THAT(record.casti, testing::ElementsAre(4, 6, 7));
    EXPECT_FALSE(record.platne);
}

TEST(Record, StaysChangedUntilItsFileIsWritten)
{
    TestUser user;
    QTemporaryDir folder;
    const QString path = folder.filePath("Obal.xml");
    Wrapped record;
    EXPECT_TRUE(saveIfChanged(record, path));
    EXPECT_FALSE(QFile::exists(path));

    record.id = QUuid("0f8fad5b-d9cb-469f-a165-70867728950e");
    record.changed = true;
    EXPECT_FALSE(saveIfChanged(record, folder.filePath("neni/Obal.xml")));
    EXPECT_TRUE(record.changed);
    EXPECT_THAT(user.heard.join("").toStdString(), testing::HasSubstr("Obal.xml"));

    EXPECT_TRUE(saveIfChanged(record, path));
    EXPECT_FALSE(record.changed);
    Wrapped read;
    read.changed = true;
    EXPECT_EQ(loadOwnFile(read, path), FileOk);
    EXPECT_FALSE(read.changed);
    EXPECT_TRUE(sameFields(read, record));
}

TEST(Record, ManyAreSavedTogether)
{
    TestUser user;
    QTemporaryDir folder;
    std::vector<Wrapped> records(30);
    const auto pathOf = [&](std::size_t i) {
        return folder.filePath(QString(i % 10 == 9 ? "neni/%1.xml" : "%1.xml").arg(i));
    };
    ChangedFiles files;
    for (std::size_t i = 0; i < records.size(); ++i) {
        records[i].polozka.cislo = quint32(i);
        records[i].changed = i != 0;
        files.add(records[i], pathOf(i));
    }
    EXPECT_FALSE(files.save());
    EXPECT_EQ(user.heard.size(), 1);
    EXPECT_FALSE(QFile::exists(pathOf(0)));
    for (std::size_t i = 1; i < records.size(); ++i) {
        EXPECT_EQ(records[i].changed, i % 10 == 9);
        Wrapped read;
        EXPECT_EQ(loadOwnFile(read, pathOf(i)), records[i].changed ? FileMissing : FileOk);
        EXPECT_EQ(read.polozka.cislo, records[i].changed ? 7 : i);
    }
    EXPECT_TRUE(files.save()); // nothing is left to do
}

TEST(Record, UserTextsKeepTheirLines)
{
    QTemporaryDir folder;
    const QString path = folder.filePath("hluk.xml");
    UserTextData texts{{"Klid.\r\nBez zátěže.", "", " "}, true};
    ASSERT_TRUE(saveIfChanged(texts, path));
    UserTextData read;
    EXPECT_EQ(loadOwnFile(read, path), FileOk);
    EXPECT_EQ(read.texts, texts.texts);
}

TEST(Record, ColleaguesKeepEachOthersChanges)
{
    const Part before = filled();
    Part own = before, theirs = before;
    own.priznak = 1;
    own.polozky[0].popis = "můj";
    own.polozky.push_back({3, "nový"});
    theirs.cena = 2;
    theirs.sirka = 9;
    theirs.polozky = {before.polozky[0], {4, "cizí"}};
    theirs.ids.clear();
    takeOthersChanges(recordType<Part>(), &own, &before, &theirs);
    EXPECT_EQ(own.priznak, 1);
    EXPECT_EQ(own.cena, 2);
    EXPECT_EQ(own.sirka, 9);
    EXPECT_TRUE(own.ids.empty());
    EXPECT_EQ(own.jmeno, before.jmeno);
    QStringList items;
    for (const Item &item : own.polozky)
        items += item.popis;
    EXPECT_EQ(items.join(' '), "můj nový cizí");

    Part novak = before, svoboda = before;
    novak.jmeno = "Novák";
    novak.sirka = 9;
    svoboda.jmeno = "Svoboda";
    takeOthersChanges(recordType<Part>(), &svoboda, &before, &novak);
    EXPECT_EQ(svoboda.jmeno, "Svoboda");
    EXPECT_EQ(svoboda.sirka, before.sirka) << "that is Novák's";

    QTemporaryDir folder;
    const QString path = folder.filePath("texty.xml");
    const UserTextData read{{"a", "b"}};
    UserTextData first{{"a\r\n1", "b"}, true}, second{{"a", "b", "c"}, true};
    ASSERT_TRUE(saveOwnChanges(first, read, path) && saveOwnChanges(second, read, path));
    loadOwnFile(first, path);
    EXPECT_EQ(first.texts, (std::vector<QString>{"b", "c", "a\r\n1"}));
}

TEST(Record, TextsNeverEndInHalfACharacter)
{
    const Text<4> text = "ab\U0001F3E0";
    EXPECT_EQ(text, "ab");
}
