/*
 * Fills the "frontEnd_event" screen in two steps. ShowFight sets what depends on the quest alone:
 * the arena, the title, the prizes and the number of blades in both rows. ShowLineups then puts
 * the wrestlers of both sides on those blades, picks the two leads for the face-off and may start
 * a lesson. Both steps read the quest and its rules from QuestPrepScreen, so these have to be
 * staged first.
 */
#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/tiles/ItemTileScript.h"
#include "modes/lineup/PreMatch.h"
#include "modes/lineup/tiles/FaceOff.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/QuestScreens.h"
#include "modes/pve/screens/prematch/QuestPrepScreen.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pve/tiles/DifficultyStrip.h"
#include "roster/tiles/cards/LineupRow.h"
#include "superstars/HealingManager.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

constexpr float earnedAlpha = 0.5f;

/// The screen before a quest: the two leads face to face, both line-ups as cards, the prizes and the consumables.
class PVEPrepScreenController : public QuestPrepScreen {
public:
    void Describe(Fields& f) override {
        QuestPrepScreen::Describe(f);
        FIELDS(f, faceOff, strip, playerRow, opponentRow, opponentTitle);
        FIELDS(f, Label_Reward, oneTimeSlot, oneTimeFade, oneTimeTile, earnedCheck, lootSlots, lootTiles);
        ACTIONS(f, OnClickShowRewards);
    }

    // The row gets the first chance to use the tap: the screen is left only when CloseSSInfo
    // returns false.
    void Back() override {
        if (!playerRow->CloseSSInfo()) QuestPrepScreen::Back();
    }

private:
    void ShowFight() override {
        faceOff->ShowArena(Quest->BattleBG);
        strip->ShowQuest(*Quest);
        const size_t waves = Quest->GetWaves().size();
        // The title depends on the number of waves, which is also passed to the text: two waves
        // give the first-wave title with a 2.
        opponentTitle->SetText(FillText(waves > 1 ? "!!PRE_MATCH_FIRST_WAVE" : "!!PRE_MATCH_OPPONENTS", {waves}));
        // The player's row has a blade for each place the rules allow, filled or not, while the
        // opponents' row has one for each opponent.
        playerRow->CreateBlades(rules.teamSize);
        opponentRow->CreateBlades(GetOpponents().size());
        ShowRewards();
    }

    int GetStars() const { return Campaign::Progress().GetQuestStarCount(Quest->Difficulty, Quest); }

    void ShowRewards() {
        Label_Reward->SetTemplateText(rules.mode == MatchMode::FC ? "!!FC_REWARD" : "!!PRE_MATCH_PRIZES");
        const std::optional<RewardEntry> prize = QuestScreens::GetGuaranteedReward(*Quest);
        oneTimeSlot->SetActive(prize.has_value());
        if (prize) oneTimeTile->Populate(*prize, ItemNumberOrientation::Overlapping);
        // One star at the quest's own difficulty is enough to count the one-time prize as earned,
        // which ticks and fades it.
        earnedCheck->SetActive(GetStars() > 0);
        oneTimeFade->SetAlpha(GetStars() > 0 ? earnedAlpha : 1);

        const std::vector<RewardEntry> loot = QuestScreens::GetTopLoot(*Quest);
        // The loop runs over the slots, not the loot. With four slots and two prizes, slots 0 and
        // 1 are filled and 2 and 3 hidden; prizes beyond the last slot are not shown. Each slot
        // needs a tile at the same index.
        for (size_t slot = 0; slot < lootSlots.size(); ++slot) {
            lootSlots[slot]->SetActive(slot < loot.size());
            if (slot < loot.size()) lootTiles[slot]->Populate(loot[slot], ItemNumberOrientation::Overlapping);
        }
    }

    void ShowLineups() override {
        const std::vector<WrestlerPtr> opponents = GetOpponents();
        playerRow->Show(GetTeam(), opponents);
        opponentRow->Show(opponents, GetTeam());
        // Places may be empty, so the lead is the first member present: for a team of null, A, B
        // it is A. An empty team gives the face-off a null lead.
        const auto lead = std::ranges::find_if(GetTeam(), [](const WrestlerPtr& member) { return member != nullptr; });
        faceOff->Show(lead != GetTeam().end() ? *lead : nullptr, opponents.empty() ? nullptr : opponents.front());
        StartTutorials();
    }

    void StartTutorials() const {
        ITutorial& tutorial = Neighbour<ITutorial>();
        const bool knowsMatchInfo = tutorial.IsBlockComplete("Backstage1_2") && tutorial.IsBlockComplete("Backstage1");
        if (!tutorial.IsFTUEComplete() && !knowsMatchInfo)
            tutorial.StartTutorialIfPrevStateComplete("Backstage1_stadium");
        // The loss has to exceed the share, not just reach it. If the share were 0.25, a wrestler
        // with 1000 HP would count at 740 but not at 750.
        const bool needsRepair = std::ranges::any_of(GetTeam(), [](const WrestlerPtr& member) {
            return member &&
                   member->HP() - member->GetCurrentHP() > MiscParams::BattlePrepHealthWarning() * member->HP();
        });
        // The packs are counted for the whole team, not only for the members who are hurt badly
        // enough to trigger the lesson.
        const bool canPay = PreMatch::CountPacksToHeal(GetTeam()) <= HealingManager::GetPacksAtHand();
        if (needsRepair && canPay && rules.mode == MatchMode::PVE && !tutorial.IsBlockComplete("Meta_v2_Repair"))
            tutorial.StartTutorialBlock("Meta_v2_Repair", false);
    }

    void OnClickShowRewards() { QuestScreens::OpenLootInfo(*Quest, LootInfoMode::LOOT); }

    Ref<FaceOff> faceOff;
    Ref<DifficultyStrip> strip;
    Ref<LineupRow> playerRow, opponentRow;
    Ref<Label> opponentTitle, Label_Reward;
    Ref<SceneObject> oneTimeSlot, earnedCheck;
    Ref<CanvasGroup> oneTimeFade;
    Ref<ItemTileScript> oneTimeTile;
    std::vector<Ref<SceneObject>> lootSlots;
    std::vector<Ref<ItemTileScript>> lootTiles;
};

}  // namespace

SCREEN("frontEnd_event", PVEPrepScreenController, QuestPrepScreen::MakeSample);
