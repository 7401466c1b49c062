/*
 * Stores the new language and translator before it tells the labels, so that whatever they ask for
 * in reply comes from the new pair.
 */
#include "engine/text/TextLanguage.h"

#include "engine/scene/LiveComponents.h"
#include "engine/text/Label.h"

void TextLanguage::Set(std::string newCode, Translator newTranslator) {
    code = std::move(newCode);
    translator = std::move(newTranslator);
    for (const Ref<Label>& label : FindAll<Label>()) label->OnLanguageChanged();
}

std::string TextLanguage::Translate(const std::string& text) const {
    constexpr const char* blanks = " \t\r\n";
    const size_t begin = text.find_first_not_of(blanks);
    // Blank text must be ruled out before `compare`, which throws on a start of `npos`.
    if (!translator || begin == text.npos || text.compare(begin, 2, "!!") != 0) return text;
    return translator(text.substr(begin, text.find_last_not_of(blanks) + 1 - begin));
}
