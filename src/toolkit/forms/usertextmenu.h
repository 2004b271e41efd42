// The menu of ready texts beside a text field: those of the program, then the user's own, which he edits here, too.
#pragma once

#include "foundation/codetable.h"

#include <QString>

class FormItem;
class QWidget;
struct UserTextData;

// What is done with the text that the field already has.
enum class UserTextPlace { Replace, AppendLine, AppendAfterComma };

// Opens the menu beside the button and puts the chosen text into the field, as if the user had written it. The key
// names the list of the user's texts; without one there are none. False when the menu was closed without a choice.
bool ShowUserTextMenu(CodeTable builtIn, const QString &key, QWidget *button, FormItem &field, UserTextPlace place);

// Lets the user edit the texts of a key, of at most so many characters, and saves what he changed. True when he took
// one of them.
bool EditUserTexts(const QString &key, UserTextData &data, int maxLength, QString &chosen, QWidget *parent = nullptr);

// How a text is named in a menu: its beginning, in one line.
QString ShortenMenuText(const QString &text);
