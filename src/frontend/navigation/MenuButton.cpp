/*
 * Keeps a button in step with whether its menu can be opened and with what there is to notice
 * behind it. `Refresh` alone writes the lock state and the badge; `SetCount` and `DrawAttention`
 * store their value and call it, and `unlocksChanged` triggers it too. Counts arrive through
 * subscriptions, one for each entry of `badgeCounts`.
 */
#include "frontend/navigation/MenuButton.h"

#include <numeric>

#include "engine/canvas/CanvasGroup.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/Button.h"
#include "frontend/navigation/BottomMenuController.h"
#include "profile/StackCountManager.h"
#include "ui/framework/menus/StackBubble.h"
#include "ui/framework/screens/OptionalFields.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(MenuButton);
MAY_BE_LEFT_OUT(MenuButton, badge, lockMark, dimmedWhileLocked, refusalTween, chosenLook, restingLook);

namespace {

constexpr float lockedAlpha = 0.5f;

}  // namespace

void MenuButton::Describe(Fields& f) {
    MenuButtonObject::Describe(f);
    FIELDS(f, badgeCounts, onlyDrawsAttention);
    FIELDS(f, badge, lockMark, dimmedWhileLocked, refusalTween, chosenLook, restingLook);
}

void MenuButton::OnFirstFrame() {
    buttonObject->refused.Connect(this, &MenuButton::OnRefused);
    BottomMenuController::Instance()->unlocksChanged.Connect(this, &MenuButton::Refresh);
    Refresh();

    const Ref<StackCountManager> badges = StackCountManager::Instance();
    // Sized before subscribing, because the callbacks write by index. Without a manager it stays
    // empty and nothing is subscribed.
    counts.resize(badges ? badgeCounts.size() : 0);
    for (size_t i = 0; i < counts.size(); ++i) {
        badges->SubscribeToChanged(badgeCounts[i], {this, [this, i](int newCount) {
                                                        counts[i] = newCount;
                                                        // Each change adds up all the counts again, so 2 and
                                                        // 3 give 5 whichever came last.
                                                        SetCount(std::reduce(counts.begin(), counts.end()));
                                                    }});
    }
}

void MenuButton::SetCount(int newCount) {
    // With `onlyDrawsAttention` a count of 4 turns into the attention mark, while 0 stays 0.
    count = onlyDrawsAttention && newCount > 0 ? StackBubbleController::attention : newCount;
    Refresh();
}

void MenuButton::DrawAttention(bool draws) {
    drawsAttention = draws;
    Refresh();
}

void MenuButton::SetChosen(bool isChosen) {
    chosenLook->SetActive(isChosen);
    restingLook->SetActive(!isChosen);
}

void MenuButton::Refresh() {
    const bool isOpen = BottomMenuController::Instance()->CanOpen(type);
    buttonObject->SetInteractable(isOpen);
    if (lockMark) lockMark->SetActive(!isOpen);
    if (dimmedWhileLocked) dimmedWhileLocked->SetAlpha(isOpen ? 1 : lockedAlpha);
    if (!badge) return;
    // A real count goes before the attention mark, which only fills in for 0.
    const int shown = count == 0 && drawsAttention ? StackBubbleController::attention : count;
    badge->SetCount(isOpen ? shown : 0);
}

void MenuButton::OnRefused() {
    if (refusalTween) refusalTween->Play();
    BottomMenuController::Instance()->HandleOnClickLockedMenu(type);
}
