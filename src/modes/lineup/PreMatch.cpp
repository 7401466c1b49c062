/*
 * Takes a team from its preparation screen into the fight: it warns of a weak team, heals it,
 * words what a quest asks for, and starts the battle. A warning runs from CheckForWarningMessage
 * through FindWarnings, which puts the grounds in order, to Show, whose popup either calls the
 * caller back or opens a slot of the LineupHost on top. OfferHealing asks where needed and passes
 * on to HealTeam. The helpers that add up or compare teams dereference their entries, so
 * GetMembers has to take out the empty slots first.
 */
#include "modes/lineup/PreMatch.h"

#include "battle/fight/controller/BattleServerController.h"
#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/base/WhenDone.h"
#include "engine/routines/Waits.h"
#include "inventory/BoostController.h"
#include "modes/lineup/rules/BestWrestlers.h"
#include "modes/lineup/rules/LineupRules.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/PlayerInfoScript.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "roster/LineupHost.h"
#include "superstars/HealingManager.h"
#include "superstars/rules/WrestlerClass.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/RPSData.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/ITutorial.h"

namespace {

using Wrestlers = std::vector<WrestlerPtr>;

/// An opponent whose class beats that of one of the player's wrestlers.
struct BadPairing {
    WrestlerPtr opponent, own;
};

// At most one of `pairing` and `injuredStar` is set. Either of them names somebody to swap, and so
// changes the buttons in Show.
struct Warning {
    DisableWarningType type;
    /// The text key of the title. With "_DESC" it is that of the body.
    std::string key;
    std::optional<BadPairing> pairing = {};
    /// Has more talent than anybody in the team, but cannot fight before he is healed.
    WrestlerPtr injuredStar = nullptr;
};

Wrestlers GetMembers(PreMatch::Lineup lineup) {
    Wrestlers members(lineup.begin(), lineup.end());
    std::erase(members, nullptr);
    return members;
}

int Sum(const Wrestlers& team, auto value) {
    int sum = 0;
    for (const WrestlerPtr& wrestler : team) sum += std::invoke(value, *wrestler);
    return sum;
}

// With 1000 wanted and a tolerance of 0.25, a value of 750 still passes and 749 falls short. If 0
// is wanted, as for a side without opponents, no team falls short.
bool FallsShort(int value, int wanted, float tolerance) {
    return wanted - value > tolerance * wanted;
}

std::vector<std::string> GetClassIds(const Wrestlers& team) {
    std::vector<std::string> ids;
    for (const WrestlerPtr& wrestler : team) {
        if (const EraAndStableData* row = wrestler->GetClassData()) ids.push_back(row->ID);
    }
    return ids;
}

/// Looks first at the opponent who begins. It is none if the player's classes are no worse than theirs, or if his
/// talent makes up for it.
std::optional<BadPairing> FindBadPairing(const Wrestlers& player, const Wrestlers& opponents) {
    // If the class weight were 0.25, a team would need 1250 talent to make up for its classes
    // against opponents with 1000.
    const float enoughTalent = Sum(opponents, &WrestlerItem::Talent) * (1 + BestWrestlers::classWeight);
    if (Sum(player, &WrestlerItem::Talent) >= enoughTalent) return {};
    if (!RPS::IsAtDisadvantage(GetClassIds(player), GetClassIds(opponents))) return {};
    // The opponents are the outer loop, so an earlier one wins over a later one even if he beats
    // only the player's last wrestler.
    for (const WrestlerPtr& opponent : opponents) {
        for (const WrestlerPtr& own : player) {
            if (RPS::IsStrongAgainst(*opponent->Form, *own->Form)) return BadPairing{opponent, own};
        }
    }
    return {};
}

/// The last slot of the open screen in which this injured wrestler may fight once he is healed.
std::optional<int> FindSlotFor(const WrestlerItem& injured) {
    const LineupHost* host = LineupHost::Find();
    if (!host || !LineupRules{.mode = host->GetMatchMode()}.IsAvailable(injured)) return {};
    for (int slot = host->GetSlotCount() - 1; slot >= 0; --slot) {
        if (CanHeFightThisMatch(injured, host->GetSlotRequirement(slot))) return slot;
    }
    return {};
}

// Takes the first who qualifies in the order of the roster, not the most talented. The team must
// have somebody in it, as an empty range has no maximum; CheckForWarningMessage sees to that.
// Whoever is returned has a slot, on which Show relies.
WrestlerPtr FindInjuredStar(const Wrestlers& team) {
    const int best = std::ranges::max(team, {}, [](const WrestlerPtr& member) { return member->Talent(); })->Talent();
    for (const WrestlerPtr& wrestler : GRResourceData::Current().GetWrestlers()) {
        if (wrestler->IsInjured() && wrestler->Talent() > best && FindSlotFor(*wrestler)) return wrestler;
    }
    return nullptr;
}

// One untrained wrestler is enough: with two of the player's three trained, it still warns if an
// opponent has a trainer's buff. While trainer slot 0 is locked at the player's rank it stays
// silent, since he could do nothing about it.
bool LacksTrainers(const Wrestlers& player, const Wrestlers& opponents) {
    const auto isTrained = [](PlayerType side) {
        return [side](const WrestlerPtr& wrestler) { return PreMatch::GetBuffCountFromTrainers(side, *wrestler) > 0; };
    };
    return !MiscParams::IsTrainerSlotLocked(0, GRPlayerData::Current().GetRankLevel()) &&
           std::ranges::any_of(opponents, isTrained(PlayerType::Opponent)) &&
           !std::ranges::all_of(player, isTrained(PlayerType::User));
}

/// The most urgent comes first.
std::vector<Warning> FindWarnings(const Wrestlers& player, const Wrestlers& opponents) {
    using enum DisableWarningType;
    std::vector<Warning> warnings;
    // The wrestlers of a fight card can be neither healed nor replaced.
    if (!player.front()->InFightCard) {
        // Health is compared for the team as a whole. One of three at 100 of 1000, with the others
        // at full health, leaves it 900 short of 3000, which warns only if the tolerance is below
        // 0.3.
        if (FallsShort(Sum(player, &WrestlerItem::GetCurrentHP), Sum(player, &WrestlerItem::HP),
                       MiscParams::BattlePrepHealthWarning()))
            warnings.push_back({Health, "!!BATTLEWARNING_HEALTH"});
        if (FallsShort(Sum(player, &WrestlerItem::Talent), Sum(opponents, &WrestlerItem::Talent),
                       MiscParams::BattlePrepTalentWarning()))
            warnings.push_back({Talent, "!!BATTLEWARNING_TALENT", {}, FindInjuredStar(player)});
        if (const auto pairing = FindBadPairing(player, opponents))
            warnings.push_back({Advantage, "!!BATTLEWARNING_CLASS", pairing});
    }
    if (LacksTrainers(player, opponents)) warnings.push_back({TrainerDisAdvantage, "!!BATTLEWARNING_TRAINER"});
    return warnings;
}

void SetWarningOff(DisableWarningType type, bool isOff) {
    std::set<DisableWarningType>& disabled = GRPlayerData::Current().Settings.DisableWarnings;
    disabled.erase(type);
    if (isOff) disabled.insert(type);
}

std::string GetReason(const Warning& warning) {
    const std::string key = warning.key + "_DESC";
    if (warning.injuredStar)
        return QelLocalization::Get(key) + " " +
               FillText("!!BATTLEWARNING_INJURED_STAR", {warning.injuredStar->Form->Name()});
    if (!warning.pairing) return QelLocalization::Get(key);
    const auto& [opponent, own] = *warning.pairing;
    return fmt::format("<sprite=\"{}\"> {}", own->GetClassData()->LogoTexture,
                       FillText(key, {opponent->Form->Name(), own->Form->Name()}));
}

// Without anybody to swap, the positive button fights on and the negative one stays. Otherwise the
// positive button leads to the swap, the negative one fights on, and closing the popup stays.
void Show(const Warning& warning, PreMatch::Lineup player, Callback<> goOn) {
    // The toggle takes effect at once, so staying has to switch the warning on again. It remains
    // off only for a player who fights on.
    const auto stay = [type = warning.type] { SetWarningOff(type, false); };
    PopupData popup{
        .title = warning.key,
        .body = fmt::format("{}\n\n{}", GetReason(warning), QelLocalization::Get("!!CONTINUE_BATTLE_CONFIRM")),
        .positiveCallback = goOn,
        .negativeCallback = stay,
        .toggleCallback = [type = warning.type](bool isOn) { SetWarningOff(type, isOn); },
        .buttonText = "!!PRE_MATCH_FIGHT_ANYWAY"};
    if (warning.pairing || warning.injuredStar) {
        // Searched in the line-up with its empty slots, because the host counts those too: with
        // nobody in slot 0, the second member has index 2 and not 1. For the injured star the same
        // search has just succeeded in FindInjuredStar.
        const int slot = warning.pairing
                             ? static_cast<int>(std::ranges::find(player, warning.pairing->own) - player.begin())
                             : FindSlotFor(*warning.injuredStar).value();
        popup.positiveCallback = [stay, slot] {
            stay();
            // Looked up again at the tap, as another screen may be on top by then.
            if (LineupHost* host = LineupHost::Find()) host->OnBookButtonPressed(slot);
        };
        popup.negativeCallback = goOn;
        popup.closeCallback = stay;
        popup.buttonText = "!!PRE_MATCH_SWAP";
        popup.noButtonText = "!!PRE_MATCH_FIGHT_ANYWAY";
        popup.showClose = true;
    }
    SimplePopupController::Instance()->ShowWarning(std::move(popup));
}

/// The block of the tutorial that leads up to the pending fight, or an empty text.
std::string FindLesson(const GameStateData& battle) {
    if (Neighbour<ITutorial>().IsFTUEComplete()) return {};
    for (const int fight : {1, 2, 3}) {
        if (battle.IsInTutorialQuest(fight)) return fmt::format("Meta{}_v2", fight);
    }
    return {};
}

// The id comes by value, since the routine goes on after StartBattle has returned.
Routine StartAfterLesson(std::string blockId) {
    while (!Neighbour<ITutorial>().IsBlockComplete(blockId)) co_await NextFrame();
    BattleServerController::StartTutorialMatch();
}

}  // namespace

bool PreMatch::CheckForWarningMessage(Lineup player, Lineup opponents, Callback<> goOn) {
    const Wrestlers members = GetMembers(player);
    // The checks below need somebody in the team. Where the result is false, `goOn` has not run,
    // and the caller has to go on by itself.
    if (members.empty() || GameStateData::Current().GetMatchMode() == MatchMode::FF) return false;
    for (const Warning& warning : FindWarnings(members, GetMembers(opponents))) {
        if (GRPlayerData::Current().Settings.DisableWarnings.contains(warning.type)) continue;
        Show(warning, player, std::move(goOn));
        return true;
    }
    return false;
}

int PreMatch::GetBuffCountFromTrainers(PlayerType side, const WrestlerItem& wrestler) {
    const std::vector<BuffData> buffs = BoostController::Instance()->GetPreviewBuffs(side, wrestler);
    return std::ranges::count(buffs, BuffSource::Trainer, &BuffData::Source);
}

std::string PreMatch::GetRequirementText(std::string_view requirement) {
    const int trainers = GetRequiredTrainerCountForMatch(requirement);
    return trainers > 0 ? FillText("!!TRAINER_REQUIRED_IN_QUESTMAP", {{"count", trainers}})
                        : GetRequirementName(requirement);
}

// Equal slots are joined where they first occur. The slots X, empty and X become 2 × X + anybody:
// the last one is skipped, since an equal one stands before it.
std::string PreMatch::DescribeRequirements(const QuestData& quest) {
    const std::vector<std::string>& slots = quest.QuestRequirements;
    std::string text;
    for (auto slot = slots.begin(); slot != slots.end(); ++slot) {
        if (std::find(slots.begin(), slot, *slot) != slot) continue;
        const std::string name =
            slot->empty() ? QelLocalization::Get("!!PRE_MATCH_ANYBODY") : GetRequirementText(*slot);
        const auto count = std::ranges::count(slots, *slot);
        text += (text.empty() ? "" : " + ") + (count > 1 ? fmt::format("{}\u00a0×\u00a0{}", count, name) : name);
    }
    return text.empty() ? "" : FillText("!!WRESTLER_REQUIRED", {text});
}

int PreMatch::CountPacksToHeal(Lineup team) {
    return Sum(GetMembers(team), &WrestlerItem::GetRequiredHealthPackCountToMaxHealth);
}

void PreMatch::HealTeam(Lineup team, Callback<> healed) {
    Wrestlers hurt = GetMembers(team);
    std::erase_if(hurt, [](const WrestlerPtr& member) { return member->GetRequiredHealthPackCountToMaxHealth() < 1; });
    // With nobody to heal, it ends without calling `healed`.
    if (hurt.empty()) return;
    const auto heal = [hurt, healed] {
        HealingManager::HealWrestlerListWithHealthPacksAndHardCurrency(hurt, WhenDone(healed));
    };
    // With 7 packs needed and 5 at hand, 2 are offered, and the healing waits for them. With 9 at
    // hand the result is -2, and the healing begins at once.
    const int missing = CountPacksToHeal(hurt) - HealingManager::GetPacksAtHand();
    if (missing < 1) return heal();
    HealingManager::OfferPacks(missing, QelLocalization::Get("!!HEAL_WHOLE_TEAM"), WhenDone(heal));
}

void PreMatch::OfferHealing(std::vector<WrestlerPtr> hurt, Callback<> healed) {
    const int packs = CountPacksToHeal(hurt);
    // Whoever lacks packs is asked when they are bought.
    if (HealingManager::IsFree() || packs > HealingManager::GetPacksAtHand()) return HealTeam(hurt, healed);
    const std::string who = hurt.size() == 1 ? FillText("!!FC_HEAL_DESC_HEALTH_PACKS", {hurt[0]->Form->Name()})
                                             : QelLocalization::Get("!!FF_MODAL_HEAL_DESC");
    // HealTeam counts again when the player agrees, so whoever has recovered in the meantime needs
    // no pack.
    SimplePopupController::Instance()->ShowPrompt(
        {.title = "!!FC_HEAL_TITLE",
         .body = who + "\n" + FillText("!!HEARTS_HELD", {HealingManager::GetPacksAtHand()}),
         .positiveCallback = [hurt, healed] { HealTeam(hurt, healed); },
         .buttonText = "!!HEAL",
         .cost = PopupData::Cost{CurrencyIds::HealthPack, packs}});
}

void PreMatch::StartBattle(Completion accepted) {
    GameStateData& battle = GameStateData::Current();
    GRResourceData& inventory = GRResourceData::Current();
    // The ranks are closed first, so that slot 0 is settled before its wrestler becomes the
    // current one.
    battle.PlayerWrestlers = LineupRules::CloseRanks(battle.PlayerWrestlers, inventory.GetCurrentWrestler());
    inventory.SetCurrentWrestler(battle.PlayerWrestlers[0], 0);

    const std::string lesson = FindLesson(battle);
    if (lesson.empty()) return BattleServerController::StartMatch(std::move(accepted));
    // With a lesson ahead, the caller is told of success at once, before the fight has begun. The
    // wait runs on PlayerInfoScript and not on the screen that called.
    accepted.Done();
    PlayerInfoScript::Instance()->StartRoutine(StartAfterLesson(lesson));
}
