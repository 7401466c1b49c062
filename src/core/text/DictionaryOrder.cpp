/*
 * Builds collation sort keys under the root locale, whatever language the game shows.
 */
#include "core/text/DictionaryOrder.h"

#include <unicode/coll.h>

#include <memory>

std::string GetDictionaryKey(std::string_view text) {
    UErrorCode status = U_ZERO_ERROR;
    static const std::unique_ptr<icu::Collator> collator(icu::Collator::createInstance(icu::Locale::getRoot(), status));
    const icu::UnicodeString word = icu::UnicodeString::fromUTF8(text);
    // This call only measures. The size includes the key's closing zero byte, which stays in the
    // result.
    std::string key(collator->getSortKey(word, nullptr, 0), '\0');
    collator->getSortKey(word, reinterpret_cast<uint8_t*>(key.data()), static_cast<int>(key.size()));
    return key;
}
