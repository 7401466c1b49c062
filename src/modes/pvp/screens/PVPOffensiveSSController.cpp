#include "battle/GameStateData.h"
#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/base/WhenDone.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "frontend/links/DeepLinkManager.h"
#include "modes/lineup/AttackPrepScreen.h"
#include "modes/lineup/PreMatch.h"
#include "modes/lineup/rules/LineupRules.h"
#include "modes/lineup/tiles/FaceOff.h"
#include "modes/lineup/tiles/OpponentCarousel.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pvp/PVPHubController.h"
#include "modes/pvp/PvpSamples.h"
#include "modes/pvp/TournamentMatch.h"
#include "modes/pvp/rules/AttackLineUp.h"
#include "modes/pvp/rules/StoredLineUp.h"
#include "modes/pvp/tables/PVPLeaderboardData.h"
#include "net/api/YKMultiplayer.h"
#include "net/transport/QZServerOp.h"
#include "profile/save/GRMultiplayerData.h"
#include "profile/save/Saved.h"
#include "profile/tables/CurrencyData.h"
#include "roster/rules/RosterMenuMode.h"
#include "roster/tiles/cards/LineupRow.h"
#include "store/Upsell.h"
#include "store/tables/ItemParams.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/Countdown.h"
#include "ui/parts/PricePlate.h"

namespace {

constexpr int teamSize = GRMultiplayerData::maxTeamSize;

GRMultiplayerData& GetSavedLineUps() {
    return Saved<GRMultiplayerData>();
}

/// What the player reads of a match that the server has refused.
struct Refusal {
    int errorCode;
    const char* title;
    const char* body;
};
constexpr Refusal refusals[] = {
    {ErrorCode::AlreadyAvenged, "!!OPPONENT_UNAVAILABLE_TITLE", "!!OPPONENT_REVENGED_MESSAGE"},
    {ErrorCode::OpponentShielded, "!!OPPONENT_SHIELDED_TITLE", "!!OPPONENT_SHIELDED_MESSAGE"},
    {ErrorCode::OpponentGone, "!!OPPONENT_UNAVAILABLE_TITLE", "!!OPPONENT_UNAVAILABLE_MESSAGE"}};

/// The player's team and, unless it is for the defence, the opponents whom it may attack. With "isDefensive" it is the
/// team that others fight. With "opponent" (`GROpponentData`) and "revenge", the id of an entry of the battle log, it
/// can attack only him.
class PVPOffensiveSSController : public AttackPrepScreen {
public:
    void Describe(Fields& f) override {
        AttackPrepScreen::Describe(f);
        FIELDS(f, Username, PlayerEloLabel, HiddenInDefense, HiddenInOffensive, newMatches, NewMatchesCost, matchRoot,
               cooldownRoot, cooldownTimeRemain, cooldownButton, SetDefButton);
        ACTIONS(f, OnClickNewMatches, OnClickMatchMake, OnClickClearCooldown, OnClickSetDefense);
    }

    Routine PushRoutine(ScreenInfo info) override {
        mIsDefensive = info.TryGet<bool>("isDefensive");
        const bool isRevenge = info.KeyExists("opponent");
        revengeId = info.TryGet<std::string>("revenge");
        screenTitle = isRevenge      ? "!!BUTTON_GET_REVENGE"
                      : mIsDefensive ? "!!PVP_DEFENSESET"
                                     : "!!OPPONENT_SELECT_TITLE";
        for (const Ref<SceneObject>& part : HiddenInDefense) part->SetActive(!mIsDefensive);
        for (const Ref<SceneObject>& part : HiddenInOffensive) part->SetActive(mIsDefensive);
        newMatches->SetActive(!mIsDefensive && !isRevenge);
        NewMatchesCost->SetPrice(CurrencyIds::SoftCurrency, MiscParams::PVPCostToFindNewMatch());
        const ItemDataStrings replay = ItemParams::PVP_ReplayCost();
        cooldownButton->SetPrice(replay.CurrencyID, replay.CurrencyAmount);

        Username->SetText(GRPlayerData::Current().Name);
        const std::optional<GRTournamentPlayerData>& player = PVPHubController::Instance()->Player;
        PlayerEloLabel->SetText(TextValue(player ? player->rankpoint : 0).text);

        Neighbour<IBottomBar>().HideMenuIfShowing();
        StageMatch();
        faceOff->ShowArena(GetArena());
        playerRow->CreateBlades(teamSize, mIsDefensive ? WrestlerSlotMode::DefensiveSS : WrestlerSlotMode::OffensiveSS);
        lineUp.assign(teamSize, nullptr);
        ReadLineUp();
        carousel->turned.Connect(this, &PVPOffensiveSSController::ShowButtons);
        carousel->settled.Connect(this, &PVPOffensiveSSController::ShowTeams);
        if (isRevenge) {
            ShowOpponents({info.Get<GROpponentData>("opponent")});
        } else if (mIsDefensive) {
            ShowOpponents({});
        } else {
            const std::vector<GROpponentData> known = PVPHubController::Instance()->RequestedOpponents;
            if (known.empty())
                co_await RequestOpponents(false);
            else
                ShowOpponents(known);
        }
        co_await AttackPrepScreen::PushRoutine(info);
    }

    // Somebody may have been healed, promoted or entered elsewhere meanwhile.
    void OnFocus() override {
        if (!mIsDefensive) ReadLineUp();
        AttackPrepScreen::OnFocus();
    }

    // The line-up, as the picker sees it.

    MatchMode GetMatchMode() const override { return MatchMode::PVP; }
    int GetSlotCount() const override { return teamSize; }
    int GetSelectedSlot() const override { return SelectedSlot; }
    std::vector<WrestlerPtr> GetOpponents() const override {
        const OpponentCard* chosen = carousel->GetChosen();
        return chosen ? chosen->team : std::vector<WrestlerPtr>();
    }
    std::vector<WrestlerPtr> GetLineup() const override { return lineUp; }
    void OnLineupChanged() override { ShowTeams(); }

    // The defence is kept here until the player confirms it.
    void SetLineup(std::vector<WrestlerPtr> newLineUp) override {
        lineUp = std::move(newLineUp);
        if (mIsDefensive) return;
        GetSavedLineUps().OffensiveSS = lineUp;
        PlayerInfoScript::SaveGR();
    }

    void OnBookButtonPressed(int slot) override {
        if (!BeginTransition()) return;
        SelectedSlot = slot;
        const RosterMenuMode mode =
            mIsDefensive ? RosterMenuMode::PVP_DefenseSelect : RosterMenuMode::PVP_OffenseSelect;
        ScreenInfo info;
        info.Add("Mode", GetEnumName(mode)).Add("AssignedSS", GetFighters()).Add("PlayerWrestlerCount", teamSize);
        if (lineUp[slot]) info.Add("Current", lineUp[slot]->Form->ID);
        UIManager::Instance()->QueuePush("frontEnd_roster_default", info);
    }

private:
    void ReadLineUp() {
        const GRMultiplayerData& saved = GetSavedLineUps();
        const GRResourceData& owner = GRResourceData::Current();
        std::vector<WrestlerPtr> attackers = saved.OffensiveSS;
        if (attackers.empty()) {
            // Whoever has never picked a team attacks with his best.
            const LineupRules rules{.mode = MatchMode::PVP, .teamSize = teamSize};
            std::ranges::copy(rules.AutoFill(owner.GetWrestlers(), {}), std::back_inserter(attackers));
        }
        const std::vector<WrestlerPtr> kept = mIsDefensive ? saved.DefensiveSS : RenewAttackLineUp(attackers, owner);
        // A screen that shows the same team again leaves everybody in his slot.
        if (std::ranges::is_permutation(kept, GetFighters())) return;
        lineUp = kept;
        lineUp.resize(teamSize);
    }

    std::vector<WrestlerPtr> GetFighters() const override {
        std::vector<WrestlerPtr> members = lineUp;
        std::erase(members, nullptr);
        return members;
    }

    void ShowButtons() override {
        const bool hasTeam = !GetFighters().empty();
        const int64_t wait = mIsDefensive ? 0 : PVPHubController::Instance()->GetSecondsUntilNextMatch();
        SetDefButton->SetInteractable(hasTeam);
        const bool hasBoth = hasTeam && !carousel->IsRiding() && !GetOpponents().empty();
        matchButton->SetInteractable(hasBoth);
        cooldownButton->GetComponent<Button>()->SetInteractable(hasBoth);
        matchRoot->SetActive(!mIsDefensive && wait == 0);
        cooldownRoot->SetActive(wait > 0);
        if (wait > 0)
            cooldownTimeRemain->Start(QZUtils::EpochToDateTime(QZUtils::EpochTime() + wait),
                                      {this, &PVPOffensiveSSController::ShowButtons});
    }

    // The opponents.

    void ShowOpponents(std::vector<GROpponentData> newOpponents) {
        opponents = std::move(newOpponents);
        std::vector<OpponentCard> cards;
        for (const GROpponentData& opponent : opponents) {
            const auto* league = PVPLeaderboardDataManager::Instance().GetData(opponent.leagueID, AllowNull);
            cards.push_back({.id = opponent.ID,
                             .name = opponent.playerName,
                             .icon = league ? league->IconTexture : "",
                             .score = opponent.elo,
                             .winDelta = opponent.rankpointWinDelta,
                             .loseDelta = opponent.rankpointLoseDelta,
                             .team = StoredLineUp::BuildAll(opponent.wrestlerData)});
        }
        carousel->Show(std::move(cards));
    }

    /// Without an id if there is nobody to attack.
    GROpponentData GetRival() const {
        const OpponentCard* chosen = carousel->GetChosen();
        return chosen ? *std::ranges::find(opponents, chosen->id, &GROpponentData::ID) : GROpponentData();
    }

    /// If the player is refused and knows no opponents, there is nothing to choose here.
    Routine RequestOpponents(bool paysForOthers) {
        const auto op = MakeOp(RequestOpponentsRequest{.refresh = paysForOthers});
        op->isQuery = !paysForOthers;
        co_await op->SendAndBlock();
        if (op->succeeded && paysForOthers && op->reply.opponents.empty())
            co_await RequestOpponents(false);  // They are paid for, but the server has not named them.
        else if (op->succeeded)
            ShowOpponents(PVPHubController::Instance()->RequestedOpponents);
        else if (!paysForOthers)
            CloseScreen();
    }

    void OnClickNewMatches() {
        const int cost = MiscParams::PVPCostToFindNewMatch();
        const Completion bought = WhenDone(this, [this] { StartRoutine(RequestOpponents(true)); });
        SimplePopupController::Instance()->ShowPrompt({.title = "!!PVP_FINDNEWMATCHES",
                                                       .body = "!!PVP_FINDNEWMATCHES_DESC",
                                                       .positiveCallback =
                                                           [cost, bought] {
                                                               UpsellJob{CurrencyIds::SoftCurrency, cost}.Start(bought);
                                                           },
                                                       .cost = PopupData::Cost{CurrencyIds::SoftCurrency, cost}});
    }

    // The match.

    const QuestData* GetQuest() const {
        const auto tournament = PVPHubController::Instance()->ActiveTournament;
        return tournament ? tournament->Quest : nullptr;
    }

    std::string GetArena() const { return GetQuest() ? GetQuest()->BattleBG : ""; }

    /// Makes a match against the chosen opponent the pending battle. Without one, it is only so for links and boosts.
    void StageMatch() {
        GameStateData& battle = GameStateData::Current();
        const GROpponentData rival = GetRival();
        const std::vector<WrestlerPtr> team = StoredLineUp::BuildAll(rival.wrestlerData, MiscParams::PVPAILevel());
        BattleQuest quest = GetQuest() ? GetQuest()->ToBattleQuest() : BattleQuest();
        quest.format = {teamSize, {std::max<int>(team.size(), 1)}};
        battle.SetActiveQuest(quest);
        battle.Kind = std::make_shared<TournamentMatch>(
            TournamentMatch::Rival{rival.ID, rival.playerName, rival.elo, rival.talent, revengeId},
            QelLocalization::Get(PVPHubController::Instance()->GetLeague().LeagueName), GetArena());
        if (!rival.ID.empty()) StageTeams(team);
    }

    bool CheckTournamentAvailability() {
        if (PVPHubController::Instance()->GetSecondsUntilTournamentEnd() > 0) return true;
        SimplePopupController::Instance()->ShowMessage("!!TOURNAMENT_END", "!!TOURNAMENT_END_BODY", [] {
            DeepLinkManager::StartMenuTransition(MenuType::FightModal, false);
        });
        return false;
    }

    /// Tells the player why not.
    bool CanFight() {
        if (isInTransition || !CheckTournamentAvailability()) return false;
        const auto isHurt = [](const WrestlerPtr& member) { return member->IsInjured() || member->GetCurrentHP() < 1; };
        if (std::ranges::none_of(GetFighters(), isHurt)) return true;
        SimplePopupController::Instance()->ShowMessage("!!PVP_INJURED_WRESTLER", "!!PVP_INJURED_WRESTLER_DESC");
        return false;
    }

    void OnClickMatchMake() {
        if (!CanFight()) return;
        StageMatch();
        const Callback<> start(this, [this] { StartRoutine(StartMatch()); });
        if (!PreMatch::CheckForWarningMessage(lineUp, GetOpponents(), start)) start();
    }

    Routine StartMatch() {
        if (!BeginTransition()) co_return;
        // Whoever attacks can be attacked.
        if (GetSavedLineUps().DefensiveSS.empty())
            co_await Answer([this](Completion stored) { PVPHubController::Instance()->SetDefence(lineUp, stored); });
        const auto op = MakeOp(AnnounceMatchRequest{.opponentId = GetRival().ID, .revengeId = revengeId});
        op->tellsRefusal = false;
        co_await op->SendAndBlock();
        if (op->succeeded) {
            co_await Answer([](Completion accepted) { PreMatch::StartBattle(accepted); });
        } else {
            TellRefusal(op->errorCode);
        }
        isInTransition = false;
    }

    void TellRefusal(int errorCode) {
        const auto refusal = std::ranges::find(refusals, errorCode, &Refusal::errorCode);
        if (refusal == std::end(refusals)) return YKMultiplayer::ShowRefusal(errorCode);
        const Callback<> leave(
            this, [this] { revengeId.empty() ? void(StartRoutine(RequestOpponents(false))) : CloseScreen(); });
        SimplePopupController::PlayErrorSound();
        SimplePopupController::Instance()->ShowMessage(refusal->title, refusal->body, leave);
    }

    /// The match begins as soon as the wait is paid for.
    Routine OnClickClearCooldown() {
        if (!CanFight()) co_return;
        Outcome bought = Outcome::Failed;
        co_await Answer(
            [](Completion done) {
                const ItemDataStrings cost = ItemParams::PVP_ReplayCost();
                UpsellJob{.currencyId = cost.CurrencyID,
                          .amountCost = cost.CurrencyAmount,
                          .popupTitle = "!!PVP_REPLAY_PURCHASE_TITLE",
                          .actionText = "!!PVP_REPLAY_PURCHASE_ACTION",
                          .analytics = {ProposalLocationType::roster, "revive"}}
                    .Start(done);
            },
            &bought);
        if (bought != Outcome::Done) co_return;
        const auto op = MakeOp(ClearMatchCooldownRequest());
        co_await op->SendAndBlock();
        ShowButtons();
        if (op->succeeded) OnClickMatchMake();
    }

    // The defence.

    void OnClickSetDefense() {
        const Completion stored = WhenDone(this, [this] { CloseScreen(); });
        PVPHubController::Instance()->SetDefence(lineUp, stored);
    }

    Ref<Label> Username, PlayerEloLabel;
    Ref<SceneObject> newMatches, matchRoot, cooldownRoot;
    std::vector<Ref<SceneObject>> HiddenInDefense, HiddenInOffensive;
    Ref<PricePlate> NewMatchesCost, cooldownButton;
    Ref<Button> SetDefButton;
    Ref<Countdown> cooldownTimeRemain;

    bool mIsDefensive = false;
    /// The entry of the battle log that the match avenges; empty for any other match.
    std::string revengeId;
    /// A slot may be empty.
    std::vector<WrestlerPtr> lineUp;
    std::vector<GROpponentData> opponents;
    int SelectedSlot = 0;
};

ScreenInfo MakeOffenceSample() {
    MakeSampleTournament();
    GetSavedLineUps().OffensiveSS = PVPHubController::GetDefaultDefence();
    return ScreenInfo();
}

}  // namespace

SCREEN("frontEnd_pvp_offensive", PVPOffensiveSSController, MakeOffenceSample);
