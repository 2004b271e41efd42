// Texts and files from the web. Only http and https are fetched, also after a redirect.
#pragma once

#include <QByteArray>
#include <QString>

struct HttpReply {
    int status = 0; // 0: no answer came, and error tells why
    QByteArray body;
    QString error;
};

// 0 with the answer's text, -1 when no answer came, otherwise the status of the answer, whose text is kept.
int HttpGetString(const QString &url, QString &text);

// 0 when the file came, -1 when none did, otherwise the status of the answer, which then stands in the file.
int HttpDownloadFile(const QString &url, const QString &path);

HttpReply httpGet(const QString &url);
HttpReply httpPostJson(const QString &url, const QByteArray &json);
