/*
 * Fills the details tab with stat tiles and keeps them in step with the LevelUpArea below.
 * ShowStats compares the wrestler with a copy that has received the chosen experience, and the
 * difference becomes the gain on the tiles. It runs again when the choice or the inventory
 * changes. After a level-up or a promotion, AnimateStats shows the new state first and then counts
 * up from the old values, matching them to the tiles by index, so the order of ListStats has to
 * stay the same between two calls.
 */
#include "roster/screens/hub/RosterSuperstarDetailsController.h"

#include "engine/layout/Layout.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "icons/SharedSpritesHolder.h"
#include "loot/evolution/EvoSequenceController.h"
#include "profile/SamplePlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "roster/screens/hub/LevelUpArea.h"
#include "superstars/rules/TrainerBuffs.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/overlays/UIToolTipController.h"
#include "ui/framework/screens/ScreenInfo.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

using Stat = RosterSuperstarDetailStatTileController::Stat;

struct GemStat {
    GemType color;
    const char* title;
};
constexpr GemStat gemStatTitles[] = {
    {GemType::Red, "!!PWR"},   {GemType::Blue, "!!AGI"},   {GemType::Black, "!!ATK"},
    {GemType::Green, "!!TEC"}, {GemType::Yellow, "!!RES"}, {GemType::Purple, "!!CHT"},
};
// Talent and health plus six colours make 8, so the tile of the moves has index 8 and the skills
// begin at 9.
constexpr size_t mainStatCount = 2 + std::size(gemStatTitles);
constexpr float drawerGap = 8;
constexpr float doubleTapSeconds = 0.4f;

std::vector<BuffData> GetSkills(const WrestlerItem& wrestler) {
    return TrainerBuffs::GetFilteredBuff(TrainerBuffs::GetActiveBuffsAsTrainer(wrestler, false), TrainerType::User);
}

int GetShownValue(const BuffData& skill) {
    // A fraction of 0.15 is shown as 15, and a reduction appears without its sign. Rounding is
    // needed because a product such as 28.99 would otherwise be cut to 28.
    return static_cast<int>(std::lround(std::abs(skill.Value) * (skill.ParamType == BuffParamType::Percent ? 100 : 1)));
}

Stat DescribeSkill(const BuffData& skill, std::span<const BuffData> nextSkills) {
    // A higher talent brings the same skill from another row.
    const auto next = std::ranges::find_if(nextSkills, [&](const BuffData& other) {
        // The value is left out of the comparison, since it is what a higher talent changes.
        return other.Effect == skill.Effect && other.Gem == skill.Gem && other.ParamType == skill.ParamType;
    });
    // The gain is the difference of the shown numbers: 15 now and 20 next gives 5. A skill without
    // a counterpart gets a gain of 0.
    return {.icon = Sprite::Load("icons/whistle"),
            .title = "!!TRAINER_SKILL",
            .value = GetShownValue(skill),
            .gain = next == nextSkills.end() ? 0 : GetShownValue(*next) - GetShownValue(skill),
            .isPercentage = skill.ParamType == BuffParamType::Percent,
            .onInfoClick = [text = skill.Desc](SceneObject& target) { ToolTip::Explain(target, text); }};
}

/// Lists the tiles of a wrestler, with what he gains by becoming `next`.
std::vector<Stat> ListStats(const WrestlerItem& now, const WrestlerItem& next) {
    std::vector<Stat> stats;
    const auto add = [&](SpritePtr icon, const char* title, int value, int nextValue) {
        stats.push_back({std::move(icon), title, value, nextValue - value});
    };
    add(Sprite::Load("icons/talent"), "!!TALENT_TITLE", now.Talent(), next.Talent());
    add(Sprite::Load("icons/heart"), "!!HP", now.HP(), next.HP());
    for (const auto& [color, title] : gemStatTitles) {
        add(SharedSpritesHolder::Instance()->GetClassIcon(color), title, now.GetStatForGemType(color),
            next.GetStatForGemType(color));
    }
    const int moveCount = now.moves.GetUnlockedAbilityCount();
    // Passing the same count twice gives the moves a gain of 0.
    add(Sprite::Load("icons/move-punch"), "!!HUB_TAB_MOVES", moveCount, moveCount);
    const std::vector<BuffData> nextSkills = GetSkills(next);
    // Tiles come from the skills he has now. A skill that only `next` has is not announced; it
    // gets its tile once he has it.
    for (const BuffData& skill : GetSkills(now)) stats.push_back(DescribeSkill(skill, nextSkills));
    return stats;
}

std::vector<int> GetValues(std::span<const Stat> stats) {
    std::vector<int> values;
    for (const Stat& stat : stats) values.push_back(stat.value);
    return values;
}

/// The wrestler as he was before a promotion whose presentation is over. It is given only once.
WrestlerPtr TakeFormBeforePromotion(const std::string& groupId) {
    const bool isStillToBeShown = EvoSequenceController::ShouldShowPresentation(groupId) != EvoSequenceMode::None ||
                                  EvoSequenceController::IsEvoActive();
    // As long as the presentation waits or runs this returns null and removes nothing, so a later
    // Populate can still pick up the earlier form.
    const WrestlerPtr before = isStillToBeShown ? nullptr : EvoSequenceController::TryGetPrevWrestler(groupId);
    if (before) EvoSequenceController::RemovePromote(groupId);
    return before;
}

/// The next level is on offer at once, and the second half of a double tap must not buy it.
Routine IgnoreSecondTap() {
    // The lock lives as long as this routine and is released when the routine ends.
    InputLock::Hold lock;
    co_await RealSeconds(doubleTapSeconds);
}

ScreenInfo MakeRosterSuperstarDetailsSample() {
    return ScreenInfo().Add("wrestler", MakeSamplePlayer().GetWrestler("CH_oma"));
}

}  // namespace

SCREEN("frontEnd_ss_details", RosterSuperstarDetailsController, MakeRosterSuperstarDetailsSample);

void RosterSuperstarDetailsController::Describe(Fields& f) {
    UITabScreen::Describe(f);
    FIELDS(f, statTileTemplate, statTileGroup, skillTileGroup, drawer, levelUpArea, levelUpDuration,
           delayBetweenStatAnimation);
    ACTIONS(f, OnClickDrawer);
}

void RosterSuperstarDetailsController::Setup() {
    levelUpArea->choiceChanged.Connect(this, &RosterSuperstarDetailsController::ShowStats);
    levelUpArea->leveledUp.Connect(this, &RosterSuperstarDetailsController::OnLeveledUp);
    GRResourceData::Current().onProcessInventoryUpdate.Connect(this,
                                                               &RosterSuperstarDetailsController::OnInventoryChanged);
}

void RosterSuperstarDetailsController::Populate(const ScreenInfo& info) {
    // The previous wrestler is kept for the comparison below, which tells a return to the same one
    // from a switch to another.
    const WrestlerPtr shown = std::exchange(wrestler, info.Get<WrestlerPtr>("wrestler"));
    levelUpArea->GetObject().SetActive(wrestler->IsPlayerOwned());
    const WrestlerPtr before = TakeFormBeforePromotion(wrestler->Form->SSGroupID);
    // Coming back from a popup keeps the player's choice of items.
    shown == wrestler && !before ? levelUpArea->RefreshOwnedAmounts() : levelUpArea->Show(wrestler);
    // Only the values of the earlier form are needed here, so it is compared with itself and its
    // gains are ignored.
    before ? AnimateStats(GetValues(ListStats(*before, *before))) : ShowStats();
}

void RosterSuperstarDetailsController::ShowStats() {
    // The preview is built from saved data, so that adding experience to it leaves the real
    // wrestler as he is. The owner is asked for only when the player owns him.
    WrestlerItem preview(wrestler->SaveToDict(), wrestler->IsPlayerOwned() ? &wrestler->Owner() : nullptr);
    LevelUp::AddXp(preview, levelUpArea->GetChosenXp());
    std::vector<Stat> stats = ListStats(*wrestler, preview);
    // ListStats adds the moves right after the main stats, so this index exists even for a
    // wrestler without skills.
    stats[mainStatCount].onInfoClick = [this](SceneObject& button) { ShowMovesInfo(button); };
    // The values are taken before the loop below moves the stats into their tiles.
    shownValues = GetValues(stats);

    // A tile stays in the group it was created in, which works because its index decides the
    // group. Surplus tiles are hidden below and kept for a wrestler with more skills.
    while (tiles.size() < stats.size())
        tiles.push_back(statTileTemplate.Instantiate(tiles.size() < mainStatCount ? statTileGroup : skillTileGroup));
    for (size_t index = 0; index < tiles.size(); ++index) {
        tiles[index]->GetObject().SetActive(index < stats.size());
        if (index < stats.size()) tiles[index]->Populate(std::move(stats[index]));
    }
}

void RosterSuperstarDetailsController::AnimateStats(std::vector<int> from) {
    // This overwrites `shownValues`. OnLeveledUp passes that very list as `from`, which is why the
    // parameter is a copy and not a reference.
    ShowStats();
    // A skill that is new counts up from 0.
    from.resize(shownValues.size());
    // The tiles start one after another: with a delay of 0.2 seconds, the tile at index 3 begins
    // after 0.6.
    for (size_t index = 0; index < from.size(); ++index)
        tiles[index]->AnimateFrom(from[index], static_cast<float>(index) * delayBetweenStatAnimation, levelUpDuration);
}

void RosterSuperstarDetailsController::OnLeveledUp() {
    // The area chooses for the following level first, since the gains shown at the end of the
    // count depend on that choice.
    levelUpArea->Show(wrestler);
    AnimateStats(shownValues);
    StartRoutine(IgnoreSecondTap());
}

// The inventory of a level-up arrives before its wrestler, so this still shows the stats from which those count up.
void RosterSuperstarDetailsController::OnInventoryChanged(bool /*isPartial*/) {
    // The refresh may choose other items without raising `choiceChanged`, so the stats have to be
    // drawn after it.
    levelUpArea->RefreshOwnedAmounts();
    ShowStats();
}

void RosterSuperstarDetailsController::OnClickDrawer() {
    drawer->GetObject().SetActive(!drawer->GetObject().IsActiveSelf());
}

float RosterSuperstarDetailsController::GetDrawerHeight() const {
    SceneObject& object = drawer->GetObject();
    // A closed drawer needs no room. An open one is measured anew, as the number of skill tiles
    // varies with the wrestler.
    return object.IsActiveSelf() ? Layout::Measure(object, Vertical).preferred + drawerGap : 0;
}

void RosterSuperstarDetailsController::ShowMovesInfo(SceneObject& target) {
    UIToolTipController::Config config{.tailDirection = UIToolTipController::TailDirection::Auto};
    UIToolTipController::Instance()->ShowTemplate(target, config, "frontEnd_moves_tooltip",
                                                  ScreenInfo().Add("wrestler", wrestler).Add("onRoster", true));
}
