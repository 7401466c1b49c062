#include "social/chat/ChatScrollerController.h"

#include "engine/routines/Waits.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/ScrollView.h"
#include "profile/account/GRPlayerData.h"
#include "resources/audio/SoundEffect.h"
#include "social/chat/ChatChannelLoadMoreMessages.h"
#include "social/chat/protocol/ChatEntryInfo.h"
#include "ui/framework/input/InputLock.h"

COMPONENT(ChatScrollerController);

void ChatScrollerController::Describe(Fields& f) {
    MultiViewScrollerController::Describe(f);
    FIELDS(f, messageSound);
}

void ChatScrollerController::OnCreate() {
    MultiViewScrollerController::OnCreate();
    myScroller->GetScrollView().onValueChanged.Connect(this, [this](Vec2) { OnScrolled(); });
}

void ChatScrollerController::OnEnable() {
    StartRoutine(KeepTime());
}

// Each tile tells how long ago something was said.
Routine ChatScrollerController::KeepTime() {
    constexpr double interval = 30;
    while (true) {
        co_await RealSeconds(interval);
        for (const Ref<SceneObject> cell : GetActiveCells()) {
            const auto view = cell->GetComponent<ScrollerTileCellView>();
            view->SetData(view->GetData());
        }
    }
}

bool ChatScrollerController::IsAtEnd() const {
    constexpr float tolerance = 5;
    return myScroller->GetScrollSize() - GetScrollerPos() <= tolerance;
}

void ChatScrollerController::ShowMessages(std::vector<Entry> messages, MakeRecord makeRecord) {
    std::erase_if(messages, [this](const Entry& message) {
        return GRPlayerData::Current().Social.IsUserBlocked(message->UDID) && !HasShown(*message);
    });
    const Entry newest = messages.empty() ? nullptr : messages.back();
    if (newest && !GetData().empty() && !HasShown(*newest)) PlaySoundEffect(messageSound);

    Records records;
    for (const Entry& message : messages) {
        std::shared_ptr<ChatEntryData>& record = recordsByMessage[message.get()];
        if (!record) {
            record = makeRecord(message);
            record->dataPopulateCallback.Connect(this, [](ScrollerTileCellView& cell, ScrollerDataBase& shown) {
                static_cast<ChatEntryData&>(shown).Fill(cell.GetObject());
            });
        }
        records.push_back(record);
    }
    const bool hasSpoken = newest && newest->isUser && std::exchange(lastSpoken, newest) != newest;
    const bool followsEnd = hasSpoken || IsAtEnd();
    const bool hasNewest = !GetData().empty() && !records.empty() && GetData().back() == records.back();
    const float oldSize = myScroller->GetScrollSize();
    SetData(std::move(records));
    Reset(true);
    if (followsEnd) return myScroller->JumpToEnd();
    if (hasNewest) return;
    // What has come is newer than what is read. Moving the content, unlike setting the position, lets a drag or a glide
    // go on.
    RectTransform& content = myScroller->GetContainer();
    content.SetAnchoredPosition(content.GetAnchoredPosition() - Vec2(0, myScroller->GetScrollSize() - oldSize));
}

void ChatScrollerController::OnScrolled() {
    // The wheel comes to rest just before the top.
    constexpr float top = 1;
    if (GetScrollerPos() > top) {
        isArmed = true;
    } else if (std::exchange(isArmed, false)) {
        LoadMoreChatMessages();
    }
}

void ChatScrollerController::LoadMoreChatMessages() {
    if (loading.IsActive() || !loadMore || !loadMore->ShouldLoadMoreChatMessages()) return;
    CancelAutoScroll();
    loading = StartRoutine(LoadPage());
}

void ChatScrollerController::FillView() {
    if (myScroller->GetScrollSize() <= 0) LoadMoreChatMessages();
}

// A page may hold nothing that this list shows, such as messages from blocked players; then the next one is asked for.
Routine ChatScrollerController::LoadPage() {
    OnLoadStatusChanged.Raise(true);
    const size_t countBefore = GetData().size();
    Outcome outcome = Outcome::Done;
    while (outcome == Outcome::Done && GetData().size() == countBefore && loadMore->ShouldLoadMoreChatMessages()) {
        co_await Answer([this](Completion loaded) { loadMore->LoadMoreChatMessages(loaded); }, &outcome);
    }
    OnLoadStatusChanged.Raise(false);
}

void ChatScrollerController::ScrollToPosition(float position) {
    autoScrollToPos = position;
    if (!autoScrolling.IsActive()) autoScrolling = StartRoutine(Glide());
}

void ChatScrollerController::ScrollToEnd() {
    ScrollToPosition(myScroller->GetScrollSize());
}

Routine ChatScrollerController::Glide() {
    constexpr float share = 0.2f;
    constexpr float arrived = 2;
    InputLock::Hold lock;
    while (true) {
        const float target = std::clamp(autoScrollToPos, 0.0f, myScroller->GetScrollSize());
        const float distance = target - GetScrollerPos();
        if (std::abs(distance) <= arrived) break;
        SetScrollerPos(GetScrollerPos() + distance * share);
        co_await PhysicsStep();
    }
    SetScrollerPos(autoScrollToPos);
}
