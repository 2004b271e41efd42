// The maker of the program, as far as a test needs him: he has a key, which the program trusts for as long as he lives,
// and releases new versions. Link `test_maker`.
#pragma once

#include <QByteArray>
#include <QString>

#include <memory>

class TestMaker {
public:
    TestMaker();
    ~TestMaker();

    QByteArray sign(const QByteArray &message) const;
    // What he signs for a set-up.
    static QByteArray promise(int channel, const QByteArray &version, const QByteArray &setup);
    // Lays a signed release out in the folder of an update channel, which has its number.
    void release(const QString &folder, const QByteArray &version, const QByteArray &setup) const;

private:
    std::shared_ptr<struct evp_pkey_st> key;
    QByteArray before;
};
