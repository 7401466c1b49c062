#pragma once

#include <string_view>

#include "engine/scene/Component.h"

/// A reply and a push may overtake each other. This knows how new the last message about each subject was, so that a
/// late one does not take back what has been told since.
class FreshNews : public Component {
public:
    /// For the message that is being applied: whether none about this subject was newer. A subject is the id of a
    /// currency or poster, or the type of a message that tells a whole state.
    static bool IsFresh(std::string_view subject);

private:
    std::map<std::string, int64_t, std::less<>> tokens;
};
