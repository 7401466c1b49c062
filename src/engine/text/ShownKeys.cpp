/*
 * Collects labels whose text may have changed and, when asked to report, logs the untranslated
 * keys they show, each key once.
 */
#include "engine/text/ShownKeys.h"

#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "engine/text/Label.h"
#include "engine/text/TextLanguage.h"

std::string_view ShownKeys::FindKey(std::string_view text) {
    constexpr std::string_view mark = "!!";
    constexpr std::string_view keyLetters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789_";
    // Going on by one character finds the key in "!!!A", where the first mark has no letters after
    // it.
    for (size_t at = text.find(mark); at != text.npos; at = text.find(mark, at + 1)) {
        // In "Wow!!Great" the marks end a word and begin no key.
        const bool followsWord = at > 0 && keyLetters.find(text[at - 1]) != keyLetters.npos;
        const std::string_view key = text.substr(at, text.find_first_not_of(keyLetters, at + mark.size()) - at);
        if (!followsWord && key != mark) return key;
    }
    return {};
}

void ShownKeys::Watch(Label& label) {
    if (label.IsActiveAndEnabled()) watched.push_back(label);
}

// A label without rich text shows what a player wrote, and a world without a translator has no texts at all.
void ShownKeys::Report() {
    for (const Ref<Label> label : watched) {
        if (!label || !label->IsActiveAndEnabled() || !label->IsRichText()) continue;
        const std::string_view key = FindKey(label->GetText());
        // Recording the key comes last, so one that was passed over for want of a translator can
        // still be reported later.
        if (key.empty() || !WorldService<TextLanguage>().HasTranslator() || !reported.emplace(key).second) continue;
        Log::Error("{} shows the key {}, which is not translated", label->GetObject().GetPath(), key);
    }
    watched.clear();
}
