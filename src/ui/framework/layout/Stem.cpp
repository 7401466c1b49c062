#include "ui/framework/layout/Stem.h"

#include <algorithm>

#include "core/util/Strings.h"

namespace {

constexpr std::string_view fillers =
    "m val value on click clicked pressed tap tapped changed button buttons btn object obj root text label image "
    "toggle";

bool IsAmong(std::string_view word, std::string_view candidates) {
    while (!candidates.empty()) {
        if (TakeFirstWord(candidates, " ") == word) return true;
    }
    return false;
}

/// "SSPreview5" has three words.
bool BeginsWord(std::string_view name, size_t at) {
    if (at == 0 || !std::isalnum(name[at - 1])) return true;
    if (std::isdigit(name[at])) return !std::isdigit(name[at - 1]);
    const bool lowerFollows = at + 1 < name.size() && std::islower(name[at + 1]);
    return std::isupper(name[at]) && (!std::isupper(name[at - 1]) || lowerFollows);
}

std::string_view ToSingular(std::string_view word) {
    return word.ends_with('s') ? word.substr(0, word.size() - 1) : word;
}

}  // namespace

Stem::Stem(std::string_view name) {
    for (size_t at = 0; at < name.size(); ++at) {
        if (!std::isalnum(name[at])) continue;
        if (BeginsWord(name, at)) allWords.emplace_back();
        allWords.back() += static_cast<char>(std::tolower(name[at]));
    }
    std::ranges::remove_copy_if(allWords, std::back_inserter(words),
                                [](std::string_view word) { return IsAmong(word, fillers); });
}

bool Stem::operator==(const Stem& other) const {
    return std::ranges::equal(words, other.words, {}, ToSingular, ToSingular);
}

size_t Stem::CountCommonWords(const Stem& other) const {
    return std::ranges::mismatch(words, other.words, {}, ToSingular, ToSingular).in1 - words.begin();
}

bool Stem::Mentions(std::string_view candidates) const {
    return std::ranges::any_of(allWords, [&](std::string_view word) { return IsAmong(word, candidates); });
}

std::string Stem::ToCaption(std::string_view leftOut) const {
    std::string caption;
    for (const std::string& word : words) {
        if (!IsAmong(word, leftOut)) caption += (caption.empty() ? "" : " ") + word;
    }
    if (caption.empty()) caption = allWords.back();
    caption.front() = static_cast<char>(std::toupper(caption.front()));
    return caption;
}
