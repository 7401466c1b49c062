#include "engine/files/Gzip.h"

#define ZLIB_CONST
#include <zlib.h>

#include <array>
#include <optional>

#include "engine/base/Log.h"

namespace {

constexpr int gzipWindowBits = MAX_WBITS + 16;
constexpr int defaultMemoryLevel = 8;

/// Sends all of `input` through an open stream and closes it. None when the stream did not reach its end.
std::optional<std::string> Pump(z_stream& stream, std::string_view input, int (*step)(z_stream*, int), int flush,
                                int (*close)(z_stream*), size_t mostBytes) {
    stream.next_in = reinterpret_cast<const Bytef*>(input.data());
    stream.avail_in = static_cast<uInt>(input.size());
    std::string output;
    std::array<char, 16 * 1024> chunk;
    int status = Z_OK;
    while (status == Z_OK && output.size() <= mostBytes) {
        stream.next_out = reinterpret_cast<Bytef*>(chunk.data());
        stream.avail_out = chunk.size();
        status = step(&stream, flush);
        output.append(chunk.data(), chunk.size() - stream.avail_out);
    }
    close(&stream);
    if (output.size() > mostBytes) Throw("The gzip stream holds more than {} bytes", mostBytes);
    if (status != Z_STREAM_END) return std::nullopt;
    return output;
}

}  // namespace

std::string Zip(std::string_view bytes) {
    z_stream stream{};
    deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, gzipWindowBits, defaultMemoryLevel, Z_DEFAULT_STRATEGY);
    return Pump(stream, bytes, deflate, Z_FINISH, deflateEnd, SIZE_MAX).value();
}

std::string Unzip(std::string_view gzip, size_t mostBytes) {
    z_stream stream{};
    inflateInit2(&stream, gzipWindowBits);
    std::optional<std::string> bytes = Pump(stream, gzip, inflate, Z_NO_FLUSH, inflateEnd, mostBytes);
    if (!bytes) Throw("The gzip stream is broken or cut short");
    return std::move(*bytes);
}
