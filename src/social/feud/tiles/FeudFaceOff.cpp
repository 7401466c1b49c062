#include "social/feud/tiles/FeudFaceOff.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/text/TextFormat.h"
#include "engine/canvas/Image.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "modes/lineup/PreMatch.h"
#include "profile/rules/CountdownTexts.h"
#include "resources/loading/ShowPicture.h"
#include "social/factions/AllianceManager.h"
#include "social/factions/tables/AllianceLogoData.h"
#include "social/feud/FactionFeudManager.h"
#include "social/feud/FeudLineups.h"
#include "social/feud/tables/FactionFeudScoring.h"
#include "ui/parts/CountUp.h"
#include "ui/parts/Countdown.h"

COMPONENT(FeudFaceOff);

void FeudFaceOff::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, ownCrest, rivalCrest, feudArt, rivalUnknown, ownName, rivalName, infoText, multiplierText);
    FIELDS(f, warScoreText, timerText);
}

void FeudFaceOff::Show() {
    const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
    const std::shared_ptr<const FactionFeudData> feud = feuds->GetFeud();
    const AlliancePtr faction = AllianceManager::Instance()->GetPlayerAlliance();
    if (!feud || !faction) return;
    ownName->SetText(faction->Name);
    ShowPicture(AllianceLogoDataManager::Instance().GetPicture(faction->Symbol), ownCrest);
    ShowPicture(feud->battleHubOTAArt, feudArt);
    // Before the start, the scores are still those of the last feud.
    warScoreText->CountTo(feud->IsBeforeStart() ? 0 : feuds->GetFactionWarScore());
    // Each attack counts by the strength of the attacker's own line-ups.
    const int talent = feuds->GetPlayerRoster().GetTotalTalent();
    multiplierText->SetText(
        EngineUtils::FormatMultiplier(FactionFeudMultiplierDataManager::Instance().GetMultiplier(talent)));

    const bool isSearching = feuds->GetState() == FactionFeudManager::State::Searching;
    rivalUnknown->SetActive(!isSearching);
    rivalCrest->GetObject().SetActive(isSearching);
    rivalName->SetText(QelLocalization::Get(isSearching ? "!!FF_SEARCHING" : "!!FF_RIVAL_UNKNOWN"));
    infoText->SetText(GetAdvice());
    ShowTimer();
}

void FeudFaceOff::ShowTimer() {
    const std::shared_ptr<const FactionFeudData> feud = FactionFeudManager::Instance()->GetFeud();
    timerText->pattern = feud->IsBeforeStart() ? "!!CAMPAIGN_EVENT_OPENS" : "!!CAMPAIGN_EVENT_ENDS";
    timerText->Start(feud->IsBeforeStart() ? feud->startTime : feud->endTime);
}

std::string FeudFaceOff::GetAdvice() const {
    const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
    const auto state = feuds->GetState();
    if (state == FactionFeudManager::State::Searching)
        return FillText("!!FF_INFOBOX_SEARCHING", {CountdownTexts::BuildSeasonDaysString(feuds->GetSearchSeconds())});
    if (feuds->IsFoughtOut()) return QelLocalization::Get("!!FF_INFOBOX_TOO_LATE");
    if (feuds->IsPlayerTeamSet()) return QelLocalization::Get("!!FF_INFOBOX_WAITING");
    const FactionFeudMember roster = feuds->GetPlayerRoster();
    if (FindBooking(roster))
        return QelLocalization::Get(CanReplaceBooked(roster) ? "!!FF_CHANGE_LINEUP_DESCRIPTION"
                                                             : "!!FF_TOO_FEW_FREE_DESCRIPTION");
    const std::vector<WrestlerPtr> wrestlers = roster.GetWrestlers();
    if (wrestlers.empty()) return QelLocalization::Get("!!FF_INFOBOX_WELCOME");
    if (PreMatch::CountPacksToHeal(wrestlers) > 0) return QelLocalization::Get("!!FF_INFOBOX_HURT");
    const bool isUpcoming = state == FactionFeudManager::State::Upcoming;
    return QelLocalization::Get(isUpcoming ? "!!FF_INFOBOX_UPCOMING" : "!!FF_INFOBOX_LINEUP_READY");
}

Routine FeudFaceOff::Search() {
    constexpr double secondsForEachCrest = 0.25;
    for (int turn = 0;; ++turn) {
        co_await Seconds(secondsForEachCrest);
        if (!rivalCrest->GetObject().IsActiveInHierarchy()) continue;
        const auto& crests = AllianceLogoDataManager::Instance().GetDatabase();
        if (!crests.empty()) rivalCrest->SetSprite(Sprite::Load(crests[turn % crests.size()]->Filename));
        infoText->SetText(GetAdvice());
    }
}
