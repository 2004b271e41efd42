// Former versions of the program left their PDF files without a seal.
#include "documents/pdf/seal.h"
#include "support/test_files.h"

#include <QTemporaryDir>

TEST(Seal, OldFilesCountAsChangedOnlyIfSomebodyHasWorkedOnThem)
{
    const QByteArray end = "trailer <</DocChecksum /68AB>>\nstartxref\n9\n%%EOF\n",
                     exported = "%PDF-1.6\n/Creator<FEFF005700720069007400650072>\n" + end,
                     merged = "%PDF-1.6\n/Creator <feff005700720069007400650072>\n" + end;
    const struct {
        const char *what;
        QByteArray document;
        bool isChanged;
    } cases[] = {
        {"exported", exported, false},
        {"with attachments", merged, false},
        {"signed while it was exported", "%PDF-1.6\n/ByteRange[0 1 2 3]\n" + exported, true},
        {"signed later", exported + end, true},
        {"written anew by an editor", "%PDF-1.6\n/ModDate(D:20261227)\n" + exported, true},
        {"of another program", "%PDF-1.6\n" + end, true},
    };
    const QTemporaryDir folder;
    const QString path = folder.filePath("Oceneni.pdf");
    for (const auto &[what, document, isChanged] : cases)
        EXPECT_EQ(isPdfChangedElsewhere(fileWith(path, document)), isChanged) << what;
}

TEST(Seal, APdfKeepsItsSourceBehindALongSignature)
{
    const QTemporaryDir folder;
    const QByteArray document = sealedPdf("%PDF-1.6\nstartxref\n9\n%%EOF\n", "a1");
    for (const qsizetype signature : {0, 3'000'000})
        EXPECT_EQ(sourceOfPdf(fileWith(folder.filePath("Oceneni.pdf"), document + QByteArray(signature, ' '))), "a1");
    EXPECT_FALSE(isPdfOfOurs(fileWith(folder.filePath("NF_1.zip"), "PK" + document))) << "an archive with it";
}
