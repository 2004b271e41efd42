#include "chapters/expertsettings.h"
#include "foundation/files.h"
#include "foundation/folders.h"
#include "support/test_program.h"
#include "support/test_user.h"

#include <QDir>
#include <QImage>
#include <QTemporaryDir>

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class ExpertSettings : public testing::Test {
protected:
    // One person, whose signature is "stary.png".
    ExpertSettings()
    {
        folders().user = own.path();
        g_ZPCfg.path = own.filePath("Config_ZP.xml");
        ExpertSettingsDraft draft;
        draft.addSignature(draft.settings.Osoby.emplace_back(), scan("stary.png"));
        EXPECT_TRUE(draft.save());
    }
    ~ExpertSettings() override
    {
        g_ZPCfg = {};
        folders() = {};
    }

    QString scan(const QString &name)
    {
        QImage picture(4, 4, QImage::Format_RGB32);
        picture.fill(Qt::white);
        EXPECT_TRUE(picture.save(scans.filePath(name)));
        return scans.filePath(name);
    }
    QStringList signatures() const { return fileNames(own.path(), "*.png"); }
    void replacePerson(ExpertSettingsDraft &draft)
    {
        draft.removePerson(0);
        draft.addSignature(draft.settings.Osoby.emplace_back(), scan("novy.png"));
    }

    QTemporaryDir own, scans;
    TestUser user;
};

} // namespace

TEST_F(ExpertSettings, ADraftThatIsDroppedLeavesAllAsItWas)
{
    {
        ExpertSettingsDraft draft;
        replacePerson(draft);
    }
    EXPECT_THAT(signatures(), ElementsAre("stary.png"));
    EXPECT_EQ(*g_ZPCfg.Osoby.at(0).Podpis, "stary.png");
}

TEST_F(ExpertSettings, ASignatureGoesOnlyOnceTheSettingsAreWritten)
{
    {
        ExpertSettingsDraft draft;
        replacePerson(draft);
        draft.settings.path = own.filePath("gone/Config_ZP.xml");
        EXPECT_FALSE(draft.save());
        EXPECT_EQ(user.heard.size(), 1);
        EXPECT_THAT(signatures(), ElementsAre("novy.png", "stary.png"));
        EXPECT_EQ(*g_ZPCfg.Osoby.at(0).Podpis, "stary.png");

        draft.settings.path = g_ZPCfg.path;
        EXPECT_TRUE(draft.save());
    }
    EXPECT_THAT(signatures(), ElementsAre("novy.png"));
    ZP_Cfg read;
    loadOwnFile(read, g_ZPCfg.path);
    EXPECT_EQ(*read.Osoby.at(0).Podpis, "novy.png");
}

TEST_F(ExpertSettings, AScanIsRefusedWhenItsNameIsTakenOrItIsNoPicture)
{
    ASSERT_TRUE(writeFileSafely(scans.filePath("text.png"), "no picture"));
    {
        ExpertSettingsDraft draft;
        ZP_Osoby &person = draft.settings.Osoby.emplace_back();
        draft.addSignature(person, scan("stary.png"));
        draft.addSignature(person, scans.filePath("text.png"));
        EXPECT_EQ(user.heard.size(), 2);
        EXPECT_TRUE(person.Podpis.isEmpty());
        EXPECT_FALSE(draft.settings.changed);
    }
    EXPECT_THAT(signatures(), ElementsAre("stary.png"));
}

TEST_F(ExpertSettings, ASignatureIsFoundUnderALongNameAndStaysWhileAnybodyHasIt)
{
    ExpertSettingsDraft draft;
    std::vector<ZP_Osoby> &persons = draft.settings.Osoby;
    draft.addSignature(persons.emplace_back(), scan(QString(100, 'a') + ".png"));
    persons.push_back(persons.front());
    draft.removePerson(0);
    ASSERT_TRUE(draft.save());
    EXPECT_THAT(signatures(), ElementsAre(*persons.at(0).Podpis, "stary.png"));
    EXPECT_THAT(user.heard, IsEmpty());
}

TEST_F(ExpertSettings, AnOwnTextBeginsEmptyAndIsNeverReplaced)
{
    const TestProgram program;
    const QString path = prepareExpertText("_ZP_Ukol.docx");
    QByteArray bytes;
    ReadFileBytes(path, bytes);
    EXPECT_TRUE(bytes.startsWith("PK"));

    EXPECT_TRUE(writeFileSafely(path, "written"));
    ReadFileBytes(prepareExpertText("_ZP_Ukol.docx"), bytes);
    EXPECT_EQ(bytes, "written");
    EXPECT_THAT(user.heard, IsEmpty());
}
