#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// What a condition may ask about a superstar and the player who owns him. Client and server each fill it in.
struct UnlockSubject {
    std::string_view groupID = {};
    int level = 0;
    int gearLevel = 0;
    int rarity = 0;
    int playerLevel = 0;
    /// Only a weapon's effects are asked with a weapon.
    std::optional<int> weaponLevel = {};
};

/// When a move level, a gear slot or a weapon effect opens up, as the tables write it: "SS_comet, level:30, gear:2".
/// The keys are level, gear, rarity, plevel (the player's rank) and wlevel (the weapon's level), each with a minimum;
/// an item without ":" names the only superstar group for which the condition holds.
class UnlockCondition {
public:
    struct Requirement {
        /// In lower case.
        std::string key;
        int minimum = 0;

        bool operator==(const Requirement&) const = default;
    };

    /// An empty text always holds.
    explicit UnlockCondition(std::string_view text = {});

    const std::string& GetData() const { return data; }
    /// In the order of the text.
    const std::vector<Requirement>& GetConditionDict() const { return requirements; }

    bool IsUnlocked(const UnlockSubject& subject) const;
    /// Whether the requirement with that key is met, for the tick beside it in a list. "wlevel" never is.
    bool IsUnlocked(const UnlockSubject& subject, std::string_view key) const;

    /// "Level 30 & Gear tier 2", in the current language. A condition that only names a group gives the wrestler's
    /// name.
    std::string GetConditionText() const;
    /// -1 when no level is required.
    int GetConditionCharacterLevel() const;

private:
    bool IsOfGroup(const UnlockSubject& subject) const;

    std::string data;
    std::optional<std::string> groupID;
    std::vector<Requirement> requirements;
};
