#pragma once

#include <string>
#include <string_view>
#include <vector>

class TutorialProgress;
class TutorialState;

/// What starts a lesson by itself: the places and conditions that its first row names. "[PlayerLevel:2][Repeat:1]"
/// starts it at level 2, and once more another day; "[Menu:frontEnd_store,battle]" replaces the row's location.
class TutorialModuleData {
public:
    struct TriggerCondition {
        /// The name under which the condition is registered.
        std::string name;
        /// What stands behind the name.
        std::string arguments;

        static std::vector<TriggerCondition> Parse(std::string_view text);
        /// An unknown condition never holds.
        bool Holds() const;
    };
    static constexpr int unlimited = -1;

    explicit TutorialModuleData(const TutorialState& state);

    const TutorialState& GetState() const { return *state; }
    bool IsAt(std::string_view location) const;
    /// All conditions hold; they are asked in order up to the first that does not.
    bool CheckTrigger() const { return CheckTrigger(Conditions); }
    static bool CheckTrigger(const std::vector<TriggerCondition>& conditions);
    /// The lesson is no longer of use to the player.
    bool IsObsolete() const { return !DependencyConditions.empty() && CheckTrigger(DependencyConditions); }

    /// The lesson will not come again once it is complete.
    bool IsRepeatDone(const TutorialProgress& progress) const;
    /// The player has had the lesson once more.
    void IncrementRepeat(TutorialProgress& progress) const;

    std::vector<std::string> Locations;
    std::vector<TriggerCondition> Conditions;
    /// The ids of the lessons that this one makes obsolete.
    std::vector<std::string> Dependencies;
    std::vector<TriggerCondition> DependencyConditions;
    /// How often the lesson comes again.
    int Repeat = 0;

private:
    std::string GetKey() const;

    const TutorialState* state;
};
