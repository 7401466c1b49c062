/*
 * Turns keys and numbers into the wording of the current language, which CurrentTexts holds. Every
 * key lookup ends in the Get that takes a fallback, and numbers choose their separator and ordinal
 * suffix by language code.
 */
#include "core/text/QelLocalization.h"

#include "core/json/FieldReaders.h"
#include "core/text/CurrentTexts.h"
#include "core/text/TextFormat.h"

namespace {

using enum LanguageCode;

char GetGroupSeparator(LanguageCode language) {
    switch (language) {
    case DE:
    case ES:
    case IT:
    case NL:
    case PT:
    case RU: return '.';
    case FR: return ' ';
    default: return ',';
    }
}

const char* GetEnglishOrdinalSuffix(int number) {
    const int lastTwoDigits = std::abs(number % 100);
    // The teens take "th" whatever their last digit is: 112 leaves 12, and 12 / 10 is 1. Without
    // this line it would become "112nd".
    if (lastTwoDigits / 10 == 1) return "th";
    switch (lastTwoDigits % 10) {
    case 1: return "st";
    case 2: return "nd";
    case 3: return "rd";
    default: return "th";
    }
}

const char* GetOrdinalSuffix(LanguageCode language, int number) {
    switch (language) {
    case DE: return ".";
    case EN:
    case NL:
    case RU: return GetEnglishOrdinalSuffix(number);
    case ES:
    case IT:
    case PT: return "º";
    case FR: return number == 1 ? "er" : "e";
    default: return "";
    }
}

}  // namespace

std::string QelLocalization::Get(std::string_view key) {
    return Get(key, key);
}

std::string QelLocalization::Get(std::string_view key, std::string_view fallback) {
    const std::string* text = CurrentTexts::Find(key);
    // A text that equals its own key counts as missing, so the fallback is used.
    return text && *text != key ? *text : std::string(fallback);
}

std::string QelLocalization::GetFormattedNumber(int64_t number) {
    return EngineUtils::GroupDigits(number, GetGroupSeparator(CurrentTexts::GetLanguage()));
}

std::string QelLocalization::GetOrdinalNumber(int number) {
    // The suffix is chosen from the plain number, not from the grouped text: 1022 becomes
    // "1,022nd" in English.
    return GetFormattedNumber(number) + GetOrdinalSuffix(CurrentTexts::GetLanguage(), number);
}

const std::string& QelLocalizedString::GetLocalized() const {
    // The reference returned below points into this object, so it must not outlive it.
    if (!localized) localized = QelLocalization::Get(key);
    return *localized;
}

std::string QZUtils::LoadLocalizedString(const JsonObject& object, std::string_view key) {
    return QelLocalization::Get(LoadString(object, key));
}

// The fallback is looked up as well, so it may be a key itself.
std::string QZUtils::LoadLocalizedString(const JsonObject& object, std::string_view key, std::string_view fallback) {
    return QelLocalization::Get(LoadString(object, key, fallback));
}
