#include "support/test_user.h"

TestUser::TestUser()
{
    before = user::install([this](const user::Message &message) {
        heard += message.text;
        if (message.buttons == user::Buttons::Ok)
            return user::Answer::Ok;
        if (planned.empty())
            return message.buttons == user::Buttons::YesNo ? user::Answer::No : user::Answer::Cancel;
        const user::Answer answer = planned.front();
        planned.pop_front();
        return answer;
    });
}

TestUser::~TestUser()
{
    user::install(before);
}
