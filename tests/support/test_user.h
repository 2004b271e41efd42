// A user for tests: hears every message and answers as he was told.
#pragma once

#include "foundation/user.h"

#include <QStringList>

#include <deque>

class TestUser {
public:
    TestUser();
    ~TestUser();

    // The next questions get these answers; later ones are answered No, Cancel or Ok.
    void willAnswer(std::initializer_list<user::Answer> answers) { planned.insert(planned.end(), answers); }

    QStringList heard; // the texts of all messages

private:
    std::deque<user::Answer> planned;
    user::Handler before;
};
