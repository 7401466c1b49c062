#include "modes/pve/tiles/DifficultyStrip.h"

#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/ornaments/Stars.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Toggle.h"
#include "modes/fightcards/IFightCards.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "ui/parts/Countdown.h"

COMPONENT(DifficultyStrip);

namespace {

constexpr int normal = 0;
constexpr int hard = 1;
constexpr int hell = 2;
constexpr int starsPerQuest = 3;

}  // namespace

void DifficultyStrip::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, difficultyRow, DifficultySelectObj, DifficultyDisplayObj, StarTallyObject, MatchStarsObject,
           DifficultySelectNormal, DifficultySelectHard, DifficultyLabel, StarTallyText, MapStars, FightCardDisplay,
           FightCardBG, FightCardTimer, FightCardMatchesWon, FightCardRewards, lockedStrip, lockedText);
    ACTIONS(f, OnClickDifficultyNormal, OnClickDifficultyHard, OnClickFightCardRewards);
}

void DifficultyStrip::ShowLeague(const LeagueData& league, int difficulty) {
    ShowDifficulty(difficulty, !league.GetQuests(hard).empty(), true);
    const StarProgress stars = Campaign::Progress().LeagueQuestCompRate(difficulty, &league);
    StarTallyText->SetText(fmt::format("{}/{}", stars.CurrentStars, stars.TotalStars));
    difficultyRow->SetActive(!ShowFightCardInfo(league));
}

void DifficultyStrip::ShowQuest(const QuestData& quest) {
    ShowDifficulty(quest.Difficulty, false, false);
    MapStars->SetStars(std::max(Campaign::Progress().GetQuestStarCount(quest.Difficulty, &quest), 0), starsPerQuest);
    // A match of a fight card has neither stars nor a difficulty.
    difficultyRow->SetActive(!quest.League->IsFightCard);
    FightCardDisplay->SetActive(false);
}

// The switch has no plate for hell, so there neither of its plates is on, and the name stands beside it.
void DifficultyStrip::ShowDifficulty(int difficulty, bool canChange, bool showsTally) {
    StarTallyObject->SetActive(showsTally);
    MatchStarsObject->SetActive(!showsTally);
    DifficultySelectObj->SetActive(canChange);
    DifficultyDisplayObj->SetActive(!showsTally || difficulty == hell);
    DifficultyLabel->SetText(Campaign::GetDifficultyName(difficulty));
    DifficultySelectNormal->SetOnWithoutNotify(difficulty == normal);
    DifficultySelectHard->SetOnWithoutNotify(difficulty == hard);
}

bool DifficultyStrip::ShowFightCardInfo(const LeagueData& league) {
    leagueId = league.ID;
    const std::optional<IFightCards::Standing> card = Neighbour<IFightCards>().GetStanding(leagueId);
    FightCardDisplay->SetActive(card.has_value());
    if (!card) return false;
    FightCardBG->SetColor(card->color);
    FightCardTimer->Start(card->ends);
    FightCardMatchesWon->SetText(FillText("!!FC_MATCHES_WON", {card->nextUnlockedQuestIndex}));
    FightCardRewards->GetObject().SetActive(card->hasPrizes);
    return true;
}

void DifficultyStrip::SetQuestLockedTile(bool isLocked, std::string_view description) {
    lockedText->SetText(description);
    lockedStrip->SetActive(isLocked);
}

void DifficultyStrip::OnClickDifficultyNormal(bool isOn) {
    if (isOn) onDifficultyChosen(normal);
}

void DifficultyStrip::OnClickDifficultyHard(bool isOn) {
    if (isOn) onDifficultyChosen(hard);
}

void DifficultyStrip::OnClickFightCardRewards() {
    Neighbour<IFightCards>().DisplayRewardsScreen(leagueId);
}
