// Uses commands as a person does in the ribbon of a window:
//
//     EXPECT_TRUE(commandIn(frame, ID_POSUDEK_DEL_LV).toolTip().contains("Nejdříve")); // why it is grey
//     pressCommand(frame, ID_POSUDEK_DEL_LV);
#pragma once

#include "toolkit/frame/commandids.h"
#include "toolkit/frame/framewindow.h"

#include <QApplication>

#include <gtest/gtest.h>

// As it looks now.
inline CommandAction &commandIn(FrameWindow &window, CommandId id)
{
    window.commands().refresh();
    return *window.commands().action(id);
}

inline void pressCommand(FrameWindow &window, CommandId id)
{
    CommandAction &command = commandIn(window, id);
    ASSERT_TRUE(command.isEnabled()) << command.toolTip().toStdString();
    command.trigger();
    QApplication::processEvents();
}
