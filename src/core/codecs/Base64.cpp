/*
 * Turns bytes into Base64 and back through OpenSSL. The URL variant is built on top: it swaps two
 * characters and drops or restores the padding.
 */
#include "core/codecs/Base64.h"

#include <openssl/evp.h>

#include <algorithm>

#include "core/util/Strings.h"
#include "engine/base/Log.h"

namespace {

// Three bytes make four characters.
constexpr size_t groupBytes = 3;
constexpr size_t groupCharacters = 4;

int Convert(int (*convert)(unsigned char*, const unsigned char*, int), std::string_view input, std::string& output) {
    return convert(reinterpret_cast<unsigned char*>(output.data()),
                   reinterpret_cast<const unsigned char*>(input.data()), static_cast<int>(input.size()));
}

}  // namespace

std::string Base64::Encode(std::string_view bytes) {
    // Rounds up to whole groups, so 4 bytes give 8 characters. EVP_EncodeBlock also writes a
    // closing zero, which falls on the string's own terminator.
    std::string text((bytes.size() + groupBytes - 1) / groupBytes * groupCharacters, '\0');
    Convert(EVP_EncodeBlock, bytes, text);
    return text;
}

std::string Base64::Decode(std::string_view text) {
    text = Trim(text);
    // Everything from the first "=" on counts as padding, so one in the middle of the text fails
    // the next test.
    const size_t padding = text.size() - std::min(text.find('='), text.size());
    const bool isPaddedWell = padding <= 2 && text.ends_with(std::string(padding, '='));

    std::string bytes(text.size() / groupCharacters * groupBytes, '\0');
    const bool isWhole = text.size() % groupCharacters == 0;
    // EVP_DecodeBlock counts padding as zero bytes, so a good text fills the whole buffer and the
    // surplus is cut off below: "TWE=" gives 3 bytes, then 2.
    if (!isPaddedWell || !isWhole || Convert(EVP_DecodeBlock, text, bytes) != std::ssize(bytes)) {
        Throw("The text is not Base64");
    }
    bytes.resize(bytes.size() - padding);
    return bytes;
}

std::string Base64Url::Encode(std::string_view bytes) {
    std::string text = Base64::Encode(bytes);
    std::erase(text, '=');
    std::ranges::replace(text, '/', '_');
    std::ranges::replace(text, '+', '-');
    return text;
}

std::string Base64Url::Decode(std::string_view text) {
    return Base64::Decode(ToBase64(text));
}

// A text one character longer than whole groups gets three "=", which Decode refuses.
std::string Base64Url::ToBase64(std::string_view text) {
    std::string standard(text);
    while (standard.size() % groupCharacters != 0) standard += '=';
    std::ranges::replace(standard, '_', '/');
    std::ranges::replace(standard, '-', '+');
    return standard;
}
