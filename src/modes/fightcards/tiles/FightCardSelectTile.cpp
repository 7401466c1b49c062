#include "modes/fightcards/tiles/FightCardSelectTile.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/Image.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "modes/fightcards/FightCardManager.h"
#include "modes/lineup/tiles/CardEmblem.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/LimitedTimeLeagueManager.h"
#include "modes/pve/rules/CircuitTileCell.h"
#include "modes/pve/tables/LeagueData.h"
#include "profile/SamplePlayer.h"
#include "resources/loading/ShowPicture.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/Countdown.h"

namespace {

void FillSampleCardTile(FightCardSelectTile& tile) {
    MakeSamplePlayer();
    tile.Populate(std::make_shared<FightCard>(*FightCardDataManager::Instance().GetData("Card_Lunch")));
}

}  // namespace

SCREEN("frontEnd_fight_card_tile", FightCardSelectTile, FillSampleCardTile);

Ref<FightCardSelectTile> FightCardSelectTile::Create(SceneObject& parent) {
    return Instantiate(UITemplates::RequireTemplateComponent<FightCardSelectTile>("frontEnd_fight_card_tile"), parent);
}

void FightCardSelectTile::Describe(Fields& f) {
    ModeSelectPVETile::Describe(f);
    FIELDS(f, button, eventTitleText, eventDescText, joinedText, timerText, emblem, OTAImage, OTAEdge);
    FIELDS(f, joinedObject, newStackObject, starGroup, starCountText);
    ACTIONS(f, OnClickTile);
}

void FightCardSelectTile::Populate(FightCardPtr shown) {
    card = std::move(shown);
    const LeagueData& league = *card->data.League;
    eventTitleText->SetText(QelLocalization::Get(league.Name));
    eventDescText->SetText(QelLocalization::Get(league.BookDescription));
    emblem->Show(card->data.BattleHubImageOTA, card->data.PrimaryColor_1, card->data.PrimaryColor_2,
                 card->data.SecondaryColor_1, card->data.SecondaryColor_2);
    ShowPicture(card->data.BattleHubTileArt, OTAImage);
    ShowPicture(card->data.CardHubImageOTA, OTAEdge);
    joinedObject->SetActive(card->IsJoined());
    eventDescText->GetObject().SetActive(!card->IsJoined());
    joinedText->SetText(
        FillText("!!FC_STANDING", {card->GetNextMatch(), static_cast<int>(league.GetQuests(0).size())}));
    const GRPVEProgressionData& progress = Campaign::Progress();
    const StarProgress stars =
        CircuitTileCell::GetStarProgress(league, progress, &progress.MapNodePersistentStatus).Progress;
    starGroup->SetActive(!card->IsJoined());
    starCountText->SetText(FillText("{0} / {1}", {stars.CurrentStars, stars.TotalStars}));
    button->SetInteractable(true);
    timerText->Start(QZUtils::EpochToDateTime(card->ends), {this, &FightCardSelectTile::OnTimeOver});

    const bool isNew = !card->IsJoined() && LimitedTimeLeagueManager::IsNew(league);
    newStackObject->SetActive(isNew);
    if (isNew) LimitedTimeLeagueManager::LogLastSeenTime(league);
}

void FightCardSelectTile::OnTimeOver() {
    button->SetInteractable(false);
    StartRoutine(ShowNextRun());
}

Routine FightCardSelectTile::ShowNextRun() {
    const std::string leagueId = card->data.League->ID;
    co_await Seconds(1);
    const Ref<FightCardManager> cards = FightCardManager::Instance();
    if (const FightCardPtr next = cards ? cards->FindCard(leagueId) : nullptr) Populate(next);
}

void FightCardSelectTile::OnClickTile() {
    if (const Ref<FightCardManager> cards = FightCardManager::Instance()) cards->OpenHub(card->data.League->ID);
    OnClickEvent.Raise(this);
}
