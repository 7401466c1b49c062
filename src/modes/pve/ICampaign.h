#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/Neighbour.h"
#include "engine/base/Completion.h"
#include "modes/pve/rules/LeagueDifficulties.h"

class SceneObject;

/// The campaign: its quests and leagues, and how far the player has got in them.
class ICampaign {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    // These load and describe the player's progress.

    struct RemainingQuests {
        int main = 0;
        int side = 0;
    };

    /// A step of the load chain.
    virtual void LoadProgress(Completion loaded) { loaded.Done(); }
    virtual RemainingQuests GetRemainingQuestsData() const { return {}; }
    /// The number of new leagues in that line.
    virtual int GetUpdateValue(QuestLineEnum) const { return 0; }
    virtual bool HasUnlockFlag(std::string_view /*flag*/) const { return false; }
    /// At the player's difficulty. It is empty for an unknown quest, and for one without a league.
    virtual std::string FindLeagueOfQuest(std::string_view /*questId*/) const { return {}; }

    // Scenes ask for these while they load.

    /// A package that a scene needs as soon as it opens.
    struct Package {
        /// The id of what it shows.
        std::string id;
        std::string bundleName;
    };

    /// The map of the player's furthest league; none if that is loaded already.
    virtual std::optional<Package> GetFurthestMapPackage() const { return {}; }
    /// The background of the pending battle's quest.
    virtual std::optional<Package> GetBattleBackgroundPackage() const { return {}; }

    // A quest's fight calls these, from its start to its result.

    /// Both are text keys.
    struct QuestNames {
        std::string levelName;
        std::string bookName;
    };

    /// That of the pending battle's quest; none without a quest.
    virtual std::optional<int> GetActiveQuestTeamSize() const { return {}; }
    /// Whether there is a pending quest, and its current wave sets one wrestler against one.
    virtual bool IsActiveQuestOneOnOne() const { return false; }
    /// Counts the quest as attempted at the player's difficulty, and takes the "new" marks off it and its league.
    virtual void OnQuestStarted(std::string_view /*questId*/) {}
    virtual QuestNames GetQuestNames(std::string_view /*questId*/) const { return {}; }
    /// Records a won quest at the player's difficulty. Unless it was a fight card's, the map celebrates it.
    virtual void ProcessUnlocks(std::string_view /*questId*/, int /*stars*/, bool /*isFightCard*/) {}
    virtual void SetRatingRequestTrigger(bool /*hasWon*/) {}

    // These lead to the campaign's screens.

    /// Opens the popup that says where an item is found. It has a tab for each of `relatedIds`.
    virtual void OpenFindPopup(std::string_view /*itemId*/, const std::vector<std::string>& /*relatedIds*/) {}
    /// Puts links to the places where an item is found below `parent`.
    virtual void ListPlacesToFind(std::string_view /*itemId*/, SceneObject& /*parent*/) {}
    /// Pops all screens above the one on which a league is chosen.
    virtual void ReturnToModeSelect() {}

    // The first-time flow stages its quests with these, all at the normal difficulty.

    /// What a quest always gives.
    struct QuestReward {
        std::string itemId;
        int amount = 0;
        int rankXP = 0;
    };

    virtual QuestReward GetQuestReward(std::string_view /*questId*/) const { return {}; }
    /// The result is a number of stars, or -1 for a quest that is only unlocked.
    virtual void AddQuestToCompList(std::string_view /*questId*/, int /*result*/) {}
    virtual void AddUnlockedLeague(std::string_view /*leagueId*/) {}
    /// Makes it the pending battle's quest, with its opponents.
    virtual void StageQuest(std::string_view /*questId*/) {}
    virtual void SetNextQuest(std::string_view /*questId*/) {}
};
