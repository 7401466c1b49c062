#include "core/text/FillText.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "loot/tiles/RewardList.h"
#include "mail/MailManager.h"
#include "modes/pvp/FamePrizes.h"
#include "modes/pvp/PVPHubController.h"
#include "modes/pvp/PvpSamples.h"
#include "modes/pvp/tables/PVPRewardData.h"
#include "net/protocol/MailRecords.h"
#include "net/transport/QZServerOp.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/CountUp.h"
#include "ui/parts/Countdown.h"

namespace {

/// A reward for fame. One that waits is taken right here.
class PVPMilestoneRewardTileScript : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, FamePoint, AwardTitle, rewardList, ClaimGroup, ClaimedGroup, CurrentGroup);
        ACTIONS(f, OnClaimClick);
    }

    struct Entry {
        const PVPMilestoneEntry* milestone = nullptr;
        /// None unless the reward waits.
        std::shared_ptr<MailData> letter = {};
        bool isReached = false;
        /// The first that waits, or else the next to be reached.
        bool isCurrent = false;
    };

    void Populate(const Entry& entry) {
        letter = entry.letter;
        FamePoint->SetText(TextValue(entry.milestone->FamePointRequired).text);
        AwardTitle->SetTemplateText(entry.isCurrent ? "!!PVP_MILESTONE_AHEAD" : "");
        CurrentGroup->SetActive(entry.isCurrent);
        ClaimGroup->SetActive(letter != nullptr);
        ClaimedGroup->SetActive(entry.isReached && !letter);
        rewardList->Clear();
        for (const RewardEntry& reward : entry.milestone->RewardEntries) rewardList->Add(reward);
    }

private:
    void OnClaimClick() { FamePrizes::Claim(letter, rewardList->GetObject(), {}); }

    Ref<Label> FamePoint, AwardTitle;
    Ref<RewardList> rewardList;
    Ref<SceneObject> ClaimGroup, ClaimedGroup, CurrentGroup;

    std::shared_ptr<MailData> letter;
};

/// All rewards for fame in the running tournament, the highest first. It opens at the one that the player can take or
/// aim for, or at its parameter "fame".
class PVPMilestoneRewardController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, FamePoint, TournamentEndDate, list);
    }

    Routine PushRoutine(ScreenInfo info) override {
        if (const ServerOp fetch = Neighbour<IMail>().FetchMailbox(MailboxNames::Tournaments))
            co_await fetch->SendQuietly();
        const Ref<PVPHubController> tournaments = PVPHubController::Instance();
        FamePoint->Set(tournaments->Player ? tournaments->Player->fame : 0);
        if (tournaments->ActiveTournament) TournamentEndDate->Start(tournaments->ActiveTournament->TournamentEndTime);
        ShowMilestones();
        const int wanted = info.KeyExists("fame") ? info.Get<int>("fame") : -1;
        const auto isShown = [&](const Entry& entry) {
            return wanted >= 0 ? entry.milestone->FamePointRequired == wanted : entry.isCurrent;
        };
        const auto shown = std::ranges::find_if(entries, isShown) - entries.begin();
        if (shown < std::ssize(entries)) list->ScrollTo(std::max(static_cast<int>(shown) - 1, 0));
        tournaments->changed.Connect(this, &PVPMilestoneRewardController::ShowMilestones);
        // A reward that has been taken shows its check.
        if (const Ref<MailManager> mail = MailManager::Instance())
            mail->changed.Connect(this, &PVPMilestoneRewardController::ShowMilestones);
        co_await PopupContentScreen::PushRoutine(info);
    }

    void OnFocus() override {
        ShowMilestones();
        PopupContentScreen::OnFocus();
    }

private:
    using Entry = PVPMilestoneRewardTileScript::Entry;

    void ShowMilestones() {
        const Ref<PVPHubController> tournaments = PVPHubController::Instance();
        const PVPMilestoneRewardData* milestones = tournaments->GetMilestones();
        if (!milestones) return;
        const int fame = tournaments->GetPaidFame();
        const FamePrizes::Letters letters = FamePrizes::Find();
        const auto next = milestones->GetNextMilestoneEntry(fame);
        const int current = !letters.empty() ? letters.begin()->first : next ? next->FamePointRequired : -1;
        entries.clear();
        for (const PVPMilestoneEntry& milestone : milestones->MilestoneEntries) {
            const int required = milestone.FamePointRequired;
            const auto letter = letters.find(required);
            entries.insert(entries.begin(), {&milestone, letter == letters.end() ? nullptr : letter->second,
                                             required <= fame, required == current});
        }
        list->Show<PVPMilestoneRewardTileScript>(entries, &PVPMilestoneRewardTileScript::Populate);
    }

    Ref<CountUp> FamePoint;
    Ref<Countdown> TournamentEndDate;
    Ref<TileList> list;

    std::vector<Entry> entries;
};

ScreenInfo MakeMilestonesSample() {
    MakeSampleTournament();
    return {};
}

void FillMilestoneSample(PVPMilestoneRewardTileScript& tile) {
    MakeSampleTournament();
    tile.Populate(
        {.milestone = &PVPHubController::Instance()->GetMilestones()->MilestoneEntries.at(4), .isCurrent = true});
}

}  // namespace

SCREEN("frontEnd_pvp_milestone_rewards", PVPMilestoneRewardController, MakeMilestonesSample);
SCREEN("frontEnd_pvp_milestone_reward_tile", PVPMilestoneRewardTileScript, FillMilestoneSample);
