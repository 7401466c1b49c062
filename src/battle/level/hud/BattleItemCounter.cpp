#include "battle/level/hud/BattleItemCounter.h"

#include "battle/board/view/BoardView.h"
#include "battle/board/view/marks/HudFlights.h"
#include "battle/level/controller/GRGame.h"
#include "battle/level/hud/BoosterIcons.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "loot/tiles/RewardList.h"
#include "profile/inventory/GRResourceData.h"

COMPONENT(BattleItemCounter);

namespace {

constexpr float dialogSeconds = 5;
constexpr std::string_view shardCaptureId = "Consumable_PreMatch_ShardCapture";

}  // namespace

void BattleItemCounter::Describe(Fields& f) {
    BattleCounterIcon::Describe(f);
    FIELDS(f, view, collectBagStates, collectedBadge, collected);
    FIELDS(f, itemDialogeRoot, itemTitleText, itemNoItemRoot, itemBoosterRoot, itemBoosterImage, itemList);
    ACTIONS(f, OnClickCollectedItemButton, OnClickCloseItemDialoge);
}

void BattleItemCounter::Setup(bool hasDrops) {
    GetObject().SetActive(hasDrops);
    view->GetComponent<HudFlights>()->itemCounter = this;
    ShowCount(0);
    OnClickCloseItemDialoge();

    const bool capturesShards =
        std::ranges::count(GRResourceData::Current().SelectedPreMatchConsumabelIDs, shardCaptureId) > 0;
    itemBoosterRoot->SetActive(capturesShards);
    itemBoosterImage->SetSprite(BoosterIcons::Get(shardCaptureId));
}

void BattleItemCounter::OnLateFrame() {
    // The offer of more moves is smaller than the list and would leave a part of it in sight.
    if (closing.IsActive() && GRGame::Instance()->GetCurrentGameState() == GameState::GameOver)
        OnClickCloseItemDialoge();
    if (!view->IsUpToDate()) return;
    const int count = static_cast<int>(GRGame::Instance()->CollectedSpawnItemIndices().size()) - GetDelayCount();
    if (count > collectedItemCount) ShowCount(count);
}

void BattleItemCounter::ShowCount(int count) {
    collectedItemCount = count;
    icon->SetSprite(collectBagStates[std::min<size_t>(count, collectBagStates.size() - 1)]);
    collectedBadge->SetActive(count > 0);
    collected->SetText(std::to_string(count));
    if (closing.IsActive()) ShowItems();
}

void BattleItemCounter::OnClickCollectedItemButton() {
    if (closing.IsActive()) return OnClickCloseItemDialoge();
    ShowItems();
    itemDialogeRoot->SetActive(true);
    closing = StartRoutine(CloseDialogLater());
}

void BattleItemCounter::ShowItems() {
    const GRGame& battle = *GRGame::Instance();
    const std::span<const int> items = battle.CollectedSpawnItemIndices();
    itemTitleText->SetActive(!items.empty());
    itemNoItemRoot->SetActive(items.empty());
    itemList->GetObject().SetActive(!items.empty());
    itemList->Refresh(*battle.GetLevelData(), items);
}

void BattleItemCounter::OnClickCloseItemDialoge() {
    closing.Stop();
    itemDialogeRoot->SetActive(false);
}

Routine BattleItemCounter::CloseDialogLater() {
    co_await Seconds(dialogSeconds);
    itemDialogeRoot->SetActive(false);
}
