/*
 * Fills a wrestler's tile from two choices, the value in its foot and its status, which depend on
 * the tile's mode and the wrestler. Populate clears old marks, makes the two choices, and then
 * runs the Show steps, which read them and may undo what an earlier step drew, so their order
 * matters. While the wrestler is hurt, OnFrame chooses the status anew once a second. Taps go
 * through GetTap, which also decides whether the tile can be tapped at all; line-up picks are
 * handed to the LineupHost, if there is one.
 */
#include "roster/tiles/WrestlerTileScript.h"

#include <ranges>

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/Image.h"
#include "engine/ornaments/Stars.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolder.h"
#include "inventory/rules/BuffSources.h"
#include "inventory/tables/BoostData.h"
#include "profile/PlayerInfoScript.h"
#include "profile/rules/CountdownTexts.h"
#include "roster/LineupHost.h"
#include "roster/RosterContext.h"
#include "roster/SampleRoster.h"
#include "roster/rules/ShardProgress.h"
#include "roster/tiles/Portraits.h"
#include "roster/tiles/RarityStars.h"
#include "roster/tiles/TileButton.h"
#include "roster/tiles/cards/HealthBarScript.h"
#include "superstars/rules/WrestlerClass.h"
#include "superstars/rules/WrestlerGear.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/RPSData.h"
#include "superstars/tables/upgrades/VornGearData.h"
#include "ui/framework/menus/StackBubble.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

using Mode = WrestlerTileMode;
using Status = WrestlerDisplayStatus;
using SortDisplay = WrestlerSortDisplayType;

/// From this rarity on the frame is ruby, on which ink is hard to read.
constexpr int darkFrameRarity = 5;
constexpr float advantageDelay = 1;
/// Only so many of the strongest show that a move can be upgraded.
constexpr int wrestlersWithArrow = 5;

enum class Tap { Nothing, MakeCurrent, SelectSlot, Pick, Callback };

// Modes that are not listed fall to Nothing, so a new mode takes no taps until it is added here.
Tap GetTap(Mode mode) {
    switch (mode) {
    case Mode::RosterMain:
    case Mode::CustomMoveButton:
    case Mode::RosterFullView: return Tap::MakeCurrent;
    case Mode::OffensiveSS: return Tap::SelectSlot;
    case Mode::PrepScreenWrestlerSelect:
    case Mode::OffensiveSSWrestlerSelect:
    case Mode::DefensiveSSWrestlerSelect: return Tap::Pick;
    case Mode::RosterInventory:
    case Mode::RosterInventoryNewSS:
    case Mode::RosterInventorySecret:
    case Mode::RosterInventoryGreyedout:
    case Mode::FeudOppSelect:
    case Mode::GetInLoot:
    case Mode::PreMatchSelect:
    case Mode::PreMatchSelectOpponent: return Tap::Callback;
    default: return Tap::Nothing;
    }
}

SortDisplay GetDisplayOf(SortTypeEnum sort) {
    switch (sort) {
    case SortTypeEnum::Level: return SortDisplay::Level;
    case SortTypeEnum::GemFocus: return SortDisplay::Class;
    case SortTypeEnum::CollectionID: return SortDisplay::CollectionID;
    case SortTypeEnum::Skin: return SortDisplay::Skin;
    default: return SortDisplay::Talent;
    }
}

// The injury is tested first, so an injured wrestler never counts as healing, whatever his health.
// Otherwise anything below full is enough: 99 of 100 is Healing, 100 of 100 is Normal.
Status GetHealthStatus(const WrestlerItem& wrestler) {
    if (wrestler.IsInjured()) return Status::Injured;
    return wrestler.GetCurrentHP() < wrestler.HP() ? Status::Healing : Status::Normal;
}

bool HasIndividualBoost(const WrestlerItem& wrestler) {
    const auto boosts = BoostDataManager::Instance().GetActiveBoosts(*wrestler.Form, RosterContext::GetPreMatchMode());
    return BoostDataManager::IsIndividualBoostActive(boosts);
}

/// Of equals, the first of the roster counts as the strongest.
bool IsAmongStrongest(const WrestlerItem& wrestler) {
    const int talent = wrestler.Talent();
    // Counts those who rank above him. With talents 900, 800, 800 and 700 the second 800 has two
    // above him, the 900 and the 800 that stands before him. The flag turns false at the wrestler
    // himself and stays so, which keeps him and later equals out of the count.
    int stronger = 0;
    bool standsBefore = true;
    for (const WrestlerPtr& other : wrestler.Owner().GetWrestlers()) {
        standsBefore = standsBefore && other.get() != &wrestler;
        stronger += other->Talent() > talent || (standsBefore && other->Talent() == talent);
    }
    return stronger < wrestlersWithArrow;
}

void FillSample(WrestlerTileScript& tile) {
    tile.TileMode = Mode::RosterInventory;
    tile.Populate(SampleRoster::GetWrestler("SS_diva"));
}

}  // namespace

SCREEN("all_wrestler_tile", WrestlerTileScript, FillSample);

void WrestlerTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, TileMode, Slot, portrait, border, classIcon, actionPlate, blank, silhouette, classDisc, shade, padlock);
    FIELDS(f, fightCardBadge, injury, injuryClock, findMarker, boostIcon, selectedFrame, highlight, checkMark,
           advantage, gearGroup);
    FIELDS(f, stars, value, injuryTime, actionText, shardText, healthBar, shardBar, slimShardBar, gearSlots);
    FIELDS(f, lootEdge, haze, stackCount, upgradeArrow, inkText, paperText, gearFilledColor, gearReadyColor,
           gearOpenColor);
    ACTIONS(f, OnClickPortrait);
}

void WrestlerTileScript::Populate(WrestlerPtr wrestler) {
    const bool isAnother = wrestler != Wrestler;
    Wrestler = std::move(wrestler);
    // Must come before the choices: ChooseStatus reads ignoresFightCard and ShowStatus reads
    // isLocked, and both would otherwise still hold what was set for the last wrestler.
    ClearMarks();
    sortDisplay = ChooseSortDisplay();
    status = ChooseStatus();
    ShowFrame();
    ShowStatus();
    ShowSortValue();
    ShowShards();
    ShowGearSlots();
    // Stays after the steps that show the stars, the value, the gear and the slim bar, because the
    // plate hides all four.
    ShowActionPlate();
    const bool isShown = Wrestler && status != Status::Empty;
    SetChecked(isShown && Wrestler->IsChecked);
    ShowLTBoostIcon(isShown && HasIndividualBoost(*Wrestler));
    const int news = GetStackCount();
    stackCount->SetCount(news, isAnother);
    // The arrow gives way to the count bubble. The ranking is tested last because it walks through
    // the whole roster, which the tests before it can spare.
    upgradeArrow->SetActive(isShown && news == 0 && TileMode == Mode::RosterInventory &&
                            Wrestler->IsMoveUpgradeAvailable() && IsAmongStrongest(*Wrestler));
    SetButtonInteractability(GetTap(TileMode) != Tap::Nothing);
}

// Besides the marks it resets the two flags behind them and stops a pending advantage reveal, so
// nothing of the last wrestler turns up late on a tile that is used again.
void WrestlerTileScript::ClearMarks() {
    isLocked = ignoresFightCard = false;
    for (const Ref<SceneObject>& mark : {padlock, selectedFrame, highlight}) mark->SetActive(false);
    SetPortraitGreyed(false);
    UpdateRPSFX(false);
}

// None hides the foot. A null wrestler gives None, which is what lets ShowSortValue use Wrestler
// without a test of its own.
WrestlerSortDisplayType WrestlerTileScript::ChooseSortDisplay() const {
    if (!Wrestler) return SortDisplay::None;
    const SortDisplay ofRoster = GetDisplayOf(Neighbour<RosterContext>().GetPrimarySort());
    switch (TileMode) {
    case Mode::OffensiveSS: return SortDisplay::Class;
    case Mode::RosterInventory:
    case Mode::RosterInventoryNewSS: return ofRoster;
    // These tiles keep the foot for the shard bar, which ShowShards shows when the choice is None;
    // only the collection number displaces it.
    case Mode::RosterInventoryGreyedout:
    case Mode::GetInLoot: return ofRoster == SortDisplay::CollectionID ? ofRoster : SortDisplay::None;
    case Mode::None:
    case Mode::RosterInventorySecret:
    case Mode::MapPortrait: return SortDisplay::None;
    case Mode::MoveMain:
    case Mode::TrainerSelect:
    case Mode::TrainerPreview:
    case Mode::FeudOppSelect:
    case Mode::PreMatchSelect:
    case Mode::PreMatchSelectOpponent: return SortDisplay::Talent;
    default: break;
    }
    // The remaining modes follow the first of the player's saved sorts, not the sort of the
    // surrounding context.
    const std::vector<SortEntry>& saved = GRResourceData::Current().WrestlerSorts;
    return saved.empty() ? SortDisplay::Talent : GetDisplayOf(saved.front().SortType);
}

// The order of the tests is the order of precedence: the mode, the choice of defenders, the fight
// card, the feud, and the health last. So a booked wrestler who is injured shows as InFightCard
// until ignoresFightCard is set. Without a wrestler only Normal or Empty comes out, and ShowHealth
// and ShowShards rely on that when they use Wrestler.
WrestlerDisplayStatus WrestlerTileScript::ChooseStatus() const {
    if (!Wrestler) return TileMode == Mode::PreMatchSelectOpponent ? Status::Normal : Status::Empty;
    switch (TileMode) {
    case Mode::None:
    case Mode::RosterInventorySecret: return Status::Empty;
    case Mode::RosterInventoryGreyedout:
    case Mode::GetInLoot: return Status::Greyedout;
    case Mode::MapPortrait:
    case Mode::TrainerBuild:
    case Mode::TrainerSelect: return Status::Normal;
    default: break;
    }
    // Anybody may defend, whatever his health and his engagements.
    if (Neighbour<RosterContext>().GetCurrentInventoryMode() == RosterMenuMode::PVP_DefenseSelect)
        return Status::Normal;
    if (Wrestler->InFightCard && !ignoresFightCard) return Status::InFightCard;
    if (TileMode == Mode::FeudOppSelect && Wrestler->isDefeatedFF()) return Status::FeudOppInjured;
    return GetHealthStatus(*Wrestler);
}

// Draws in three degrees. Empty leaves the blank with the silhouette, Greyedout puts the portrait
// on the blank, and the others get portrait, border, class and stars. An empty opponent's tile is
// Normal without a wrestler, so it has the blank but no silhouette.
void WrestlerTileScript::ShowFrame() {
    const bool hasPortrait = Wrestler && status != Status::Empty;
    const bool hasFrame = hasPortrait && status != Status::Greyedout;
    blank->SetActive(!hasFrame);
    silhouette->SetActive(status == Status::Empty);
    portrait->GetObject().SetActive(hasPortrait);
    border->GetObject().SetActive(hasFrame);
    classDisc->SetActive(hasFrame);
    SetRarityGroup(hasFrame);
    if (hasPortrait) ShowPortrait(portrait, *Wrestler);
    if (!hasFrame) return;

    const SharedSpritesHolder& sprites = *SharedSpritesHolder::Instance();
    border->SetSprite(sprites.GetRarityFrameSprite(Wrestler->Form->Rarity));
    classIcon->SetSprite(sprites.GetClassIcon(Wrestler->GetMainGemType()));
    SetEarnedStars(*stars, Wrestler->Form->Rarity);
}

void WrestlerTileScript::ShowSortValue() {
    SetTalentGroup(sortDisplay != SortDisplay::None);
    if (sortDisplay == SortDisplay::None) return;
    // Rarity 4 in a full frame takes inkText and rarity 5 takes paperText; a greyed-out tile takes
    // paperText at any rarity.
    const bool isOnDark = status == Status::Greyedout || Wrestler->Form->Rarity >= darkFrameRarity;
    value->SetColor(isOnDark ? paperText : inkText);
    switch (sortDisplay) {
    case SortDisplay::Level: return value->SetText(FillText("!!TILE_LEVEL", {Wrestler->Level()}));
    case SortDisplay::Class: return value->SetText(WrestlerClass::GetClassName(Wrestler->GetMainGemType()));
    case SortDisplay::CollectionID:
        return value->SetText(FillText("!!TILE_NUMBER", {Wrestler->Form->SSGroup->CollectionID}));
    // The default look counts as a skin.
    case SortDisplay::Skin: return value->SetText(FillText("!!TILE_SKINS", {Wrestler->acquiredSkinIDs.size() + 1}));
    default: return OverrideTalent(Wrestler->Talent());
    }
}

// Sets its marks on or off, not just on, so it can be called again whenever the status or the lock
// changes, as OnFrame and SetLockStatus do.
void WrestlerTileScript::ShowStatus() {
    const bool isDown = status == Status::Injured || status == Status::FeudOppInjured;
    const bool canBeWon = status == Status::Greyedout && TileMode == Mode::GetInLoot;
    lootEdge->SetActive(canBeWon);
    shade->SetActive(isLocked || isDown || (status == Status::Greyedout && !canBeWon));
    fightCardBadge->SetActive(status == Status::InFightCard);
    // The padlock stands where the injury's heart would.
    injury->SetActive(isDown && !isLocked);
    healthBar->GetObject().SetActive(status == Status::Healing);
    portrait->SetTint(status == Status::FeudOppInjured ? Color{0.9f, 0, 0, 1} : Color::White());
    ShowHealth();
}

void WrestlerTileScript::ShowHealth() {
    healthShownAt = QZUtils::EpochTime();
    // The injury of somebody who is booked does not end, so there is nothing to count down.
    const bool isRecovering = status == Status::Injured && !Wrestler->InFightCard && !Wrestler->InFactionFeud;
    injuryClock->SetActive(isRecovering);
    if (status == Status::Healing) {
        const BuffedHealth health = GetWrestlerHealthWithTrainerBuffR15(*Wrestler, TileMode == Mode::FeudOppSelect);
        healthBar->SetHealth(health.current, health.max);
    } else if (isRecovering) {
        injuryTime->SetText(CountdownTexts::BuildSeasonDaysString(Wrestler->GetTimeUntilRecoveryFromInjury()));
    } else {
        injuryTime->SetTemplateText("!!INJURED_LABEL");
    }
}

void WrestlerTileScript::OnFrame() {
    // Works at most once per second of the server's clock, and only while the wrestler is hurt;
    // ShowHealth notes the second it has drawn.
    if ((status != Status::Injured && status != Status::Healing) || healthShownAt == QZUtils::EpochTime()) return;
    // The exchange stores the new status and returns the old one. If they are equal, redrawing the
    // figures is enough; a change, say from Injured to Healing, also moves the shade, the heart
    // and the bar, which takes ShowStatus. Once the status is Normal the test above ends the
    // polling.
    const Status before = std::exchange(status, ChooseStatus());
    status == before ? ShowHealth() : ShowStatus();
}

void WrestlerTileScript::ShowShards() {
    const bool isMissing = status == Status::Greyedout;
    const bool isInRoster = Wrestler && TileMode == Mode::RosterInventory && Wrestler->CanPromote();
    // The foot has no room for both the bar and the number in the collection.
    shardBar->GetObject().SetActive(isMissing && sortDisplay == SortDisplay::None);
    // Turned off before the early return, so that a tile used again does not keep the last
    // wrestler's bar.
    slimShardBar->GetObject().SetActive(false);
    if (!isMissing && !isInRoster) return;
    const ShardProgress shards(*Wrestler->Form, GRResourceData::Current());
    haze->SetActive(shards.held == 0);
    slimShardBar->GetObject().SetActive(isInRoster && shards.held > 0);
    (isMissing ? shardBar : slimShardBar)->SetFillAmount(shards.GetFraction());
    shardText->SetText(shards.GetText());
}

void WrestlerTileScript::ShowGearSlots() {
    const bool hasGear = Wrestler && TileMode == Mode::RosterInventory && WrestlerGear::GetTier(*Wrestler);
    gearGroup->SetActive(hasGear && sortDisplay != SortDisplay::Class);
    if (!hasGear) return;
    const bool isComplete = WrestlerGear::IsGearAtMaxLevel(*Wrestler);
    for (int slot = 0; slot < std::ssize(gearSlots); ++slot) {
        gearSlots[slot]->GetObject().SetActive(slot < GetGearSlotCount());
        // With the gear complete, every slot counts as equipped and the slots are not asked one by
        // one.
        const GearSlotState state =
            isComplete ? GearSlotState::GEAR_EQUIPPED : WrestlerGear::GetGearSlotState(*Wrestler, slot);
        const bool isReady = state == GearSlotState::GEAR_EQUIP || state == GearSlotState::GEAR_CRAFT;
        gearSlots[slot]->SetColor(state == GearSlotState::GEAR_EQUIPPED ? gearFilledColor
                                  : isReady                             ? gearReadyColor
                                                                        : gearOpenColor);
    }
}

// Not the same test as Wrestler->CanPromote() in ShowShards: this one asks HasShardsToPromote and
// decides the plate and the bubble, the other one the slim bar.
bool WrestlerTileScript::CanPromote() const {
    return Wrestler && TileMode == Mode::RosterInventory && HasShardsToPromote(*Wrestler);
}

void WrestlerTileScript::ShowActionPlate() {
    const bool isNew = Wrestler && TileMode == Mode::RosterInventoryNewSS;
    const bool hasPlate = isNew || CanPromote();
    findMarker->SetActive(Wrestler && TileMode == Mode::GetInLoot);
    actionPlate->GetObject().SetActive(hasPlate);
    if (!hasPlate) return;
    actionText->SetTemplateText(isNew ? "!!ROSTER_ACTIVATE" : "!!ROSTER_PROMOTE");
    SetRarityGroup(false);
    SetTalentGroup(false);
    gearGroup->SetActive(false);
    slimShardBar->GetObject().SetActive(false);
}

// The bool of CanPromote becomes a count of 1 or 0. A new wrestler gives the bubble's attention
// value instead, and one who is coming soon gives nothing in either mode.
int WrestlerTileScript::GetStackCount() const {
    if (!Wrestler || Wrestler->IsComingSoon) return 0;
    if (TileMode == Mode::RosterInventoryNewSS) return StackBubbleController::attention;
    return CanPromote();
}

void WrestlerTileScript::SetLockStatus(bool lock) {
    isLocked = lock;
    padlock->SetActive(lock);
    // A healthy wrestler keeps the badge after unlocking, since there is no hurt to show instead.
    // Once ignoresFightCard is set it lasts until the next Populate, so locking again does not
    // bring the badge back.
    if (!lock && status == Status::InFightCard && GetHealthStatus(*Wrestler) != Status::Normal) {
        ignoresFightCard = true;
        status = ChooseStatus();
    }
    ShowStatus();
}

// ShowStatus first restores the shade and the badge, so a call with false undoes an earlier true.
// SetLockStatus redraws the status as well and thereby drops the darkening, so darken after
// locking or unlocking.
void WrestlerTileScript::SetDarkenedFilter(bool active) {
    ShowStatus();
    if (!active) return;
    shade->SetActive(true);
    fightCardBadge->SetActive(false);
}

// Only adds the frame: an id that does not match leaves a frame that is already there, and
// ClearMarks takes it off.
bool WrestlerTileScript::SetSelected(std::string_view wrestlerId) {
    if (!Wrestler || Wrestler->Form->ID != wrestlerId) return false;
    selectedFrame->SetActive(true);
    return true;
}

bool WrestlerTileScript::SetSelected(std::span<const std::string> wrestlerIds) {
    return std::ranges::any_of(wrestlerIds, [this](std::string_view id) { return SetSelected(id); });
}

void WrestlerTileScript::SetHighlight(bool shown) {
    highlight->SetActive(shown);
}

void WrestlerTileScript::SetChecked(bool checked) {
    checkMark->SetActive(checked);
}

void WrestlerTileScript::SetPortraitGreyed(bool greyed) {
    portrait->SetEffect(greyed ? PictureEffect::Grey : PictureEffect::None);
}

void WrestlerTileScript::SetRarityGroup(bool shown) {
    stars->GetObject().SetActive(shown);
}

void WrestlerTileScript::SetTalentGroup(bool shown) {
    value->GetObject().SetActive(shown);
}

void WrestlerTileScript::OverrideTalent(int talent) {
    value->SetText(QelLocalization::GetFormattedNumber(talent));
}

void WrestlerTileScript::ShowLTBoostIcon(bool shown) {
    boostIcon->SetActive(shown);
}

void WrestlerTileScript::SetButtonInteractability(bool interactable) {
    SetTappable(*this, interactable);
}

// Stops the running reveal before anything else, so deselecting within the delay means that the
// mark does not light, and selecting again starts the delay anew. Without a line-up screen or a
// wrestler the mark just stays off.
void WrestlerTileScript::UpdateRPSFX(bool selected) {
    revealingAdvantage.Stop();
    advantage->SetActive(false);
    const LineupHost* host = selected && Wrestler ? LineupHost::Find() : nullptr;
    if (!host) return;
    const std::vector<WrestlerPtr> opponents = host->GetOpponents();
    const auto isBeaten = [&](const WrestlerPtr& other) {
        // Empty places among the opponents are null and are passed over, but they still use up one
        // of the two that are looked at: if the first is null, only the second can count.
        return other && RPS::IsStrongAgainst(*Wrestler->Form, *other->Form);
    };
    if (std::ranges::any_of(opponents | std::views::take(2), isBeaten))
        revealingAdvantage = StartRoutine(RevealAdvantage());
}

Routine WrestlerTileScript::RevealAdvantage() {
    co_await Seconds(advantageDelay);
    advantage->SetActive(true);
}

void WrestlerTileScript::OnClickPortrait() {
    // An empty tile answers only in the two pre-match modes. Both lead to the callback, so
    // PickForLineup is never reached from here without a wrestler.
    if (!Wrestler && TileMode != Mode::PreMatchSelect && TileMode != Mode::PreMatchSelectOpponent) return;
    switch (GetTap(TileMode)) {
    case Tap::MakeCurrent: return GRResourceData::Current().SetCurrentWrestler(Wrestler, 0);
    case Tap::Pick: return PickForLineup();
    case Tap::Callback: return OnClickCallback(this);
    case Tap::SelectSlot:
        if (LineupHost* host = LineupHost::Find()) host->SelectSlot(Slot);
        return;
    case Tap::Nothing: return;
    }
}

void WrestlerTileScript::PickForLineup() {
    LineupHost* host = LineupHost::Find();
    if (!host || isLocked) return SimplePopupController::PlayErrorSound();
    const int slot = host->GetSelectedSlot();
    if (!CanHeFightThisMatch(*Wrestler, host->GetSlotRequirement(slot))) return SimplePopupController::PlayErrorSound();
    // The two SS modes put him into the slot through the host, while the prep screen makes him the
    // player's current wrestler for that slot. The host is told in both cases, and after the
    // change, so that it sees the new line-up.
    if (TileMode == Mode::OffensiveSSWrestlerSelect || TileMode == Mode::DefensiveSSWrestlerSelect) {
        host->Place(Wrestler, slot);
    } else {
        GRResourceData::Current().SetCurrentWrestler(Wrestler, slot);
    }
    host->OnLineupChanged();
}
