/*
 * Signs a text with a shared key through OpenSSL and compares two signatures.
 */
#include "core/codecs/Hmac.h"

#include <openssl/crypto.h>
#include <openssl/hmac.h>

#include "core/codecs/Base64.h"

std::string Hmac::Sign(std::string_view text, std::string_view key) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), reinterpret_cast<const unsigned char*>(text.data()),
         text.size(), digest, &size);
    return Base64::Encode({reinterpret_cast<const char*>(digest), size});
}

bool Hmac::AreEqual(std::string_view a, std::string_view b) {
    // CRYPTO_memcmp reads the same number of bytes from both, so unequal lengths must be turned
    // away first.
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}
