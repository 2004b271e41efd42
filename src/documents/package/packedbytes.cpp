#include "documents/package/packedbytes.h"

#include <algorithm>
#include <array>
#include <new>

#define ZLIB_CONST
#include <zip.h>
#include <zlib.h>

constexpr qsizetype portion = 1 << 16;

PackedBytes::PackedBytes()
    : stream(new z_stream{})
{
    // The quickest packing is many times faster than the best one, and hardly larger.
    constexpr int withoutHeader = -MAX_WBITS, usualMemory = 8;
    if (deflateInit2(stream.get(), Z_BEST_SPEED, Z_DEFLATED, withoutHeader, usualMemory, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::bad_alloc();
}

void PackedBytes::EndPacking::operator()(z_stream *stream) const
{
    deflateEnd(stream);
    delete stream;
}

void PackedBytes::append(QByteArrayView bytes)
{
    Q_ASSERT(stream);
    while (waiting.size() + bytes.size() >= portion) {
        const qsizetype missing = portion - waiting.size();
        waiting.append(bytes.first(missing));
        bytes = bytes.sliced(missing);
        packWaiting(Z_NO_FLUSH);
    }
    waiting.append(bytes);
}

void PackedBytes::packWaiting(int flush)
{
    stream->next_in = reinterpret_cast<const Bytef *>(waiting.constData());
    stream->avail_in = uInt(waiting.size());
    checksum = quint32(crc32(checksum, stream->next_in, stream->avail_in));
    size += stream->avail_in;
    std::array<char, portion> piece;
    do {
        stream->next_out = reinterpret_cast<Bytef *>(piece.data());
        stream->avail_out = portion;
        deflate(stream.get(), flush);
        pieces.emplace_back(piece.data(), portion - stream->avail_out);
        packedSize += quint64(pieces.last().size());
    } while (stream->avail_out == 0);
    waiting.resize(0);
}

zip_source_t *PackedBytes::sourceFor(zip_t *archive)
{
    if (stream)
        packWaiting(Z_FINISH);
    stream.reset();
    const auto answer = [](void *self, void *data, zip_uint64_t length, zip_source_cmd_t command) -> zip_int64_t {
        return static_cast<PackedBytes *>(self)->serve(data, length, command);
    };
    return zip_source_function(archive, answer, this);
}

qint64 PackedBytes::serve(void *data, quint64 length, int command)
{
    switch (command) {
    case ZIP_SOURCE_SUPPORTS: return ZIP_SOURCE_SUPPORTS_READABLE;
    case ZIP_SOURCE_STAT: {
        zip_stat_t &entry = *static_cast<zip_stat_t *>(data);
        entry.valid = ZIP_STAT_SIZE | ZIP_STAT_COMP_SIZE | ZIP_STAT_COMP_METHOD | ZIP_STAT_CRC;
        entry.size = size;
        entry.comp_size = packedSize;
        entry.comp_method = ZIP_CM_DEFLATE;
        entry.crc = checksum;
        return sizeof entry;
    }
    case ZIP_SOURCE_OPEN:
        nextPiece = 0;
        unread = {};
        return 0;
    case ZIP_SOURCE_READ: {
        while (unread.isEmpty() && nextPiece < pieces.size())
            unread = pieces.at(nextPiece++);
        const qsizetype count = std::min(qsizetype(length), unread.size());
        std::copy_n(unread.data(), count, static_cast<char *>(data));
        unread = unread.sliced(count);
        return count;
    }
    default: return 0; // there is nothing to close or free, and nothing fails
    }
}
