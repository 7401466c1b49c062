#pragma once

#include <string>
#include <string_view>

#include "core/text/LanguageCode.h"

/// The texts of one language, by key. Until `Load` is called they are those of the default language. The game
/// switches through `Language`; the server and the rules' tests never switch.
class CurrentTexts {
public:
    /// `listener` is called after each load from now on.
    static void SetListener(void (*listener)());

    static LanguageCode GetLanguage();
    static void Load(LanguageCode language);
    /// Null for a key without a text. The result is good until the next load.
    static const std::string* Find(std::string_view key);
};
