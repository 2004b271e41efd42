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
