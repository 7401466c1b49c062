#pragma once

#include <memory>

#include "battle/IBattle.h"
#include "core/Singleton.h"
#include "core/util/PlayerType.h"
#include "engine/base/Event.h"
#include "ui/framework/popups/PopupNeighbours.h"

class FightDirector;
class FightShow;
struct EndRecord;

/// Leads the pending fight, which the server has accepted, from its loading to its report, and is gone with the fight
/// scene. The rules are its `FightDirector` and the picture is its `FightShow`; this connects them to the profile, the
/// server and the popups. See docs/fights.md.
class FightController : public Singleton<FightController>, public IBattle, public IBattlePause {
public:
    /// Raised for each fight once it is made and before it starts. A lesson sets it up here.
    static Event<FightDirector&>& OnFightMade();

    void Describe(Fields& f) override;
    void OnFirstFrame() override;
    void OnFrame() override;

    /// Null until the fight has been made.
    const std::shared_ptr<FightDirector>& GetFight() const { return director; }
    /// The first wrestlers have arrived in the ring.
    bool HasBegun() const;
    /// Ends the fight as lost, with the whole team knocked out.
    void GiveUp();

    std::string GetCurrentWrestlerName() const override;
    Usefulness IsUsefulInBattle(const ConsumableData& consumable) const override;
    bool IsPauseMenuOpen() const override;
    /// Opens the pause menu, unless the fight is decided or another popup is open.
    void OnClickSettingsButton() override;

private:
    Routine Lead();
    bool SetUp();
    void ShowDeployPopup(PlayerType side);
    void OnRevivalOffered();
    Routine OfferRevival();
    void OnDecided(const EndRecord&);
    void ClosePopups();
    void Report() const;

    Ref<FightShow> show;

    /// It is null until the fight has been set up.
    std::shared_ptr<FightDirector> director;
    bool isDecided = false;
};
