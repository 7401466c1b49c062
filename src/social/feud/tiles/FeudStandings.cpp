#include "social/feud/tiles/FeudStandings.h"

#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/loading/ShowPicture.h"
#include "social/factions/tables/AllianceLogoData.h"
#include "social/feud/screens/FeudDisplay.h"
#include "ui/framework/screens/OptionalFields.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/CountUp.h"

COMPONENT(FeudStandingRow);
COMPONENT(FeudStandings);
MAY_BE_LEFT_OUT(FeudStandingRow, playerScoreText, changeTween);

void FeudStandingRow::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, rankText, factionName, playerScoreText, warScoreText, crest, ownGround, changeTween);
}

void FeudStandingRow::Show(const FactionFeudLeaderboardEntryData& entry, bool isOwn, int playerScore) {
    const std::string previousName = std::exchange(shownName, entry.name);
    rankText->SetText(FillText("{0}", {entry.rank}));
    factionName->SetText(entry.name);
    ownGround->SetActive(isOwn);
    if (playerScoreText)
        playerScoreText->SetText(isOwn && playerScore > 0 ? FillText("!!FF_PLAYER_SCORE", {playerScore}) : "");
    if (previousName == shownName) return warScoreText->CountTo(entry.score);
    ShowPicture(AllianceLogoDataManager::Instance().GetPicture(entry.logo), crest);
    warScoreText->Set(entry.score);
    if (!previousName.empty()) changeTween->Play();
}

void FeudStandings::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, rows, emptyNotice);
}

void FeudStandings::Show() {
    const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
    const int ownRank = feuds->GetMyFactionRank();
    std::vector<FactionFeudLeaderboardEntryData> top;
    if (feuds->GetState() != FactionFeudManager::State::Upcoming)
        top = FindTopFactions(feuds->GetLeaderboard(), ownRank, rows.size());
    emptyNotice->SetActive(top.empty());
    for (size_t i = 0; i < rows.size(); ++i) {
        rows[i]->GetObject().SetActive(i < top.size());
        if (i < top.size()) rows[i]->Show(top[i], top[i].rank == ownRank, feuds->GetPlayerWarScore());
    }
}
