// What tests expect of Qt's texts.
#pragma once

#include <QString>

#include <gmock/gmock.h>

MATCHER_P(mentions, text, "")
{
    return arg.contains(text);
}
