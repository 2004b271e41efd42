#include "foundation/notices.h"

#include <QCoreApplication>
#include <QObject>

#include <gmock/gmock.h>

using testing::ElementsAre;

TEST(Notices, ReachTheLivingInOrderAndNeverCallThemselves)
{
    std::vector<int> heard;
    QObject first;
    auto second = std::make_unique<QObject>();
    notices::receive(Notice::MapChanged, &first, [&](const NoticeData &data) {
        heard.push_back(int(data.number));
        notices::send(Notice::MapChanged, {.number = 99});
        second.reset();
    });
    notices::receive(Notice::MapChanged, second.get(), [&](const NoticeData &) { heard.push_back(-1); });

    notices::post(Notice::MapChanged, {.number = 1});
    EXPECT_TRUE(heard.empty());
    QCoreApplication::processEvents();
    notices::send(Notice::MapChanged, {.number = 2});
    EXPECT_THAT(heard, ElementsAre(1, 2));
}

TEST(Notices, EqualOnesThatWaitAreToldOnceAtThePlaceOfTheLast)
{
    std::vector<qint64> heard;
    QObject owner;
    notices::receive(Notice::CardsChanged, &owner, [&](const NoticeData &data) { heard.push_back(data.number); });
    notices::receive(Notice::ValuesChanged, &owner, [&](const NoticeData &data) { heard.push_back(-data.number); });
    const auto postSome = [] {
        for (const qint64 number : {1, 2, 1, 3})
            notices::post(Notice::CardsChanged, {.number = number});
        notices::post(Notice::ValuesChanged, {.number = 1});
        notices::post(Notice::CardsChanged, {.number = 3, .on = true});
        QCoreApplication::processEvents();
    };
    postSome();
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre(2, 1, 3, -1, 3));
    {
        const notices::Hold hold;
        postSome();
        postSome();
        EXPECT_TRUE(heard.empty());
    }
    QCoreApplication::processEvents();
    EXPECT_THAT(heard, ElementsAre(2, 1, 3, -1, 3));
}
