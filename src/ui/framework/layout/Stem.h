#pragma once

#include <string>
#include <string_view>
#include <vector>

/// The words of a name that say what it is about, in lower case: `buttonBuyObject`, `buyText` and `OnClickBuy` all
/// have the stem "buy". The automatic layout puts together what has the same stem.
class Stem {
public:
    explicit Stem(std::string_view name);

    /// The plural counts as the singular, so that `OnClickSlot` meets `slots`.
    bool operator==(const Stem& other) const;
    size_t GetSize() const { return words.size(); }
    /// How many words both begin with.
    size_t CountCommonWords(const Stem& other) const;
    /// Whether the whole name has one of these words, which stand apart by spaces.
    bool Mentions(std::string_view candidates) const;
    /// "Buy pack", without the given words.
    std::string ToCaption(std::string_view leftOut = {}) const;

private:
    std::vector<std::string> allWords;
    std::vector<std::string> words;
};
