#include "modes/pve/screens/map/PVEQuestInfoTileScript.h"

#include "core/text/FillText.h"
#include "core/time/ServerClock.h"
#include "engine/base/WhenDone.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/ornaments/Stars.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Plate.h"
#include "inventory/tiles/ItemTileScript.h"
#include "modes/lineup/PreMatch.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/QuestScreens.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pve/tiles/OpponentCards.h"
#include "profile/SamplePlayer.h"
#include "store/PurchasePrompt.h"
#include "ui/framework/screens/Screens.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/Countdown.h"
#include "ui/parts/PricePlate.h"

namespace {

constexpr int starsOfQuest = 3;
constexpr float earnedPrizeAlpha = 0.5f;

std::string DescribeMatchType(const QuestData& quest) {
    const XvYMatchType type = quest.GetXvYMatchType();
    const size_t waves = type.opponentWaveSizes.size();
    return FillText(waves > 1 ? "!!MAP_MATCH_WAVES" : "!!MAP_MATCH_TYPE",
                    {quest.PlayerTeamSize, type.getOpponentWaveSize(0), waves});
}

void FillSample(PVEQuestInfoTileScript& tile) {
    MakeSamplePlayer();
    tile.Init(*QuestDataManager::GetDataWithDifficulty("Q_Book_2_B_004", 0), MapProgression::Unlocked);
}

}  // namespace

SCREEN("frontEnd_event_info", PVEQuestInfoTileScript, FillSample);

void PVEQuestInfoTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, panel, matchName, matchType, note, nodeStars, opponents, guaranteedSlot, earnedIcon, guaranteedFade,
           guaranteedReward, lootSlots, lootTiles, timer, lootButton, ButtonGo, goFrame, unlockButton, showTween,
           changeTween);
    ACTIONS(f, OnClickGo, SayWhyLocked, OnClickShowRewards, OnClickUnlockNode);
}

void PVEQuestInfoTileScript::Init(const QuestData& quest, MapProgression state) {
    if (Quest != &quest) (Quest ? changeTween : showTween)->Play();
    Quest = &quest;
    progression = state;

    matchName->SetText(QuestScreens::GetMatchName(quest));
    matchType->SetText(DescribeMatchType(quest));
    opponents->Show(QuestScreens::GetOpponents(quest));
    ShowRewards();
    ShowStars();
    UpdateGoButton();
    RefreshLimitDisplay();
}

void PVEQuestInfoTileScript::CloseEventInfo() {
    Quest = nullptr;
    panel->SetActive(false);
}

void PVEQuestInfoTileScript::ShowRewards() {
    const std::optional<RewardEntry> prize = QuestScreens::GetGuaranteedReward(*Quest);
    const bool isEarned = progression == MapProgression::Completed;
    guaranteedSlot->SetActive(prize.has_value());
    if (prize) guaranteedReward->Populate(*prize, ItemNumberOrientation::Overlapping);
    earnedIcon->SetActive(isEarned);
    guaranteedFade->SetAlpha(isEarned ? earnedPrizeAlpha : 1);

    const std::vector<RewardEntry> loot = QuestScreens::GetTopLoot(*Quest);
    for (size_t slot = 0; slot < lootSlots.size(); ++slot) {
        lootSlots[slot]->SetActive(slot < loot.size());
        if (slot < loot.size()) lootTiles[slot]->Populate(loot[slot], ItemNumberOrientation::Overlapping);
    }
}

// A league that starts afresh each time that it opens remembers the best stars ever.
void PVEQuestInfoTileScript::ShowStars() {
    const GRPVEProgressionData& progress = Campaign::Progress();
    const int stars = std::max(progress.GetQuestStarCount(Quest->Difficulty, Quest),
                               progress.MapNodePersistentStatus.GetQuestStarCount(Quest->Difficulty, Quest));
    nodeStars->SetStars(std::clamp(stars, 0, starsOfQuest), starsOfQuest);
    SimAvailable = Campaign::CanSkip(*Quest);
    lootButton->GetComponentInChildren<Plate>()->SetCaption(SimAvailable ? "!!SIM_LOOT_AND_SIM" : "!!MAP_LOOT");
}

void PVEQuestInfoTileScript::UpdateGoButton() {
    const bool canFight = progression == MapProgression::Unlocked || progression == MapProgression::Completed;
    ButtonGo->SetInteractable(progression != MapProgression::Locked);
    ButtonGo->GetComponentInChildren<Plate>()->SetStyle(canFight ? "gold" : "teal");
    for (const Ref<Graphic> showLight : goFrame->GetObject().GetComponents<Graphic>()) showLight->SetEnabled(canFight);
}

void PVEQuestInfoTileScript::RefreshLimitDisplay() {
    const auto limit = Campaign::Progress().GetLimitedPlayInfo(Quest->Difficulty, Quest);
    const bool isExhausted = limit && limit->remaining < 1;
    goFrame->GetObject().SetActive(!isExhausted);
    unlockButton->GetObject().SetActive(isExhausted);
    if (isExhausted) unlockButton->SetPrice("HardCurrency", Quest->RefreshCost);

    if (limit && limit->remaining < Quest->ReplayLimit) {
        note->SetText(FillText(isExhausted ? "!!PVE_BATTLE_LOCKED" : "!!PVE_PLAYS_COUNT", {limit->remaining}));
    } else if (const std::string requirements = PreMatch::DescribeRequirements(*Quest); !requirements.empty()) {
        note->SetText(requirements);
    } else if (Quest->League->IsFightCard) {
        note->SetTemplateText("!!FC_MATCH_NOTE");
    } else {
        note->SetTemplateText(SimAvailable ? "!!SIM_AVAILABLE" : "!!SIM_NOT_AVAILABLE");
    }

    // The progress gives all plays back by itself at that time, so nothing has to be asked of the server.
    const bool hasTimer = limit && limit->refreshTime > 0;
    timer->GetObject().SetActive(hasTimer);
    if (hasTimer)
        timer->Start(QZUtils::EpochToDateTime(limit->refreshTime),
                     {this, &PVEQuestInfoTileScript::RefreshLimitDisplay});
}

void PVEQuestInfoTileScript::OnClickGo() {
    const bool canGo = Quest && progression != MapProgression::Locked && goFrame->GetObject().IsActiveSelf();
    if (!canGo || !UIManager::Instance()->IsScreenTransitionIdle()) return;
    if (!Quest->League->IsActive()) return Screens::Refuse("!!MAP_LEAGUE_CLOSED");
    QuestScreens::OpenPreMatch(*Quest);
}

void PVEQuestInfoTileScript::SayWhyLocked() {
    Screens::Refuse("!!MAP_QUEST_LOCKED");
}

void PVEQuestInfoTileScript::OnClickShowRewards() {
    QuestScreens::OpenLootInfo(*Quest, SimAvailable ? LootInfoMode::SIM_AVAILABLE : LootInfoMode::SIM_NOT_AVAILABLE);
}

void PVEQuestInfoTileScript::OnClickUnlockNode() {
    const Callback<> showLimit(this, [this] {
        if (Quest) RefreshLimitDisplay();
    });
    ProcessClickUnlockNode(*Quest, showLimit);
}

void PVEQuestInfoTileScript::ProcessClickUnlockNode(const QuestData& quest, Callback<> onRefreshed) {
    const auto refresh = [&quest, onRefreshed] { Campaign::RefreshPVELimitByHC(quest, WhenDone(onRefreshed)); };
    const PurchasePrompt prompt{.title = "!!MAP_PLAY_NOW",
                                .question = "!!PVE_UNLOCK_NODE_CONFIRM",
                                .cost = quest.RefreshCost,
                                .actionText = "!!CURRENCY_CASH_ACCESS_LOOT",
                                .analytics = {ProposalLocationType::loot, "loot"}};
    prompt.Show(refresh);
}
