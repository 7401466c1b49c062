/*
 * Masks a text and then writes it as Base64, or takes these steps in reverse.
 */
#include "core/codecs/XorCrypto.h"

#include "core/codecs/Base64.h"
#include "engine/base/Log.h"

XorCrypto::XorCrypto(std::string mask) : mask(std::move(mask)) {
    // The parameter has been moved from, so the member is tested. An empty mask would make `Xor`
    // divide by zero.
    if (this->mask.empty()) Throw("The mask is empty");
}

std::string XorCrypto::Xor(std::string bytes) const {
    for (size_t i = 0; i < bytes.size(); ++i) bytes[i] ^= mask[i % mask.size()];
    return bytes;
}

std::string XorCrypto::Encrypt(std::string text) const {
    return Base64::Encode(Xor(std::move(text)));
}

std::string XorCrypto::Decrypt(std::string_view base64) const {
    return Xor(Base64::Decode(base64));
}
