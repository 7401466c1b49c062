#pragma once

#include "engine/base/Event.h"
#include "engine/routines/Routine.h"
#include "modes/events/rules/MissionInfo.h"
#include "net/features/GameFeature.h"

class GrabBagData;
struct MissionBoardMessage;

/// Keeps the player's odd jobs and the grab bag that they fill, as the server last told them.
class MissionManager : public GameFeature {
public:
    /// Raised when the jobs have changed.
    Event<> OnRewardUpdate;

    static Ref<MissionManager> Instance() { return GameFeatureManager::Find<MissionManager>(); }

    std::string_view GetFeatureId() const override { return "missions"; }

    /// A server without odd jobs has none.
    const std::vector<MissionInfo>& GetMissions() const { return missions; }
    /// Null as long as there are no missions.
    const GrabBagData* GetBag() const { return bag; }
    /// The player has filled a bag and not opened it.
    bool CanClaimBag() const;
    /// The missions that have been paid towards the bag.
    int GetProgress() const;
    int CountClaimable() const;

    void ParseBoard(const MissionBoardMessage& board);
    /// Has a mission paid, and shows its rewards, which start at `source`.
    void Claim(const MissionInfo& mission, Ref<SceneObject> source);
    /// Opens the popup of the bag, where a full one is opened.
    void ShowBag();

private:
    std::vector<MissionInfo> missions;
    const GrabBagData* bag = nullptr;
    int progress = 0;
};
