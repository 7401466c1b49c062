#include "modes/fightcards/tiles/PrizeTrack.h"

#include "engine/canvas/Image.h"
#include "engine/routines/Waits.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/tiles/ItemTileScript.h"
#include "modes/fightcards/tables/FightCardRewardsData.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "roster/tiles/Portraits.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/lists/ScrollRectEnsureVisible.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(FightClubRewardsTileScript);
COMPONENT(PrizeTrack);

namespace {

constexpr double secondsBeforeProgress = 0.4;
constexpr double secondsBetweenTiles = 0.25;

}  // namespace

void FightClubRewardsTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, matchTitleText, itemSpawn, opponentPortraits, LockedMysteryMark, CompletedCheckmark, nextFrame);
    FIELDS(f, RevealTween, CompleteTween);
}

void FightClubRewardsTileScript::Populate(int match, const RewardEntry& reward, std::span<const WrestlerPtr> opponents,
                                          State newState) {
    state = newState;
    matchTitleText->SetText(std::to_string(match + 1));
    itemSpawn->Populate(reward, ItemNumberOrientation::Overlapping);
    const bool isKnown = state != State::Locked;
    for (size_t place = 0; place < opponentPortraits.size(); ++place) {
        const bool isShown = isKnown && place < opponents.size();
        opponentPortraits[place]->GetObject().GetParent()->SetActive(isShown);
        if (!isShown) continue;
        ShowPortrait(opponentPortraits[place], *opponents[place]);
        opponentPortraits[place]->SetEffect(state == State::Collected ? PictureEffect::Grey : PictureEffect::None);
    }
    LockedMysteryMark->SetActive(!isKnown);
    CompletedCheckmark->SetActive(state == State::Collected);
    nextFrame->SetActive(state == State::NextMatch);
}

void FightClubRewardsTileScript::Reveal() {
    (state == State::Collected ? CompleteTween : RevealTween)->Play();
}

void PrizeTrack::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, rewardTileRoot, prizesScroller, rewardTileTemplate);
}

void PrizeTrack::Show(const FightCard& card, const FightCardRewardsData& tier, bool isOwnTier) {
    using enum FightClubRewardsTileScript::State;
    const LeagueData::QuestList& quests = card.data.League->GetQuests(0);
    const std::span<const RewardEntry> prizes = card.data.GetPrizes(tier);
    const int matches = std::ssize(prizes);
    const int next = card.IsJoined() && isOwnTier ? card.GetNextMatch() : -1;
    revealing.Stop();
    rewardTileRoot->DestroyChildren();
    tiles.assign(matches, {});
    for (int match = matches - 1; match >= 0; --match) {
        tiles[match] = rewardTileTemplate.Instantiate(rewardTileRoot);
        tiles[match]->Populate(match, prizes[match],
                               match < next ? card.GetBeaten(*quests[match]) : card.GetOpponents(*quests[match]),
                               match < next    ? Collected
                               : match == next ? NextMatch
                                               : Locked);
    }
}

void PrizeTrack::PlayProgress() {
    revealing.Stop();
    revealing = StartRoutine(RevealTiles());
}

Routine PrizeTrack::RevealTiles() {
    co_await Seconds(secondsBeforeProgress);
    for (size_t match = 0; match < tiles.size(); ++match) {
        if (tiles[match]->GetState() == FightClubRewardsTileScript::State::Locked) continue;
        prizesScroller->CenterOnItem(tiles[match]->GetRect());
        tiles[match]->Reveal();
        co_await Seconds(secondsBetweenTiles);
    }
}

void PrizeTrack::Focus(int match) {
    if (match < 0 || match >= std::ssize(tiles)) return;
    prizesScroller->CenterOnItem(tiles[match]->GetRect());
    tiles[match]->Reveal();
}
