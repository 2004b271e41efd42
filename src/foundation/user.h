// How code without windows speaks to the user. The application installs the windows; a test installs answers.
// All of it may be called from any thread and returns when the user has answered.
#pragma once

#include <QString>

#include <functional>

namespace user {

enum class Icon { Information, Question, Warning, Error };
enum class Buttons { Ok, OkCancel, YesNo, YesNoCancel };
enum class Answer { Ok, Cancel, Yes, No };

struct Message {
    QString text;
    QString caption; // the program's name when empty
    QString heading; // a bold line above the text, may be empty
    Icon icon = Icon::Information;
    Buttons buttons = Buttons::Ok;
    bool proposesNo = false; // Enter agrees to nothing; to a warning or an error it answers No in any case
};

using Handler = std::function<Answer(const Message &)>;

// The answer that agrees to nothing.
Answer refusalOf(const Message &message);

// Installs what shows messages and returns what did so before.
Handler install(Handler handler);

Answer show(const Message &message);
void tell(const QString &text, const QString &caption = {}, Icon icon = Icon::Information);
void warn(const QString &text, const QString &caption = {});
void error(const QString &text, const QString &caption = {});
// A question that acts only on Yes.
bool confirm(const QString &text, const QString &caption = {}, Icon icon = Icon::Question);
// The same where a hasty Enter must not agree.
bool confirmCautiously(const QString &text, const QString &caption = {}, Icon icon = Icon::Question);

} // namespace user
