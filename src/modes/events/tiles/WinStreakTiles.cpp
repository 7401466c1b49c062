#include "modes/events/tiles/WinStreakTiles.h"

#include "core/text/FillText.h"
#include "core/time/ServerClock.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolderDW.h"
#include "modes/events/WinStreakManager.h"
#include "profile/SamplePlayer.h"
#include "resources/loading/ShowPicture.h"
#include "ui/framework/overlays/UIToolTipController.h"
#include "ui/framework/screens/UITemplates.h"

COMPONENT(WinStreakBoosts);

namespace {

/// A boost may leave a line's direction or a gem's colour to chance.
std::optional<GemType> FindGem(std::string_view boostId) {
    if (boostId == "Power_ClearLine") return GemType::Power_ClearHorizontal;
    return boostId == "Power_ClearColor" ? GemType::Power_ClearGreen : ParseEnum<GemType>(boostId);
}

/// Tells what the badge on the golden button is good for.
class WinStreakTip : public Component, public UIToolTipScreen {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, boosts);
    }
    void Populate(const ScreenInfo& info) override { boosts->Show(*info.Get<const WinStreakLevelsData*>("tier")); }

private:
    Ref<WinStreakBoosts> boosts;
};

const WinStreakLevelsData* GetSampleTier() {
    MakeSampleStreak();
    const Ref<WinStreakManager> streaks = WinStreakManager::Instance();
    return streaks->GetRunningEvent()->GetTier(streaks->GetRunningWinStreakLevel());
}

void FillTileSample(WinStreakPopupTile& tile) {
    tile.Populate(*GetSampleTier(), 4, true);
}

void FillTipSample(WinStreakTip& tip) {
    tip.Populate(ScreenInfo().Add("tier", GetSampleTier()));
}

}  // namespace

SCREEN("frontEnd_win_streak_tile", WinStreakPopupTile, FillTileSample);
SCREEN("frontEnd_win_streak_tip", WinStreakTip, FillTipSample);

void WinStreakBoosts::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, boostIcon, plusIcon);
}

void WinStreakBoosts::Show(const WinStreakLevelsData& tier) {
    GetObject().DestroyChildren();
    // The signs between more than three leave no room for the number of wins.
    bool needsSign = false;
    for (const WinStreakLevelsData::TierBoostData& boost : tier.TierBoostDatas) {
        const std::optional<GemType> gem = FindGem(boost.BoostID);
        if (!gem) continue;
        if (std::exchange(needsSign, tier.TierBoostDatas.size() < 4)) plusIcon.Instantiate(GetObject());
        const Ref<Image> icon = boostIcon.Instantiate(GetObject());
        icon->SetSprite(SharedSpritesHolderDW::Instance()->GetIconGemSprite(*gem));
        icon->GetComponentInChildren<Label>()->SetText(fmt::format("x{}", boost.BoostsCount));
    }
}

void WinStreakPopupTile::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, LevelIcon, WinsToLevelTextArea, SelectedState, boosts);
}

void WinStreakPopupTile::Populate(const WinStreakLevelsData& streakLevel, int winsToGetStreak, bool isCurrentLevel) {
    ShowPicture(streakLevel.TierIcon, LevelIcon);
    WinsToLevelTextArea->SetText(
        FillText(winsToGetStreak == 1 ? "!!WINSTREAK_WIN" : "!!WINSTREAK_WINS", {winsToGetStreak}));
    SelectedState->SetActive(isCurrentLevel);
    boosts->Show(streakLevel);
}

void MakeSampleStreak() {
    MakeSamplePlayer();
    GameFeatureManager::Instance()->Initialize();
    const WinStreakEventsData* event = WinStreakEventsDataManager::Instance().GetData(0);
    WinStreakManager::Instance()->LoadWinStreak(
        {{"current_streak_event_id", event->ID},
         {"current_streak", "4"},
         {"curr_window_end", std::to_string(QZUtils::EpochTime() + 2 * 24 * 60 * 60 + 5 * 60 * 60)}});
}
