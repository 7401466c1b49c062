/*
 * Hashes bytes with OpenSSL and writes the digest as text.
 */
#include "core/codecs/Md5.h"

#include <fmt/format.h>
#include <openssl/evp.h>
#include <openssl/md5.h>

#include <array>

#include "engine/base/Log.h"

std::string Md5Sum(std::string_view bytes) {
    std::array<unsigned char, MD5_DIGEST_LENGTH> digest;
    if (!EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_md5(), nullptr))
        Throw("MD5 is not available");
    // Each byte is padded to two digits: 10 gives "0a", not "a".
    return fmt::format("{:02x}", fmt::join(digest, ""));
}
