#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Ref.h"

class Label;

/// Logs an error for each text key that a label shows untranslated. Looking a key up never complains, because rules
/// probe for keys and the server has no use for texts. There is one of these in each world.
class ShownKeys {
public:
    /// Returns the first word that looks like a key, such as "!!RANK_UP", or an empty text.
    static std::string_view FindKey(std::string_view text);

    /// A label calls this when its text may have changed, or when it is switched on.
    void Watch(Label& label);
    /// Runs at the end of a frame, because code may replace a template's text before anybody has seen it.
    void Report();

private:
    std::vector<Ref<Label>> watched;
    std::set<std::string, std::less<>> reported;
};
