#include "battle/fight/hud/BattleHudController.h"

#include "battle/fight/hud/LootGemCounter.h"
#include "battle/fight/hud/info/BattleHudCharacterInfoController.h"
#include "battle/fight/hud/pins/HoldDisplay.h"
#include "battle/fight/hud/pins/PinMeterView.h"
#include "battle/fight/hud/sides/HUDTeamController.h"
#include "battle/fight/hud/sides/HeroPortraitScript.h"
#include "battle/fight/hud/sides/TeamBarController.h"
#include "battle/fight/rules/FightDirector.h"
#include "battle/fight/rules/combat/FightState.h"
#include "battle/fight/rules/parts/PinMeter.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/base/Guard.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/audio/SoundEffect.h"
#include "roster/tiles/info/BattleCharInfoPopupController.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/Countdown.h"

COMPONENT(BattleHudController);

namespace {

constexpr std::array sides{PlayerType::User, PlayerType::Opponent};
/// A finger that rests so long is a hold.
constexpr double secondsWithoutMoves = 0.5;

}  // namespace

void BattleHudController::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, teams, pinMeter, holdDisplay, lootCounter, teamHealthBar, pauseButton, waveCountText, refusalSound);
    FIELDS(f, FFBrawlTimerObject, FFBrawlTimerText, FFBrawlHelpText, pulseRedScreenTween, dangerStateTweens);
    FIELDS(f, CharInfo_Attach, popupBackdrop, charInfoPopupTemplate, superstarInfoTemplate);
    ACTIONS(f, OnClickPause, ClosePopups);
}

void BattleHudController::OnCreate() {
    Singleton::OnCreate();
    for (const PlayerType side : sides)
        GetTeamController(side).teamTapped.Connect(this, [this, side] { OnTeamTapped(side); });
}

void BattleHudController::OnLateFrame() {
    popupBackdrop->SetActive(CharInfoScript || superstarInfo);
}

HUDTeamController& BattleHudController::GetTeamController(PlayerType side) const {
    return *teams[static_cast<size_t>(side)];
}

void BattleHudController::Begin(std::shared_ptr<FightDirector> director) {
    fight = std::move(director);
    const FightTerms& terms = fight->GetState().terms;
    if (!terms.deadline) return;
    FFBrawlTimerObject->SetActive(true);
    FFBrawlTimerText->Start(*terms.deadline, {this, &BattleHudController::CountDownGrace});
}

void BattleHudController::CountDownGrace() {
    const FightTerms& terms = fight->GetState().terms;
    FFBrawlHelpText->SetTemplateText("!!FF_BRAWL_TIMER_HELP_ENDED");
    FFBrawlTimerText->pattern = "<color=ruby>{0}</color>";
    FFBrawlTimerText->Start(*terms.deadline + terms.grace, {this, [this] {
                                                                FFBrawlHelpText->SetTemplateText("!!FF_TOO_LATE");
                                                                FFBrawlTimerText->GetObject().SetActive(false);
                                                            }});
}

void BattleHudController::Populate() {
    if (!fight) Throw("The stage has not been connected");
    ClosePopups();
    const FightState& state = fight->GetState();
    for (const PlayerType side : sides) {
        Guarded(this, "Showing a side", [&] { GetTeamController(side).Populate(state.teams.Get(side)); });
        GetTeamController(side).ShowCooldown(fight->GetTagCooldown(side));
    }
    ShowClassMarks();
    PopulateWaveCount(fight->GetWave().wave + 1, fight->GetWave().waveCount);

    const PinMeter& meter = fight->GetPinMeter();
    const int notch = meter.GetCurrentNotchIndex();
    pinMeter->Show({notch, notch, meter.GetNotchCount(), meter.GetFreezeCounter()}, false);

    // Alone, his own bar says it all.
    const std::span<const ShownCombatant> users = GetTeamController(PlayerType::User).GetMembers();
    teamHealthBar->GetObject().SetActive(users.size() > 1);
    teamHealthBar->SetHealth(users, state.terms.earnsStars, false);
}

void BattleHudController::PopulateWaveCount(int current, int total) {
    waveCountText->GetObject().SetActive(total > 1);
    waveCountText->SetText(fmt::format("{} / {}", std::min(current, total), total));
}

void BattleHudController::ReleaseOpponents() {
    ClosePopups();
    GetTeamController(PlayerType::Opponent).Release();
}

void BattleHudController::ShowPauseButton(bool show) {
    pauseButton->SetActive(show);
}

const PlayerState* BattleHudController::FindPlayer(PlayerType side, int teamIndex) const {
    const std::span<const ShownCombatant> members = GetTeamController(side).GetMembers();
    return teamIndex >= 0 && teamIndex < std::ssize(members) ? members[teamIndex].player : nullptr;
}

const ShownCombatant* BattleHudController::Find(const PlayerState& player) const {
    return GetTeamController(player.Type).Find(player);
}

const ShownCombatant* BattleHudController::FindActive(PlayerType side) const {
    const PlayerState* active = GetTeamController(side).GetActive();
    return active ? Find(*active) : nullptr;
}

Ref<HeroPortraitScript> BattleHudController::GetHeroPortrait(const PlayerState& player) const {
    return GetTeamController(player.Type).GetHeroPortrait(player);
}

Ref<HeroPortraitScript> BattleHudController::GetHeroPortrait(int allPlayersIndex) const {
    for (const PlayerType side : sides) {
        for (const ShownCombatant& member : GetTeamController(side).GetMembers()) {
            if (member.player->allPlayersIndex == allPlayersIndex) return GetHeroPortrait(*member.player);
        }
    }
    return {};
}

template <class Change>
void BattleHudController::Update(const PlayerState& player, Change change) {
    HUDTeamController& team = GetTeamController(player.Type);
    ShownCombatant* shown = team.Find(player);
    if (!shown) return;
    change(*shown);
    team.SetupPortraits();
    RefreshCharacterInfo();
    if (player.Type == PlayerType::User)
        teamHealthBar->SetHealth(team.GetMembers(), fight->GetState().terms.earnsStars, true);
}

void BattleHudController::UpdateHealthBar(const PlayerState& player, int hp) {
    Update(player, [&](ShownCombatant& shown) { shown.hp = std::max(hp, 0); });
}

void BattleHudController::UpdateEliminationDisplay(const PlayerState& player, bool isEliminated) {
    Update(player, [&](ShownCombatant& shown) {
        shown.isEliminated = isEliminated;
        if (!isEliminated) return;
        shown.hp = 0;
        shown.effects.clear();
    });
    ShowClassMarks();
}

void BattleHudController::ShowMeters(const MeterRecord& record) {
    for (const MeterRecord::Meter& meter : record.meters) {
        if (ShownCombatant* shown = GetTeamController(meter.owner->Type).Find(*meter.owner)) shown->Take(meter);
    }
    for (const PlayerType side : sides) GetTeamController(side).SetupPortraits();
}

void BattleHudController::ShowStatus(const StatusRecord& record) {
    Update(*record.who, [&](ShownCombatant& shown) {
        if (!shown.isEliminated) shown.effects = record.effects;
    });
}

void BattleHudController::ShowTurn(const TurnRecord& turn) {
    GetTeamController(turn.side).ShowCooldown(turn.tagCooldown);
    for (const PlayerType side : sides) GetTeamController(side).GetActivePortrait()->ShowHighlight(side == turn.side);
}

void BattleHudController::ShowTag(const TagRecord& tag) {
    GetTeamController(tag.side).SetActive(*tag.entering);
    GetTeamController(tag.side).ShowCooldown(tag.tagCooldown);
    ShowClassMarks();
}

void BattleHudController::ShowClassMarks() {
    for (const PlayerType side : sides) {
        const PlayerState* rival = GetTeamController(!side).GetActive();
        for (const ShownCombatant& member : GetTeamController(side).GetMembers()) {
            const Ref<HeroPortraitScript> portrait = GetHeroPortrait(*member.player);
            if (!portrait) continue;
            const bool counts = rival && !member.isEliminated;
            portrait->ShowClassMarks(counts && member.player->CalculateRPSMultiplier(*rival) > 0,
                                     counts && rival->CalculateRPSMultiplier(*member.player) > 0);
        }
    }
}

void BattleHudController::ShowPlayersTurnHUD(bool show) {
    if (std::exchange(isPlayersTurn, show) != show) turnChangeTime = World::GetClock().GetTime();
    show ? RefreshCharacterInfo() : ClosePopups();
    const HUDTeamController& team = GetTeamController(PlayerType::User);
    for (const ShownCombatant& member : team.GetMembers()) {
        const Ref<HeroPortraitScript> portrait = GetHeroPortrait(*member.player);
        if (!portrait || member.player == team.GetActive()) continue;
        portrait->ShowHighlight(show && fight->CanTag(member.player->teamIndex) == FightRefusal::None);
    }
}

void BattleHudController::ShowPinMeter(bool show) {
    pinMeter->GetObject().SetActive(show);
}

void BattleHudController::PulseRedScreen() {
    pulseRedScreenTween->Play();
}

void BattleHudController::UpdateDangerIcons(int pinCount) {
    dangerStateTweens.at(pinCount - 1)->Play();
}

Hold BattleHudController::HideOpponentPortraits() {
    return GetTeamController(PlayerType::Opponent).StepBack();
}

void BattleHudController::OnTeamTapped(PlayerType side) {
    if (!isPlayersTurn) return;
    ClosePopups();
    teamTapped.Raise(side);
}

std::string BattleHudController::ExplainRefusedEntry(FightRefusal refusal, const FightDirector& fight) {
    switch (refusal) {
    case FightRefusal::CoolingDown:
        return FillText("!!FIGHT_TAG_COOLING_DOWN", {fight.GetTagCooldown(PlayerType::User)});
    case FightRefusal::Held: return QelLocalization::Get("!!FIGHT_TAG_HELD");
    case FightRefusal::Stunned: return QelLocalization::Get("!!FIGHT_TAG_STUNNED");
    case FightRefusal::Protected: return QelLocalization::Get("!!FIGHT_TARGET_PROTECTED");
    default: return {};
    }
}

void BattleHudController::OnTapPortrait(const PlayerState& player) {
    const bool isOwn = player.Type == PlayerType::User;
    const bool usesMove = isOwn && &player == GetTeamController(player.Type).GetActive();
    // The finger may have come down before the turn, or this is the second of two quick taps.
    if (usesMove && World::GetClock().GetTime() < turnChangeTime + secondsWithoutMoves) return;
    if (CharInfoScript || superstarInfo || !isPlayersTurn) return ShowCharacterInfo(player);
    if (usesMove) {
        fight->UseMove(0);
        return;
    }
    const FightRefusal refusal = isOwn ? fight->Tag(player.teamIndex) : fight->ChooseTarget(player.teamIndex);
    if (refusal == FightRefusal::None) return;

    const std::string reason = ExplainRefusedEntry(refusal, *fight);
    if (reason.empty() || &player == GetTeamController(player.Type).GetActive()) return ShowCharacterInfo(player);
    PlaySoundEffect(refusalSound);
    if (const Ref<HeroPortraitScript> portrait = GetHeroPortrait(player)) ToolTip::Show(portrait->GetObject(), reason);
}

void BattleHudController::ShowCharacterInfo(const PlayerState& player) {
    const ShownCombatant* shown = Find(player);
    if (!shown) return;
    if (superstarInfo) superstarInfo->HideAndDestroy();
    if (!CharInfoScript) CharInfoScript = charInfoPopupTemplate.Instantiate(CharInfo_Attach);
    CharInfoScript->Populate(*shown, *fight, isPlayersTurn);
}

void BattleHudController::RefreshCharacterInfo() {
    if (CharInfoScript) ShowCharacterInfo(*CharInfoScript->GetShowingPlayer());
}

void BattleHudController::ShowSSInfo(const PlayerState& player) {
    const ShownCombatant* shown = Find(player);
    if (!shown || !isPlayersTurn) return;
    ClosePopups();
    CombatantInfo info = BattleHudCharacterInfoController::GatherInfo(*shown, *fight);
    info.place = GetTeamController(player.Type).GetPlace(player);
    superstarInfo = superstarInfoTemplate.Instantiate(CharInfo_Attach);
    superstarInfo->Populate(info);
    superstarInfo->Show();
}

void BattleHudController::ClosePopups() {
    if (CharInfoScript) Destroy(CharInfoScript->GetObject());
    if (superstarInfo) superstarInfo->HideAndDestroy();
}
