#include "cadastre/territory/ruianfile.h"

#include "foundation/number.h"
#include "platform/platform.h"

#include <QFile>
#include <QtEndian>

#include <algorithm>
#include <array>
#include <zlib.h>

// What each character adds to the three bytes of its group, by its place in the group.
static constexpr std::array<quint32, 256> sextets(int shift)
{
    constexpr std::string_view alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::array<quint32, 256> table;
    table.fill(~0u);
    for (std::size_t i = 0; i < alphabet.size(); ++i)
        table[uchar(alphabet[i])] = quint32(i) << shift;
    return table;
}

bool decodeBase64(std::string_view text, void *bytes, std::size_t size)
{
    static constexpr auto first = sextets(18), second = sextets(12), third = sextets(6), fourth = sextets(0);
    auto *out = static_cast<uchar *>(bytes);
    const auto *in = reinterpret_cast<const uchar *>(text.data());
    const std::size_t whole = size / 3;
    if (text.size() < whole * 4)
        return false;
    for (std::size_t group = 0; group < whole; ++group, in += 4, out += 3) {
        const quint32 value = first[in[0]] | second[in[1]] | third[in[2]] | fourth[in[3]];
        if (value >> 24) {
            // Something else than the alphabet, such as line ends: the thorough way.
            const QByteArray all = QByteArray::fromBase64({text.data(), qsizetype(text.size())});
            std::memcpy(bytes, all.data(), std::min(size, std::size_t(all.size())));
            return std::size_t(all.size()) == size;
        }
        out[0] = uchar(value >> 16);
        out[1] = uchar(value >> 8);
        out[2] = uchar(value);
    }
    const QByteArray rest =
        QByteArray::fromBase64({reinterpret_cast<const char *>(in), qsizetype(text.size() - whole * 4)});
    std::copy_n(rest.data(), std::min(size % 3, std::size_t(rest.size())), out);
    return std::size_t(rest.size()) == size % 3;
}

// Room for a large file, which is about to be filled.
static QByteArray room(qsizetype size)
{
    QByteArray bytes(size, Qt::Uninitialized);
    platform::useLargePages(bytes.data(), size);
    return bytes;
}

// Empty when the text can't be unpacked.
static QByteArray unpacked(std::string_view text)
{
    const auto padding = std::count(text.end() - std::min<std::ptrdiff_t>(2, std::ssize(text)), text.end(), '=');
    QByteArray packed = room(qsizetype(text.size() / 4 * 3) - padding);
    if (!decodeBase64(text, packed.data(), std::size_t(packed.size())))
        packed = QByteArray::fromBase64({text.data(), qsizetype(text.size())}); // one with line ends
    constexpr qsizetype head = sizeof(quint32), mostPerByte = 1032;             // which zlib can pack
    if (packed.size() <= head)
        return {};
    uLongf size = qFromBigEndian<quint32>(packed.constData());
    if (qsizetype(size) > packed.size() * mostPerByte)
        return {};
    QByteArray bytes = room(qsizetype(size));
    const auto *stream = reinterpret_cast<const Bytef *>(packed.constData() + head);
    const int result = uncompress(reinterpret_cast<Bytef *>(bytes.data()), &size, stream, uLong(packed.size() - head));
    return result == Z_OK ? bytes : QByteArray();
}

RuianResult loadRuianFile(XmlDocument &document, const QString &path)
{
    QFile file(path);
    if (!file.exists())
        return RuianMissing;
    if (!file.open(QIODevice::ReadOnly))
        return RuianUnread;
    QByteArray bytes = room(file.size());
    if (file.read(bytes.data(), bytes.size()) != bytes.size())
        return RuianUnread;
    if (!document.parse(std::move(bytes)))
        return RuianDamaged;
    if (intFromXml(document.root().attribute("Zip")) == 0)
        return RuianLoaded;
    return document.parse(unpacked(document.root().raw())) ? RuianLoaded : RuianDamaged;
}
