#include "support/word_sample.h"
#include "uncalled/cursordocument.h"

#include "documents/word/lists.h"
#include "documents/word/markup.h"
#include "documents/word/picture.h"
#include "foundation/files.h"

#include <QBuffer>
#include <QDir>
#include <QImageReader>
#include <QImageWriter>

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

QStringList after(CursorDocument &document)
{
    EXPECT_TRUE(document.save());
    EXPECT_THAT(Sample::faults(document.path()), ElementsAre());
    return Sample::lines(document.path());
}

const QByteArray listDefinition = "<w:abstractNum w:abstractNumId='7' w15:restartNumberingAfterBreak='0'><w:lvl "
                                  "w:ilvl='0'><w:start w:val='3'/><w:numFmt w:val='decimal'/>"
                                  "<w:lvlText w:val='%1)'/></w:lvl></w:abstractNum>";
const QByteArray list = "<w:num w:numId='7'><w:abstractNumId w:val='7'/></w:num>";
const QByteArray styles = "<w:style w:type='paragraph' w:styleId='x1'><w:name w:val='Zvláštní'/><w:basedOn w:val='x2'/>"
                          "</w:style><w:style w:type='paragraph' w:styleId='x2'><w:name w:val='Základ'/></w:style>"
                          "<w:style w:type='paragraph' w:styleId='x3'><w:name w:val='HEADING  1'/></w:style>";

// A section with all that a section can refer to.
void makeRichSection(const Sample &sample)
{
    const QString path = sample.document(
        "oddil.docx",
        {"x3:Nadpis",
         "<w:p><w:pPr><w:pStyle w:val='x1'/><w:numPr><w:ilvl w:val='0'/><w:numId w:val='7'/></w:numPr></w:pPr>"
         "<w:bookmarkStart w:id='1' w:name='misto'/><w:r><w:t>bod</w:t></w:r><w:bookmarkEnd w:id='1'/>"
         "<w:r><w:footnoteReference w:id='5'/></w:r><w:hyperlink r:id=''><w:r><w:t>web</w:t></w:r>"
         "</w:hyperlink></w:p>"});
    WordPackage section;
    ASSERT_TRUE(section.open(path, nullptr));
    const auto add = [](pugi::xml_node node, const QByteArray &markup) {
        ASSERT_TRUE(node.append_buffer(markup.constData(), size_t(markup.size())));
    };
    pugi::xml_node lists = section.belonging(WordPackage::numbering);
    lists.append_attribute("xmlns:w15") = "http://schemas.microsoft.com/office/word/2012/wordml";
    add(lists, listDefinition);
    lists.insert_move_before(lists.last_child(), lists.child("w:num"));
    add(lists, list);
    add(section.belonging(WordPackage::stylesheet), styles);
    add(section.belonging(WordPackage::footnotes),
        "<w:footnote w:id='5'><w:p><w:pPr><w:pStyle "
        "w:val='x1'/></w:pPr><w:r><w:t>pozn.</w:t></w:r></w:p></w:footnote>");
    const QByteArray id = section.package.relate(section.document, "hyperlink", "https://example.org/", true).toUtf8();
    section.root().find_node([](auto node) { return markup::is(node, "w:hyperlink"); }).attribute("r:id") =
        id.constData();
    ASSERT_TRUE(writeFileSafely(path, section.package.toBytes()));
}

} // namespace

TEST(WordDocument, ASectionIsInsertedAndItsTablesAreFilled)
{
    Sample sample;
    sample.document("tabulka.docx", {"Nadpis2:", "| Jméno | Podíl", "| | ", "", "Uvod:konec"});
    CursorDocument document(sample.document("posudek.docx", {"Nadpis1:Úvod", ""}));
    for (const char *title : {"První", "Druhá"}) {
        document.goToEnd();
        document.insertFile(sample.path("tabulka.docx"));
        document.type(title);
        document.goToNextTable();
        document.nextCell();
        for (const char *text : {"Novák", "1/2", "Nováková", "1/2\nSJM"}) {
            document.nextCell();
            document.type(text);
        }
        document.goToEndOfLine();
        document.moveDown(1);
        document.type("za tabulkou");
    }
    document.goToNextTable(); // there is none behind the last one
    document.type("!");
    EXPECT_THAT(after(document),
                ElementsAre("Nadpis1:Úvod", "Nadpis2:První", "|Jméno|Podíl", "|Novák|1/2", "|Nováková|1/2/SJM",
                            "za tabulkou", "Uvod:konec", "Nadpis2:Druhá", "|Jméno|Podíl", "|Novák|1/2",
                            "|Nováková|1/2/SJM", "za tabulkou!", "Uvod:konec", ""));
}

TEST(WordDocument, TypingGoesBeforeTheSelectionOrReplacesIt)
{
    Sample sample;
    CursorDocument document(sample.document("a.docx", {"x", "| a | b | c"}));
    document.goToNextTable();
    document.nextCell();
    document.type("1 ");
    document.nextCell();
    document.type("2", true);
    document.previousCell();
    document.previousCell();
    document.previousCell(); // the first cell stays selected
    document.type("0", true);
    document.deleteCharacter();
    EXPECT_THAT(after(document), ElementsAre("x", "|0|1 b|2", ""));

    CursorDocument text(sample.document("b.docx", {"Nadpis1:Název", "", "dál"}));
    text.goToEndOfLine();
    text.newParagraph(); // a heading is followed by plain text
    text.type("a\r\nb\tc\vd");
    text.deleteCharacter(); // joins the empty paragraph
    text.deleteCharacter(); // and the next one
    text.deleteCharacter();
    EXPECT_THAT(after(text), ElementsAre("Nadpis1:Název", "Normalni:a", "Normalni:b\tc\ndál"));
}

TEST(WordDocument, TheSelectionKnowsLines)
{
    Sample sample;
    CursorDocument document(sample.document("a.docx", {"", "b", "| c | d", "| e | f", "g"}));
    document.type("1\v2\v3");
    document.goToStart();
    document.goToEndOfLine();
    document.type("a");
    document.moveDown(1);
    document.type("b");
    document.goToStart();
    document.moveDown(5); // two lines more, a paragraph, and the rows of a table
    document.type("E");
    document.moveDown(1);
    document.type("G");
    document.moveDown(9);
    EXPECT_THAT(after(document), ElementsAre("1a\nb2\n3", "b", "|c|d", "|Ee|f", "Gg"));
}

TEST(WordDocument, TemplatesAreSound)
{
    const QDir folder(QFileInfo(Sample::programTemplate("Sablona.docx")).path());
    for (const QString &name : folder.entryList({"*.docx"}))
        EXPECT_THAT(Sample::faults(folder.filePath(name)), ElementsAre()) << name.toStdString();
}

TEST(WordDocument, AnInsertedFileBringsWhatItRefersTo)
{
    Sample sample;
    makeRichSection(sample);
    QImage(300, 100, QImage::Format_RGB32).save(sample.path("mapa.png"));
    CursorDocument source(sample.path("oddil.docx"));
    source.goToEnd();
    source.newParagraph();
    source.insertPicture(sample.path("mapa.png"), 6, 6);
    ASSERT_TRUE(source.save());

    CursorDocument document(sample.document("posudek.docx", {""}));
    for (int i = 0; i < 2; ++i) {
        document.goToEnd();
        document.insertFile(sample.path("oddil.docx"));
    }
    // The document has its own first heading; the other styles are new to it.
    EXPECT_THAT(after(document),
                ElementsAre("Nadpis1:Nadpis", "x1:bodweb", "x1:", "Nadpis1:Nadpis", "x1:bodweb", "x1:", ""));

    WordPackage result;
    ASSERT_TRUE(result.open(document.path(), nullptr));
    QStringList lists, notes;
    const pugi::xml_node body = result.body();
    for (pugi::xml_node node = body; node; node = markup::following(node, body)) {
        if (markup::is(node, "w:numId"))
            lists += node.attribute("w:val").value();
        if (markup::is(node, "w:footnoteReference"))
            notes += node.attribute("w:id").value();
    }
    EXPECT_EQ(notes.removeDuplicates(), 0);
    EXPECT_EQ(lists.size(), 4);
    EXPECT_EQ(lists.removeDuplicates(), 2); // two lists of two paragraphs each
    const pugi::xml_node picture = body.find_node([](auto node) { return markup::is(node, "wp:extent"); });
    EXPECT_STREQ(picture.attribute("cx").value(), "2160000"); // undistorted: 6 cm and 2 cm
    EXPECT_STREQ(picture.attribute("cy").value(), "720000");

    EXPECT_EQ(Sample::foreignReading(document.path()), "Nadpis\nbod\n\nNadpis\nbod\n\n\n2 pictures\n");
}

TEST(WordDocument, PhotographsOfLargeCamerasStandUpright)
{
    const Sample sample;
    QImageWriter camera(sample.path("foto.jpg"), "jpeg");
    camera.setTransformation(QImageIOHandler::TransformationRotate90);
    ASSERT_TRUE(camera.write(QImage(8160, 4590, QImage::Format_RGB32)));
    const auto picture = Picture::read(sample.path("foto.jpg"));
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->pixels, QSizeF(4590, 8160));
    QBuffer bytes;
    bytes.setData(picture->bytes);
    EXPECT_EQ(QImageReader(&bytes).size(), QSize(4590, 8160));
}

TEST(WordDocument, ListsOfTheDocumentAndOfWhatIsInsertedCountForThemselves)
{
    Sample sample;
    makeRichSection(sample);
    QFile::copy(sample.path("oddil.docx"), sample.path("posudek.docx"));
    CursorDocument document(sample.path("posudek.docx"));
    document.insertFile(sample.path("oddil.docx"));
    after(document);

    WordPackage result;
    ASSERT_TRUE(result.open(document.path(), nullptr));
    const pugi::xml_node numbering = result.belonging(WordPackage::numbering), body = result.body();
    QSet<QString> definitions;
    for (pugi::xml_node node = body; node; node = markup::following(node, body))
        if (markup::is(node, "w:numId"))
            definitions += lists::definitionOf(numbering, lists::withId(numbering, node.attribute("w:val").value()))
                               .attribute("w:abstractNumId")
                               .value();
    EXPECT_EQ(definitions.size(), 2);
}

TEST(WordDocument, OtherProgramsWriteTheSameInAnotherDialect)
{
    Sample sample;
    const QStringList lines = {"Nadpis1:Název", "| a | b"};
    const QString path = sample.document("jiny.docx", lines, "<w:pgSz w:w=\"595.3pt\" w:h=\"841.9pt\"/>");
    const QList<QList<std::pair<QByteArray, QByteArray>>> dialects = {
        {{"<w:", "<ns0:"}, {"</w:", "</ns0:"}, {" w:", " ns0:"}, {"xmlns:w=", "xmlns:ns0="}},
        {{"http://schemas.openxmlformats.org/officeDocument/2006/", "http://purl.oclc.org/ooxml/officeDocument/"},
         {"http://schemas.openxmlformats.org/wordprocessingml/2006/", "http://purl.oclc.org/ooxml/wordprocessingml/"}}};
    for (const auto &dialect : dialects) {
        Package package;
        ASSERT_TRUE(package.load(path));
        for (const char *part :
             {"_rels/.rels", "word/_rels/document.xml.rels", "word/document.xml", "word/styles.xml"}) {
            QByteArray bytes = package.read(part);
            for (const auto &[usual, other] : dialect)
                bytes.replace(usual, other);
            package.write(part, bytes, {});
        }
        const QString translated = sample.path("dialekt.docx");
        ASSERT_TRUE(writeFileSafely(translated, package.toBytes()));
        CursorDocument document(translated);
        document.insertFile(translated);
        EXPECT_THAT(after(document), ElementsAre("Nadpis1:Název", "|a|b", "", "Nadpis1:Název", "|a|b", ""));
    }
    Package strict;
    ASSERT_TRUE(strict.load(sample.path("dialekt.docx")));
    EXPECT_TRUE(strict.read("word/document.xml").contains("w:w=\"11906\""));
}

TEST(WordDocument, DamagedDocumentsAreRefused)
{
    const QByteArray deep = QByteArray("<w:ins>").repeated(100'000) + QByteArray("</w:ins>").repeated(100'000);
    const struct {
        const char *part;
        QByteArray end, damaged;
    } cases[] = {
        {"word/_rels/document.xml.rels", "</Relationships>", ""},
        {"word/styles.xml", "</w:styles>", ""},
        {"word/document.xml", "<w:sectPr>", deep + "<w:sectPr>"},
    };
    Sample sample;
    CursorDocument document(sample.document("a.docx", {"text"}));
    for (const auto &[part, end, damaged] : cases) {
        const QString path = sample.document("vadny.docx", {"Nadpis1:jiný"});
        Package package;
        ASSERT_TRUE(package.load(path));
        package.write(part, package.read(part).replace(end, damaged), {});
        ASSERT_TRUE(writeFileSafely(path, package.toBytes()));
        EXPECT_THROW(WordDocument{path}, WordError) << part;
        EXPECT_THROW(document.insertFile(path), WordError) << part;
    }
    EXPECT_THAT(after(document), ElementsAre("text"));
}

TEST(WordDocument, InsertedSectionsKeepTheirPagesAndLeaveTheOthersTheirs)
{
    const QString upright = "<w:pgSz w:w=\"11906\" w:h=\"16838\"/>";
    const QString wide = "<w:pgSz w:w=\"16838\" w:h=\"11906\"/>";
    const auto sectionEnd = [](const QString &settings) {
        return "<w:p><w:pPr><w:sectPr>" + settings + "</w:sectPr></w:pPr></w:p>";
    };
    const struct {
        QStringList lines;
        QString lastSettings;
        QStringList expected; // the text, and after each section its width, start, header and first page
    } cases[] = {
        {{"na výšku", sectionEnd(upright), "na šířku", sectionEnd(wide), "zbytek"},
         upright,
         {"úvod", "11906 - header title", "Nález", "na výšku", "", "11906 nextPage - -", "na šířku", "", "16838 - - -",
          "zbytek", "závěr", "11906 nextPage header -"}},
        // Without a new page the margins would stay.
        {{"okraje", sectionEnd(upright), "zbytek"},
         "<w:type w:val=\"continuous\"/>" + upright,
         {"úvod", "11906 - header title", "Nález", "okraje", "", "11906 nextPage - -", "zbytek", "závěr",
          "11906 nextPage header -"}},
        {{"na šířku"},
         wide,
         {"úvod", "11906 - header title", "Nález", "na šířku", "16838 nextPage - -", "závěr",
          "11906 nextPage header -"}},
        {{"obyčejný"}, upright, {"úvod", "Nález", "obyčejný", "závěr", "11906 - header title"}},
    };
    for (const auto &[lines, lastSettings, expected] : cases) {
        Sample sample;
        sample.document("vlozeny.docx", lines, lastSettings);
        QFile::copy(Sample::programTemplate("Sablona.docx"), sample.path("posudek.docx"));
        CursorDocument document(sample.path("posudek.docx"));
        document.type("úvod");
        document.newParagraph();
        document.setStyle("Nadpis 1");
        document.type("Nález");
        document.newParagraph();
        document.insertFile(sample.path("vlozeny.docx"));
        document.goToEnd();
        document.type("závěr");
        ASSERT_TRUE(document.save());
        EXPECT_THAT(Sample::faults(document.path()), ElementsAre());

        WordPackage result;
        ASSERT_TRUE(result.open(document.path(), nullptr));
        QStringList found;
        const pugi::xml_node body = result.body();
        for (pugi::xml_node node = body; node; node = markup::following(node, body)) {
            if (markup::is(node, "w:p"))
                found += markup::text(node);
            if (markup::is(node, "w:sectPr"))
                found +=
                    QString("%1 %2 %3 %4")
                        .arg(node.child("w:pgSz").attribute("w:w").value(),
                             node.child("w:type").attribute("w:val").as_string("-"),
                             node.child("w:headerReference") ? "header" : "-", node.child("w:titlePg") ? "title" : "-");
        }
        EXPECT_EQ(found, expected);
    }
}

TEST(WordDocument, AControlThatHasLostItsTitleIsKnownByItsText)
{
    Sample sample;
    const auto control = [](const char *text) {
        return QString("<w:p><w:sdt><w:sdtPr/><w:sdtContent><w:r><w:t>%1</w:t></w:r></w:sdtContent></w:sdt></w:p>")
            .arg(text);
    };
    WordDocument document(sample.document(
        "a.docx", {control("Výtisk číslo …… z 2"), control("Dokument"), control("Dokumentace stavby"), control("")}));
    EXPECT_EQ(document.fillContentControls("Dokument", "Posudek"), 0);
    EXPECT_EQ(document.fillKnownControls("Dokument", "Posudek"), 1);
    EXPECT_EQ(document.fillKnownControls("Výtisk číslo", "Elektronické vyhotovení"), 1);
    EXPECT_THAT(document.plainText().split('\n').mid(0, 3),
                ElementsAre("Elektronické vyhotovení", "Posudek", "Dokumentace stavby"));
}

TEST(WordDocument, LooksAndControlsAreSet)
{
    Sample sample;
    const QString control =
        "<w:sdt><w:sdtPr><w:alias w:val=\"Výtisk číslo\"/><w:showingPlcHdr/></w:sdtPr><w:sdtContent>"
        "<w:p><w:r><w:t>klikněte</w:t></w:r></w:p></w:sdtContent></w:sdt>";
    CursorDocument document(sample.document("a.docx", {"", control, "| a |"}));
    document.setStyle("Nadpis 2");
    document.setAlignment(CursorDocument::Alignment::Center);
    document.setFont(CursorDocument::Font::Bold, 1);
    document.setFont(CursorDocument::Font::Size, 14);
    document.type("tučně");
    document.setFont(CursorDocument::Font::Bold, 0);
    document.type(" obyčejně");
    document.addBookmark("Zde");
    document.setContentControlText("Výtisk číslo", "Elektronické vyhotovení");
    document.goToNextTable();
    document.setShading(0xFF112233);
    EXPECT_THROW(document.setStyle("Neznámý"), WordError);
    EXPECT_THROW(document.setContentControlText("jiný", "x"), WordError);
    EXPECT_THROW(document.insertPicture(sample.path("neni.png"), 0, 0), WordError);
    document.goToStart();
    EXPECT_THROW(document.nextCell(), WordError);
    EXPECT_THAT(after(document), ElementsAre("Nadpis2:tučně obyčejně", "Elektronické vyhotovení", "|a|", ""));

    CursorDocument endsWithControl(sample.document("b.docx", {control}));
    endsWithControl.goToEnd();
    endsWithControl.type("za ním");
    EXPECT_THAT(after(endsWithControl), ElementsAre("klikněte", "za ním"));

    Package package;
    ASSERT_TRUE(package.load(document.path()));
    const std::string text = package.read("word/document.xml").toStdString();
    for (const char *markup :
         {"<w:pStyle w:val=\"Nadpis2\"/><w:jc w:val=\"center\"/>", "<w:rPr><w:b w:val=\"1\"/><w:sz w:val=\"28\"/>",
          "<w:b w:val=\"0\"/><w:sz w:val=\"28\"/>", "w:fill=\"112233\"", "w:name=\"Zde\""})
        EXPECT_THAT(text, testing::HasSubstr(markup));

    // What nobody touched has exactly the bytes that it came with.
    Package original;
    ASSERT_TRUE(original.load(Sample::programTemplate("_prazdny.docx")));
    for (const char *part : {"word/styles.xml", "word/numbering.xml", "word/settings.xml"})
        EXPECT_EQ(package.read(part), original.read(part));
}
