#include "modes/lineup/tiles/OpponentCarousel.h"

#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/routines/Waits.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/ScrollView.h"
#include "ui/framework/lists/ScrollLoopController.h"

COMPONENT(OpponentCarousel);

void OpponentCarousel::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, OpponentMatchScroller, loop, OpponentMatchParent, popupParent, cardTemplate, MultipleOppDisplays);
    FIELDS(f, skipArea, DotRoot, DotObject, OpponentNumLabel);
    FIELDS(f, ScrollAutoSpeed, ScrollSnapSpeed, ScrollAutoStartDelay, rideSeconds, ScrollGridVelocityThreshold);
    ACTIONS(f, OnClickOpponentScrollArrow, EndRide);
}

void OpponentCarousel::Show(std::vector<OpponentCard> cards, int stopAtIndex) {
    mScrollRout.Stop();
    mOpponentCount = static_cast<int>(cards.size());
    stopIndex = std::clamp(stopAtIndex, 0, std::max(mOpponentCount - 1, 0));
    while (std::ssize(mOpponents) < mOpponentCount) mOpponents.push_back(cardTemplate.Instantiate(OpponentMatchParent));
    while (std::ssize(mDotList) < mOpponentCount) mDotList.push_back(DotObject.Instantiate(DotRoot));

    constexpr int mostDots = 9;  // No more fit between the arrows.
    loop->objs.clear();
    for (int i = 0; i < std::ssize(mOpponents); ++i) {
        const Ref<PVPOpponentMatchTileScript> card = mOpponents[i];
        const bool isUsed = i < mOpponentCount;
        card->GetObject().SetActive(isUsed);
        mDotList[i]->GetObject().SetActive(isUsed && mOpponentCount <= mostDots);
        if (!isUsed) continue;
        card->GetRect().SetAnchoredPosition({i * (loop->cellSize.x + loop->spacing.x), 0});
        card->Populate(std::move(cards[i]), popupParent);
        loop->objs.push_back(card->GetObject());
    }
    loop->Init();
    for (const Ref<SceneObject>& display : MultipleOppDisplays) display->SetActive(mOpponentCount > 1);

    // One full round away from the first, the ring looks the same.
    loop->JumpTo(mOpponentCount);
    mCurOpponentIndex = 0;
    ShowChosen();
    isRiding = mOpponentCount > 1;
    isRiding ? void(mScrollRout = StartRoutine(ScrollAuto(stopIndex))) : EndRide();
}

const OpponentCard* OpponentCarousel::GetChosen() const {
    return mOpponentCount > 0 ? &mOpponents[mCurOpponentIndex]->GetCard() : nullptr;
}

void OpponentCarousel::OnFrame() {
    if (mOpponentCount == 0) return;
    if (std::exchange(mCurOpponentIndex, loop->GetCentredCell()) != mCurOpponentIndex) ShowChosen();
    const bool isDragged = OpponentMatchScroller->IsDragging();
    const float speed = OpponentMatchScroller->GetVelocity().x;
    // Only the wheel moves a ring that nobody drags and that does not glide.
    const bool isWheeled = !isDragged && !wasDragged && !mScrollRout.IsActive() && speed != 0;
    if (isWheeled) return OnClickOpponentScrollArrow(speed < 0);
    if (std::exchange(wasDragged, isDragged) == isDragged) return;
    mScrollRout.Stop();
    if (!isDragged) mScrollRout = StartRoutine(Snap());
}

void OpponentCarousel::ShowChosen() {
    for (int i = 0; i < std::ssize(mDotList); ++i)
        mDotList[i]->SetColor(i == mCurOpponentIndex ? Color::White() : Color{1, 1, 1, 0.35f});
    OpponentNumLabel->SetText(FillText("!!PVP_OPPONENT_NUMBER", {mCurOpponentIndex + 1, mOpponentCount}));
    turned.Raise();
}

Routine OpponentCarousel::ScrollAuto(int stopAtIndex) {
    OpponentMatchScroller->SetEnabled(false);
    skipArea->SetActive(true);
    settled.Raise();
    co_await Seconds(ScrollAutoStartDelay);
    co_await loop->GlideTo(stopAtIndex, rideSeconds);
    EndRide();
}

void OpponentCarousel::EndRide() {
    mScrollRout.Stop();
    isRiding = false;
    loop->JumpTo(stopIndex);
    if (std::exchange(mCurOpponentIndex, stopIndex) != stopIndex) ShowChosen();
    skipArea->SetActive(false);
    OpponentMatchScroller->SetEnabled(mOpponentCount > 1);
    settled.Raise();
}

Routine OpponentCarousel::Snap() {
    const int last = mCurOpponentIndex;
    while (glm::length(OpponentMatchScroller->GetVelocity()) > ScrollGridVelocityThreshold && mCurOpponentIndex == last)
        co_await NextFrame();
    co_await Glide(0);
}

void OpponentCarousel::OnClickOpponentScrollArrow(bool forward) {
    if (isRiding) return;
    mScrollRout.Stop();
    mScrollRout = StartRoutine(Glide(forward ? 1 : -1));
}

Routine OpponentCarousel::Glide(int step) {
    OpponentMatchScroller->SetVelocity(Vec2(0));
    const float speed = step == 0 ? ScrollSnapSpeed : ScrollAutoSpeed;
    co_await loop->GlideTo(loop->GetCurrentIndex() + step, loop->cellSize.x / speed);
    settled.Raise();
}
