#pragma once

#include "engine/scene/Component.h"

/// Knows how new each of the player's amounts is, so that a late reply does not take back what a push has told since.
class NewestAmounts : public Component {
public:
    /// For the message that is being applied: whether none about this amount was newer.
    static bool IsNews(const std::string& itemId);

private:
    /// By the id of the currency or poster.
    std::map<std::string, int64_t> tokens;
};
