#include "foundation/user.h"

#include "foundation/unattended.h"

#include <cstdio>
#include <mutex>

static thread_local Unattended *unattended = nullptr;

Unattended::Unattended()
{
    unattended = this;
}

Unattended::~Unattended()
{
    unattended = nullptr;
}

namespace user {

Answer refusalOf(const Message &message)
{
    switch (message.buttons) {
    case Buttons::Ok: return Answer::Ok;
    case Buttons::OkCancel: return Answer::Cancel;
    case Buttons::YesNo: return Answer::No;
    case Buttons::YesNoCancel: return Answer::Cancel;
    }
    return Answer::Cancel;
}

// Without windows a message goes to the console, and nothing is agreed to.
static Answer consoleHandler(const Message &message)
{
    std::fprintf(stderr, "%s\n", qPrintable(message.text));
    return refusalOf(message);
}

static std::mutex mutex;
static Handler current = consoleHandler;

Handler install(Handler handler)
{
    const std::lock_guard lock(mutex);
    return std::exchange(current, handler ? std::move(handler) : consoleHandler);
}

Answer show(const Message &message)
{
    if (unattended) {
        unattended->heard += message.text;
        return refusalOf(message);
    }
    Handler handler;
    {
        const std::lock_guard lock(mutex);
        handler = current;
    }
    return handler(message);
}

void tell(const QString &text, const QString &caption, Icon icon)
{
    show({.text = text, .caption = caption, .icon = icon});
}

void warn(const QString &text, const QString &caption)
{
    tell(text, caption, Icon::Warning);
}

void error(const QString &text, const QString &caption)
{
    tell(text, caption, Icon::Error);
}

bool confirm(const QString &text, const QString &caption, Icon icon)
{
    return show({.text = text, .caption = caption, .icon = icon, .buttons = Buttons::YesNo}) == Answer::Yes;
}

bool confirmCautiously(const QString &text, const QString &caption, Icon icon)
{
    return show({.text = text, .caption = caption, .icon = icon, .buttons = Buttons::YesNo, .proposesNo = true})
           == Answer::Yes;
}

} // namespace user
