#pragma once

#include <unicode/uversion.h>

#include "core/tables/DataManager.h"

U_NAMESPACE_BEGIN
class RegexPattern;
U_NAMESPACE_END

class FoldedText;

/// One bad word or phrase. It is found inside longer words too, with any amount of white space between a phrase's
/// words, and also where letter case, accents, wide letters or invisible characters disguise it.
class ProfanityFilterData : public LoadableData {
public:
    std::string badWord;

    void Populate(const JsonObject& row) override;
    bool IsFoundIn(const FoldedText& text) const;
    /// Turns each whole word that holds it into as many asterisks.
    void Mask(FoldedText& text) const;

private:
    std::shared_ptr<const icu::RegexPattern> pattern;
};

/// Checks the names that players type, and masks bad words in their messages.
class ProfanityFilterDataManager : public DataManager<ProfanityFilterDataManager, ProfanityFilterData> {
public:
    ProfanityFilterDataManager() : DataManager("db_Profanity.json") {}

    bool ContainsProfanity(std::string_view text) const { return !GetProfanityWord(text).empty(); }
    /// The first bad word of the table that `text` holds, or an empty text.
    std::string GetProfanityWord(std::string_view text) const;
    std::string ReplaceProfanity(std::string_view text) const;
};
