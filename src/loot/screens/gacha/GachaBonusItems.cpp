#include "loot/screens/gacha/GachaBonusItems.h"

#include "core/text/FillText.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/routines/Waits.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/tiles/ItemTileScript.h"
#include "loot/tables/GachaEventData.h"
#include "net/protocol/LootRecords.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/tweens/Ramp.h"

COMPONENT(GachaBonusItems);

namespace {

constexpr float turnFadeSeconds = 0.2f;
constexpr float turnSeconds = 3;
constexpr float expandFadeSeconds = 0.1f;
constexpr float growSeconds = 0.15f;

}  // namespace

void GachaBonusItems::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, tileTemplate, tray, bonusButton, conditionText, progress, autoHideTime);
    ACTIONS(f, OnClickBonusButton);
}

void GachaBonusItems::Populate(const GachaEventData& event, const GachaDetailInfo& info) {
    Clear();
    for (const GachaDetailInfo::Bonus& bonus : info.rewardList) {
        const auto reward = info.isAvailable ? RewardEntry::TryMake(bonus.item, bonus.amount) : std::nullopt;
        if (!reward) continue;
        tiles.push_back(tileTemplate.Instantiate(tray->GetObject()));
        tiles.back()->GetComponentInChildren<ItemTileScript>()->Populate(*reward, ItemNumberOrientation::Overlapping);
    }
    GetObject().SetActive(!tiles.empty());
    if (tiles.empty()) return;
    conditionText->SetTemplateText(event.BonusDescription);
    progress->SetText(info.requiredSpins > 0 ? FillText("{0} / {1}", {info.claimed, info.requiredSpins}) : "");
    SpreadTiles(0);
    StartBonusCycle();
}

void GachaBonusItems::Clear() {
    for (RoutineHandle* routine : {&cycle, &expanding, &autoHide}) routine->Stop();
    for (const Ref<CanvasGroup>& tile : tiles) Destroy(tile->GetObject());
    tiles.clear();
    activeIndex = 0;
    isOpen = false;
}

void GachaBonusItems::StartBonusCycle() {
    bonusButton->SetActive(tiles.size() > 1);
    cycle = StartRoutine(CycleBonus());
}

Routine GachaBonusItems::CycleBonus() {
    for (;; activeIndex = (activeIndex + 1) % std::ssize(tiles)) {
        for (int index = 0; index < std::ssize(tiles); ++index)
            tiles[index]->GetObject().SetActive(index == activeIndex);
        co_await Ramp(0, 1, turnFadeSeconds, {this, &GachaBonusItems::SetOpacity});
        if (tiles.size() == 1) co_return;
        co_await Seconds(turnSeconds);
        co_await Ramp(1, 0, turnFadeSeconds, {this, &GachaBonusItems::SetOpacity});
    }
}

void GachaBonusItems::OnClickBonusButton() {
    isOpen = !isOpen;
    autoHide.Stop();
    if (isOpen) autoHide = CallLater(autoHideTime, [this] { OnClickBonusButton(); });
    expanding = StartRoutine(ExpandBonusSequence(isOpen));
}

Routine GachaBonusItems::ExpandBonusSequence(bool isExpanding) {
    const InputLock::Hold lock;
    cycle.Stop();
    co_await Ramp(1, 0, expandFadeSeconds, {this, &GachaBonusItems::SetOpacity});
    for (const Ref<CanvasGroup>& tile : tiles) tile->GetObject().SetActive(true);
    co_await Ramp(isExpanding ? 0 : 1, isExpanding ? 1 : 0, growSeconds, {this, &GachaBonusItems::SpreadTiles});
    if (!isExpanding) co_return StartBonusCycle();
    bonusButton->SetActive(false);
    co_await Ramp(0, 1, expandFadeSeconds, {this, &GachaBonusItems::SetOpacity});
}

void GachaBonusItems::SetOpacity(float alpha) {
    for (const Ref<CanvasGroup>& tile : tiles) tile->SetAlpha(alpha);
}

void GachaBonusItems::SpreadTiles(float spread) {
    float next = 0;
    for (const Ref<CanvasGroup>& tile : tiles) {
        RectTransform& place = tile->GetRect();
        place.SetAnchoredPosition({next, 0});
        next += place.GetSizeDelta().x * spread;
    }
    const float lastWidth = tiles.back()->GetRect().GetSizeDelta().x;
    tray->SetSizeDelta({tiles.back()->GetRect().GetAnchoredPosition().x + lastWidth, tray->GetSizeDelta().y});
}
