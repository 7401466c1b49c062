#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "modes/fightcards/FightCardManager.h"
#include "modes/fightcards/tables/FightCardRewardsData.h"
#include "modes/fightcards/tiles/PrizeTrack.h"
#include "modes/lineup/LineupHubScreen.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "roster/SampleRoster.h"
#include "roster/tiles/Portraits.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

std::string DescribeTalent(const FightCardRewardsData& tier, bool isLast) {
    return isLast ? FillText("!!FC_TALENT_FROM", {tier.MinTalent})
                  : FillText("!!FC_TALENT_RANGE", {tier.MinTalent, tier.MaxTalent});
}

/// The prizes of a card, tier by tier. It takes "currentFightCard" (a `FightCardPtr`), and may take the tier to begin
/// with as "tierPreview", from 1, and the match to point at as "questIndexPreview", from 0.
class FightClubRewardsScript : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, track, tierTitleText, talentText, NextPrevButtons, toolTipRoot);
        ACTIONS(f, OnClickNext, OnClickPrev, OnClickInfo);
    }

    Routine PushRoutine(ScreenInfo info) override {
        card = info.Get<FightCardPtr>("currentFightCard");
        const std::vector<const FightCardRewardsData*>& tiers = card->data.Rewards;
        const FightCardRewardsData* own = card->IsJoined() ? card->GetTier() : nullptr;
        ownTier = own ? static_cast<int>(std::ranges::find(tiers, own) - tiers.begin()) : -1;
        tier = std::clamp(info.KeyExists("tierPreview") ? info.Get<int>("tierPreview") - 1 : ownTier, 0,
                          static_cast<int>(tiers.size()) - 1);
        for (const Ref<SceneObject>& button : NextPrevButtons) button->SetActive(!card->IsJoined() && tiers.size() > 1);
        ShowTier();
        co_await PopupContentScreen::PushRoutine(info);
    }

    void PostPush() override {
        PopupContentScreen::PostPush();
        if (GetInfoParam().KeyExists("questIndexPreview")) {
            track->Focus(GetInfoParam().Get<int>("questIndexPreview"));
        } else if (ownTier == tier) {
            track->PlayProgress();
        }
    }

private:
    void ShowTier() {
        const FightCardRewardsData& shown = *card->data.Rewards.at(tier);
        tierTitleText->SetText(FillText("!!FC_TIER", {shown.Tier}));
        talentText->SetText(DescribeTalent(shown, &shown == card->data.Rewards.back()));
        track->Show(*card, shown, tier == ownTier);
    }

    void Turn(int step) {
        const int count = static_cast<int>(card->data.Rewards.size());
        tier = (tier + step + count) % count;
        ShowTier();
    }
    void OnClickNext() { Turn(1); }
    void OnClickPrev() { Turn(-1); }
    void OnClickInfo() { ToolTip::Explain(*toolTipRoot, "!!FC_REWARDS_HELP"); }

    Ref<PrizeTrack> track;
    Ref<Label> tierTitleText, talentText;
    std::vector<Ref<SceneObject>> NextPrevButtons;
    Ref<SceneObject> toolTipRoot;

    FightCardPtr card;
    int tier = 0;
    /// It is -1 until the player has joined.
    int ownTier = -1;
};

/// Sums a run of a card up and takes the player out of it: at once with "isQuitting", or else when he goes on. It also
/// takes "currentFightCard" (a `FightCardPtr`).
class FightClubResultsScript : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, resultHeadlineText, matchesWonText, hpLeftText, totalTalentText, increaseTalentText);
        FIELDS(f, wrestlerPortraits, track);
        ACTIONS(f, OnClickContinue);
    }

    Routine PushRoutine(ScreenInfo info) override {
        card = info.Get<FightCardPtr>("currentFightCard");
        const FightCardRewardsData* tier = card->GetTier();
        const std::string name = QelLocalization::Get(card->data.League->Name);
        SetTitle(tier ? name + ": " + FillText("!!FC_TIER", {tier->Tier}) : name);
        const int won = card->GetNextMatch();
        const int matches = static_cast<int>(card->data.League->GetQuests(0).size());
        resultHeadlineText->SetText(
            QelLocalization::Get(won >= matches ? "!!FC_RESULTS_WELL_DONE" : "!!FC_RESULTS_NOT_BAD"));
        matchesWonText->SetText(fmt::format("{}/{}", won, matches));
        totalTalentText->SetText(FillText("{0}", {card->GetLockedTalent()}));
        ShowMembers();
        increaseTalentText->SetText(DescribeNextTier(tier));
        if (tier) track->Show(*card, *tier, true);
        co_await PopupContentScreen::PushRoutine(info);
    }

    void PostPush() override {
        PopupContentScreen::PostPush();
        track->PlayProgress();
        if (GetInfoParam().TryGet<bool>("isQuitting")) FightCardManager::Instance()->Exit(card, {});
    }

    void Back() override { OnClickContinue(); }

private:
    void ShowMembers() {
        const std::vector<WrestlerPtr> members = card->GetMembers();
        int64_t health = 0;
        int64_t fullHealth = 0;
        for (const WrestlerPtr& member : members) {
            health += member->GetCurrentHP();
            fullHealth += member->HP();
        }
        const double percent =
            100.0 * static_cast<double>(health) / static_cast<double>(std::max<int64_t>(fullHealth, 1));
        hpLeftText->SetText(FillText("!!PERCENT", {std::lrint(percent)}));
        for (size_t place = 0; place < wrestlerPortraits.size(); ++place) {
            const bool isFilled = place < members.size();
            wrestlerPortraits[place]->GetObject().GetParent()->SetActive(isFilled);
            if (isFilled) ShowPortrait(wrestlerPortraits[place], *members[place]);
        }
    }

    /// The best tier has none above it.
    std::string DescribeNextTier(const FightCardRewardsData* tier) const {
        const std::vector<const FightCardRewardsData*>& tiers = card->data.Rewards;
        const auto own = std::ranges::find(tiers, tier);
        if (own == tiers.end() || own + 1 == tiers.end()) return {};
        const int missing = own[1]->MinTalent - card->GetLockedTalent();
        return missing > 0 ? FillText("!!FC_RESULTS_CALLOUT_NEXT_TIER", {missing}) : "";
    }

    // Whatever the server says, the player is not kept here.
    void OnClickContinue() {
        if (isLeaving) return;
        isLeaving = true;
        const Ref<FightCardManager> cards = FightCardManager::Instance();
        if (!cards) return CloseScreen();
        if (!card->IsJoined()) return PopHub();
        cards->Exit(card, Completion(this, [this](Outcome) { PopHub(); }));
    }

    /// Pops all screens down to the card's hub, and the hub too.
    void PopHub() {
        isLeaving = false;
        const Ref<UIManager> screens = UIManager::Instance();
        if (!screens->IsOpen("frontEnd_fight_card_hub")) return CloseScreen();
        std::vector<Ref<UIScreen>> leaving;
        for (int index = 0; leaving.empty() || !leaving.back().As<LineupHubScreen>(); ++index)
            leaving.push_back(screens->GetScreen(index));
        for (const Ref<UIScreen>& screen : leaving) screens->QueuePopOf(*screen);
    }

    Ref<Label> resultHeadlineText, matchesWonText, hpLeftText, totalTalentText, increaseTalentText;
    std::vector<Ref<Image>> wrestlerPortraits;
    Ref<PrizeTrack> track;

    FightCardPtr card;
    bool isLeaving = false;
};

/// A card that the sample player has entered, with two matches won.
ScreenInfo MakeJoinedCardSample() {
    SampleRoster::Ensure();
    const FightCardData& row = *FightCardDataManager::Instance().GetData("Card_Lunch");
    GRPVEProgressionData& progress = Campaign::Progress();
    const LeagueData::QuestList& quests = row.League->GetQuests(0);
    for (int match = 0; match < 3; ++match) progress.UpdateQuestStarCount(0, quests[match], match < 2 ? 3 : -1);
    LeagueStatus& league = *progress.FindLeague(0, row.League);
    league.characterIds.clear();
    for (const char* group : {"SS_mothwing", "SS_diva", "SS_lobster", "SS_oma"}) {
        const WrestlerPtr wrestler = SampleRoster::GetWrestler(group);
        if (!wrestler) continue;
        wrestler->InFightCard = true;
        league.characterIds.push_back(wrestler->Form->ID);
    }
    league.totalTalent = 3200;
    return ScreenInfo().Add("currentFightCard", std::make_shared<FightCard>(row));
}

}  // namespace

SCREEN("frontEnd_fight_card_rewards", FightClubRewardsScript, MakeJoinedCardSample);
SCREEN("frontEnd_fight_card_results", FightClubResultsScript, MakeJoinedCardSample);
SCREEN("frontEnd_fight_card_rules", PopupContentScreen);
