// Qt comes without the thread sanitizer, which therefore can't see that Qt hands work from thread to thread in order. These
// functions stand before Qt's own in the tests, and tell it: what happened before a call is handed over is known to the
// call, and what a thread did is known to who has waited for its end. (QMutex tells it by itself.)

#include <QMetaObject>
#include <QThread>

#include <sanitizer/tsan_interface.h>

#include <cstdarg>

#include <dlfcn.h>

namespace {

template <class Function> Function original(const char *name)
{
    return reinterpret_cast<Function>(dlsym(RTLD_NEXT, name));
}

// A function on its way to another thread.
class HandedOver : public QtPrivate::QSlotObjectBase {
public:
    explicit HandedOver(QSlotObjectBase *function)
        : QSlotObjectBase(&HandedOver::act)
        , function(function)
    {
        __tsan_release(this);
    }

private:
    static void act(int what, QSlotObjectBase *base, QObject *receiver, void **arguments, bool *result)
    {
        auto *self = static_cast<HandedOver *>(base);
        __tsan_acquire(self);
        if (what == Call) {
            self->function->call(receiver, arguments);
            __tsan_release(self);
        } else if (what == Compare) {
            *result = self->function->compare(arguments);
        } else if (what == Destroy) {
            self->function->destroyIfLastRef();
            delete self;
        }
    }

    QSlotObjectBase *const function;
};

} // namespace

bool QMetaObject::invokeMethodImpl(QObject *receiver, QtPrivate::QSlotObjectBase *function, Qt::ConnectionType type,
                                   void *result)
{
    static const auto invoke = original<decltype(&QMetaObject::invokeMethodImpl)>(
        "_ZN11QMetaObject16invokeMethodImplEP7QObjectPN9QtPrivate15QSlotObjectBaseEN2Qt14ConnectionTypeEPv");
    auto *handedOver = new HandedOver(function);
    handedOver->ref();
    const bool done = invoke(receiver, handedOver, type, result);
    if (type == Qt::BlockingQueuedConnection)
        __tsan_acquire(handedOver);
    handedOver->destroyIfLastRef();
    return done;
}

void QThread::start(Priority priority)
{
    using Start = void (*)(QThread *, Priority);
    static const auto start = original<Start>("_ZN7QThread5startENS_8PriorityE");
    connect(
        this, &QThread::finished, this, [this] { __tsan_release(this); },
        Qt::ConnectionType(Qt::DirectConnection | Qt::SingleShotConnection));
    start(this, priority);
}

bool QThread::wait(QDeadlineTimer deadline)
{
    using Wait = bool (*)(QThread *, QDeadlineTimer);
    static const auto wait = original<Wait>("_ZN7QThread4waitE14QDeadlineTimer");
    const bool hasEnded = wait(this, deadline);
    if (hasEnded)
        __tsan_acquire(this);
    return hasEnded;
}

// QProcess starts programs from a child that shares the memory of the tests. The sanitizer would take it for a copy of them,
// and from then on look away from the thread that has started the program. So this goes past it to the system's function.
extern "C" int clone(int (*run)(void *), void *stack, int flags, void *argument, ...) noexcept
{
    static const auto start =
        reinterpret_cast<decltype(&clone)>(dlsym(dlopen("libc.so.6", RTLD_LAZY | RTLD_NOLOAD), "clone"));
    va_list rest;
    va_start(rest, argument);
    void *const parent = va_arg(rest, void *), *const storage = va_arg(rest, void *),
                *const child = va_arg(rest, void *);
    va_end(rest);
    return start(run, stack, flags, argument, parent, storage, child);
}
