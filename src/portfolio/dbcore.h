// The connection to one database of the corporate client. It only reads, tells the user what fails, and connects again
// when the link is lost. It is used and destroyed on the thread that connected it, usually that of a job. Once the job is
// stopped it closes without a word, also while the server is silent.
#pragma once

#include "portfolio/configdb.h"
#include "portfolio/sqllink.h"

#include <QSet>

#include <atomic>

class DBCore {
public:
    DBCore(const ConfigDB1 &settings, const std::atomic<int> &stop)
        : settings(settings)
        , stop(stop)
    {
    }

    // False when that failed, and the user knows.
    bool Connect();
    // False also after a lost link that could not be mended. Statements then fail without a further word.
    bool Connected() const { return link != nullptr; }
    void Close() { link.reset(); }

    // All rows of a statement; none when it failed, and the user knows.
    std::optional<SqlRows> select(const QString &statement);

    // Counts a failed statement. The user hears each text once: it would come again for thousands of assets.
    void ShowError(const QString &text);
    int failedStatements() const { return failures; }

private:
    std::optional<SqlFailure> open();
    bool isLinkLost();

    ConfigDB1 settings;
    const std::atomic<int> &stop;
    std::unique_ptr<SqlLink> link;
    QSet<QString> shown;
    int failures = 0;
};
