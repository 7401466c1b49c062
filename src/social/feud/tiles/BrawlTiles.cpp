#include "social/feud/tiles/BrawlTiles.h"

#include "core/text/FillText.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/tables/BoostData.h"
#include "profile/account/GRPlayerData.h"
#include "resources/loading/ShowPicture.h"
#include "social/feud/FactionFeudManager.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/layout/PackCards.h"
#include "ui/framework/screens/Screens.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/CountUp.h"

COMPONENT(FactionFeudBrawlVornTileScript);
COMPONENT(FactionFeudBrawlVornListScript);
COMPONENT(FactionFeudStrikeGroupScript);

std::optional<FeudClash> FeudClash::Find(const FactionFeudMember::Lineup& lineup, const FactionFeudMatchup& others,
                                         bool isOpponent) {
    std::optional<FeudClash> attack, defence;
    for (const FactionFeudMember& member : others.members) {
        for (const FactionFeudMember::Lineup& target : member.lineups) {
            if (target.claim && target.claim->lineupId == lineup.id)
                attack = {target.claim->memberId, FillText("!!FF_ALLIANCE_ATTACK_LABEL", {{"opponent", member.name}})};
        }
    }
    if (const auto attacker = lineup.claim ? others.GetMemberByID(lineup.claim->memberId) : nullptr)
        defence = {attacker->ID, FillText("!!FF_OPPONENT_ATTACK_LABEL", {{"alliance", attacker->name}}),
                   attacker->warScore};
    if (isOpponent) return defence ? defence : attack;
    return attack ? attack : defence;
}

bool CheckPlayerCanFight() {
    const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
    if (!feuds->IsPlayerTeamSet()) {
        Screens::Refuse("!!FF_NOT_IN_TEAM");
    } else if (feuds->GetBrawlSecondsLeft() == 0) {
        Screens::Refuse("!!FF_TIME_IS_UP_DESC");
    } else if (feuds->GetPlayerRoster().IsDefeated()) {
        Screens::Refuse("!!FF_ALL_BEATEN");
    } else if (!feuds->CheckIfOppsToClaim() && !feuds->GetClaimedMember()) {
        Screens::Refuse("!!FF_NOBODY_FREE");
    } else {
        return true;
    }
    return false;
}

void FactionFeudBrawlVornTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, portrait, healthBarFill, boostIndicatorObj, defeatedMark);
}

void FactionFeudBrawlVornTileScript::Populate(const WrestlerPtr& wrestler) {
    const bool isDefeated = wrestler && wrestler->isDefeatedFF();
    const float health = wrestler ? static_cast<float>(wrestler->GetCurrentHP()) / wrestler->HP() : 0;
    ShowPicture(wrestler ? wrestler->PortraitTexture() : "", portrait);
    portrait->SetEffect(isDefeated ? PictureEffect::Grey : PictureEffect::None);
    defeatedMark->SetActive(isDefeated);
    healthBarFill->GetObject().SetActive(wrestler && !isDefeated && health < 1);
    healthBarFill->SetFillAmount(health);
    boostIndicatorObj->SetActive(wrestler && !isDefeated &&
                                 !BoostDataManager::Instance().GetActiveBoosts(*wrestler->Form, MatchMode::FF).empty());
}

void FactionFeudBrawlVornListScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, wrestlerTemplate, VlistTransform, powerText, attackLabelText, colorImages, attackTween, releaseTween,
           beatenMark, beatenTween);
}

void FactionFeudBrawlVornListScript::Populate(const FactionFeudMember::Lineup& lineup) {
    lineupId = lineup.id;
    isBeaten = lineup.IsDefeated();
    beatenMark->SetActive(isBeaten && !clash);
    powerText->GetObject().GetParent()->SetActive(!isBeaten);
    while (wrestlers.size() < lineup.wrestlers.size())
        wrestlers.push_back(wrestlerTemplate.Instantiate(VlistTransform));
    for (size_t place = 0; place < wrestlers.size(); ++place) {
        wrestlers[place]->GetObject().SetActive(place < lineup.wrestlers.size());
        if (place < lineup.wrestlers.size()) wrestlers[place]->Populate(lineup.wrestlers[place]);
    }
    PackCards(*VlistTransform, 4, 0);
    powerText->SetText(FillText("{0}", {lineup.GetTalent()}));
    GetComponent<CanvasGroup>()->SetAlpha(isBeaten ? 0.5f : 1);
}

void FactionFeudBrawlVornListScript::ShowClash(const FeudClash& newClash, Color color) {
    Attack(newClash, color);
    attackTween->ForceEnd();
}

void FactionFeudBrawlVornListScript::Attack(const FeudClash& newClash, Color color) {
    clash = newClash;
    beatenMark->SetActive(false);
    attackLabelText->SetText(newClash.text);
    for (const Ref<Image>& image : colorImages) image->SetColor(color);
    attackTween->Play();
}

void FactionFeudBrawlVornListScript::Release() {
    clash.reset();
    releaseTween->Play();
    beatenMark->SetActive(isBeaten);
    if (isBeaten) beatenTween->Play();
}

void FactionFeudStrikeGroupScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, ownFrame, playerName, playerScore, teams);
    ACTIONS(f, OnClickSquad);
}

void FactionFeudStrikeGroupScript::Populate(const FactionFeudMember& member) {
    ownFrame->SetActive(member.ID == GRPlayerData::Current().ID);
    playerName->SetText(member.name);
    playerScore->CountTo(member.warScore);
    for (size_t slot = 0; slot < teams.size(); ++slot) {
        const bool hasWrestlers = slot < member.lineups.size() && member.lineups[slot].GetTalent() > 0;
        teams[slot]->GetObject().SetActive(hasWrestlers);
        if (hasWrestlers) teams[slot]->Populate(member.lineups[slot]);
    }
}

void FactionFeudStrikeGroupScript::OnClickSquad(int slot) {
    const FeudMatchupPtr& opponents = FactionFeudManager::Instance()->GetOpponentTeam();
    const auto* lineup = opponents ? opponents->FindLineup(teams[slot]->GetLineupId()) : nullptr;
    if (!lineup || lineup->IsDefeated()) return Screens::Refuse("!!FF_LINEUP_BEATEN");
    if (!CheckPlayerCanFight()) return;
    UIManager::Instance()->QueuePush("frontEnd_factionfeud_offensive", ScreenInfo().Add("feudOppTeamId", lineup->id));
}
