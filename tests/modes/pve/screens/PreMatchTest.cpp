#include "modes/lineup/PreMatch.h"

#include "core/gates/FeatureGateManager.h"
#include "core/language/Language.h"
#include "inventory/BoostController.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/ItemFinder.h"
#include "modes/pve/QuestMatch.h"
#include "modes/pve/QuestScreens.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "roster/LineupHost.h"
#include "superstars/LinkBonusController.h"
#include "support/ProfileTest.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"

namespace {

using Wrestlers = std::vector<WrestlerPtr>;

class PreMatchTest : public ProfileTest {
protected:
    PreMatchTest() {
        Language::SwitchLanguage(LanguageCode::EN);
        Build(R"({"class": "BoostController", "children": [{"use": "audio/Sound"}, {"use": "ui/services"}]})");
        ReceiveRoster({"CH_comet", "CH_diva", "CH_oma"});
    }

    static const QuestData& Quest(std::string_view id) { return *QuestDataManager::GetDataWithDifficulty(id, 0); }
    WrestlerPtr Get(std::string_view key) const { return inventory.GetWrestler(fmt::format("CH_{}", key)); }
    Wrestlers GetTeam() const { return {player.StateData.PlayerWrestlers[0], player.StateData.PlayerWrestlers[1]}; }

    void Open(std::string_view questId) {
        QuestScreens::OpenPreMatch(Quest(questId));
        Play("wait reachable Start");
    }

    /// Gives the title of the warning, or an empty text.
    static std::string Warn(const WrestlerPtr& mine, const Wrestlers& theirs) {
        if (!PreMatch::CheckForWarningMessage(std::array{mine}, theirs, {})) return "";
        return SimplePopupController::Instance()->GetCurrentPopupData()->title;
    }
};

TEST_F(PreMatchTest, TheBestTeamIsThereFromTheStartAndLeavesUnlessSomebodyIsPicked) {
    player.StateData.PlayerWrestlers = {Get("comet"), nullptr, Get("oma")};
    Get("comet")->SetCurrentHP(0);
    Open("Q_Book_1_A_004");
    EXPECT_THAT(GetTeam(), testing::UnorderedElementsAre(Get("diva"), Get("oma")));
    Play("wait 0.5 \n key Back \n wait gone frontEnd_event");
    EXPECT_EQ(GetTeam(), (Wrestlers{Get("comet"), nullptr}));
    EXPECT_EQ(player.StateData.PlayerWrestlers[2], Get("oma"));

    Open("Q_Book_1_A_004");
    Play("tap Team/Card[0] \n tap text:Replace \n tap list/SS_comet \n wait gone frontEnd_roster_default");
    Play("wait reachable Start \n key Back \n wait gone frontEnd_event");
    EXPECT_EQ(GetTeam()[0], Get("comet"));
}

TEST_F(PreMatchTest, ARematchIsForTheSameAsTheFightThatWasLost) {
    const QuestData& quest = Quest("Q_Book_1_A_001");
    const std::shared_ptr<MatchKind> kind = std::make_shared<QuestMatch>(quest);
    inventory.SetCurrentWrestler(Get("comet"), 0);
    QuestScreens::OpenPreMatch(quest, kind);
    Play("wait reachable Start");
    EXPECT_EQ(player.StateData.Kind, kind);
    kind->OnStarted();
    player.StateData.PlayerWrestlers[1] = std::make_shared<WrestlerItem>("CH_yeti");
    EXPECT_FALSE(kind->StageRematch());
    EXPECT_EQ(player.StateData.PlayerWrestlers[1], nullptr) << "A story's guest does not come again.";
    EXPECT_EQ(player.StateData.Kind, kind);
}

TEST_F(PreMatchTest, ATeamThatTheServerWouldRefuseIsToldWhy) {
    // Nobody but the diva is admitted to this quest.
    Get("diva")->SetCurrentHP(0);
    Open("Q_Book_1_B_004");
    Play("tap Start \n wait exists \"text:Doctor's orders\" \n tap text:OK \n wait 0.5 \n key Back");
    Play("wait gone frontEnd_event");
    ReceiveRoster({"CH_comet", "CH_oma"});
    Open("Q_Book_1_B_004");
    Play("tap Start \n wait exists \"text:Somebody is missing\"");
}

TEST_F(PreMatchTest, AnEmptyPlaceCostsTheOthersNeitherTheirLinkNorTheirBoosts) {
    Build(R"({"class": "LinkBonusController"})");
    Open("Q_Book_1_C_006");
    player.StateData.PlayerWrestlers = {Get("comet"), nullptr, Get("oma")};
    LineupHost::Find()->OnLineupChanged();
    EXPECT_EQ(LinkBonusController::Instance()->p1_active_link.value().link_ID, "Shatter_SleepOver");
    EXPECT_FALSE(BoostController::Instance()->GetPreviewBuffs(PlayerType::User, *Get("oma")).empty());
}

TEST_F(PreMatchTest, RequirementsAreNamedOnceWithTheirNumber) {
    const std::pair<const char*, const char*> cases[] = {
        {"Q_Book_1_A_001", ""},
        {"Q_Book_2_B_004", "Your team needs: Golden Age + 2\u00a0×\u00a0anybody"},
    };
    for (const auto& [questId, text] : cases) EXPECT_EQ(PreMatch::DescribeRequirements(Quest(questId)), text);
}

TEST_F(PreMatchTest, OnlyTheMostUrgentWarningThatIsNotSwitchedOffShows) {
    const WrestlerPtr comet = Get("comet");
    const auto twin = std::make_shared<WrestlerItem>("CH_comet");
    EXPECT_EQ(Warn(comet, {twin}), "");

    comet->SetCurrentHP(comet->HP_BASE() / 4);
    EXPECT_EQ(Warn(comet, {twin, twin}), "!!BATTLEWARNING_HEALTH");
    SimplePopupController& popups = *SimplePopupController::Instance();
    popups.GetCurrentPopupData()->toggleCallback(true);
    RunSeconds(1);
    popups.OnClickYes();
    RunSeconds(1);
    EXPECT_EQ(Warn(comet, {twin, twin}), "!!BATTLEWARNING_TALENT");
    popups.GetCurrentPopupData()->toggleCallback(true);
    RunSeconds(1);
    popups.OnClickNo();
    RunSeconds(1);
    EXPECT_EQ(account.Settings.DisableWarnings, std::set{DisableWarningType::Health});
}

TEST_F(PreMatchTest, AnOpponentWithABetterClassIsNamedUnlessTheTalentMakesUpForIt) {
    const auto chef = std::make_shared<WrestlerItem>("CH_chef");
    Open("Q_Book_1_A_001");
    EXPECT_EQ(Warn(Get("comet"), {chef}), "!!BATTLEWARNING_CLASS");
    EXPECT_THAT(SimplePopupController::Instance()->GetCurrentPopupData()->body,
                testing::HasSubstr(fmt::format("{} beats {}.", chef->Form->Name(), Get("comet")->Form->Name())));
    Play("tap Modal/text:Swap \n wait reachable frontEnd_roster_default/list");
    Get("comet")->SetLevel(20);
    EXPECT_EQ(Warn(Get("comet"), {chef}), "");
}

TEST_F(PreMatchTest, AnInjuredStarWhomTheMatchDoesNotAdmitIsNotNamed) {
    const auto chef = std::make_shared<WrestlerItem>("CH_chef");
    Get("comet")->SetLevel(20);
    Get("comet")->SetCurrentHP(0);
    Open("Q_Book_1_B_004");
    EXPECT_EQ(Warn(Get("diva"), {chef, chef}), "!!BATTLEWARNING_TALENT");
    EXPECT_THAT(SimplePopupController::Instance()->GetCurrentPopupData()->body,
                testing::Not(testing::HasSubstr(Get("comet")->Form->Name())));
}

TEST_F(PreMatchTest, BehindItsGateTheOtherScreenDropsAndRefillsASlot) {
    struct : IGateSegmentation {
        std::vector<std::string> gates{"m6_pre_match"};
        bool IsSegmentationReady() const override { return true; }
        const std::vector<std::string>& GetSegmentationGates() override { return gates; }
    } segment;
    const Hold gate = FeatureGateManager::UseSegment(segment);
    player.StateData.PlayerWrestlers = {Get("comet"), Get("diva")};
    Open("Q_Book_1_A_004");
    Play("tap Team/Loadout \n wait exists moveList/MoveLine \n tap Slot[1]/Drop \n wait exists rosterShelf/Card[1]");
    EXPECT_EQ(GetTeam(), (Wrestlers{Get("comet"), nullptr}));
    Play("tap rosterShelf/Card[0] \n wait exists moveList/MoveLine");
    EXPECT_TRUE(GetTeam()[1]);
    Play("tap Weapon \n wait exists weaponFlyout \n key Back \n wait gone weaponFlyout \n expect exists Start");
    Play("tap Slot[1]/card \n wait exists frontEnd_roster_default");

    // Whoever was dropped is neither healed nor sent into the ring.
    Get("comet")->SetCurrentHP(1);
    Play("wait 0.5 \n key Back \n wait value HealAll interactable true \n tap Slot[1]/Drop \n tap Slot[0]/Drop");
    // His loadout goes with him, although its plate has kept it open.
    Play("tap rosterFlyout/Close \n wait gone drawer");
    Play("expect value HealAll interactable false \n tap Start \n wait exists \"text:Somebody is missing\"");
}

TEST_F(PreMatchTest, AFirstPrizeIsFoundUntilItIsWonAndWeakerOpponentsComeFirst) {
    const auto findQuests = [](const std::string& itemId) {
        std::vector<const QuestData*> quests;
        for (const FindDialogueLinkData& link : ItemFinder::FindLinks(itemId)) {
            if (link.quest) quests.push_back(link.quest);
        }
        return quests;
    };
    const QuestData* giver = &Quest("Q_Book_1_A_002");
    EXPECT_EQ(std::ranges::count(findQuests("Poster_diva"), giver), 1);
    Campaign::Progress().AddQuestToCompList(0, giver, 1);
    EXPECT_EQ(std::ranges::count(findQuests("Poster_diva"), giver), 0);

    const std::vector<const QuestData*> quests = findQuests("Shard_diva");
    EXPECT_EQ(std::ranges::count(quests, giver), 1);
    EXPECT_TRUE(std::ranges::is_sorted(quests, {}, [](const QuestData* quest) {
        return std::pair(quest->League->IsLimitedTime(), quest->GetRecommendedTalentScore());
    }));
}

}  // namespace
