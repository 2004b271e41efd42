// What became of a call to the cadastre's web services (WSDP), judged by the messages that every answer carries.
#pragma once

#include <QStringList>

#include <vector>

// Of every box that speaks for these services.
inline constexpr const char *wsdpCaption = "WSDP";

struct WsdpMessage {
    quint32 kod = 0;
    bool isError = false; // its level is CHYBA
    QString text;

    // "304: Neexistuje záznam s daným identifikátorem"
    QString FormatText() const;
};

struct WsdpVerdict {
    // Of several in one answer the later one counts.
    enum Outcome {
        Done,
        Nothing, // no failure, but there is nothing of what was asked for
        Refused, // this request; another one may succeed
        Gone,    // an unknown id or a deleted report
        Busy,
        PasswordExpired,
        LoginRefused,
        NotSent,
        Unknown, // the office may have acted
    };
    Outcome outcome = Done;
    QString text;                     // for people: why it failed, or the office's remarks; mostly empty
    std::vector<WsdpMessage> notices; // about the service or the account, whatever was asked
    bool isPartial = false;           // there is more than the answer holds

    bool failed() const { return outcome >= Refused; }
    // Whatever else was to be sent has to wait for the user.
    bool stopsBatch() const { return outcome >= Busy; }
    bool endsLogin() const { return outcome == PasswordExpired || outcome == LoginRefused; }

    static WsdpVerdict ofMessages(const std::vector<WsdpMessage> &messages);
    static WsdpVerdict ofFault(const QString &code, const QString &text);

    // Shows the text, when there is one.
    void tell() const;
};
