#include "foundation/notices.h"

#include <QCoreApplication>
#include <QObject>

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

TEST(Notices, ReachTheLivingInOrderAndNeverCallThemselves)
{
    std::vector<quint64> heard;
    QObject first;
    auto second = std::make_unique<QObject>();
    notices::receive(Notice::ValuesChanged, &first, [&](const ValuesNotice &data) {
        heard.push_back(data.onlyOf);
        notices::send(Notice::ValuesChanged, {.onlyOf = 99});
        second.reset();
    });
    notices::receive(Notice::ValuesChanged, second.get(), [&] { heard.push_back(0); });

    notices::post(Notice::ValuesChanged, {.onlyOf = 1});
    EXPECT_TRUE(heard.empty());
    QCoreApplication::processEvents();
    notices::send(Notice::ValuesChanged, {.onlyOf = 2});
    EXPECT_THAT(heard, ElementsAre(1, 2));
}

TEST(Notices, EqualOnesThatWaitAreToldOnceAtThePlaceOfTheLast)
{
    std::vector<qint64> heard;
    QObject owner;
    notices::receive(Notice::CardsChanged, &owner,
                     [&](const CardsNotice &data) { heard.push_back(qint64(data.upToDate)); });
    notices::receive(Notice::ValuesChanged, &owner,
                     [&](const ValuesNotice &data) { heard.push_back(-qint64(data.onlyOf)); });
    const auto postSome = [] {
        for (const quint64 card : {1, 2, 1, 3})
            notices::post(Notice::CardsChanged, {.upToDate = card});
        notices::post(Notice::ValuesChanged, {.onlyOf = 1});
        notices::post(Notice::CardsChanged, {.upToDate = 3});
        QCoreApplication::processEvents();
    };
    postSome();
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre(2, 1, -1, 3));
    {
        const notices::Hold hold;
        postSome();
        postSome();
        EXPECT_TRUE(heard.empty());
    }
    QCoreApplication::processEvents();
    EXPECT_THAT(heard, ElementsAre(2, 1, -1, 3));
}

TEST(Notices, PostedOnesWaitForAReceiverThatAsksTheUser)
{
    std::vector<quint64> begun, ended;
    QObject owner;
    notices::receive(Notice::ValuesChanged, &owner, [&](const ValuesNotice &data) {
        begun.push_back(data.onlyOf);
        if (data.onlyOf == 1) { // events go on while a message box is open
            notices::post(Notice::ValuesChanged, {.onlyOf = 2});
            notices::post(Notice::ValuesChanged, {.onlyOf = 3});
            QCoreApplication::processEvents();
            notices::post(Notice::ValuesChanged, {.onlyOf = 2});
            QCoreApplication::processEvents();
            EXPECT_THAT(ended, IsEmpty());
        }
        ended.push_back(data.onlyOf);
    });
    notices::post(Notice::ValuesChanged, {.onlyOf = 1});
    QCoreApplication::processEvents();
    QCoreApplication::processEvents();
    EXPECT_THAT(begun, ElementsAre(1, 3, 2));
    EXPECT_EQ(ended, begun);
}
