#pragma once

#include "engine/base/Completion.h"
#include "engine/base/Ref.h"
#include "ui/framework/notices/BasicNoticeNode.h"

class UITweenController;

/// Keeps other notices waiting while icons fly. It plays nothing itself: whoever queues it hears that its turn has
/// come, plays the tween, and completes the notice.
class DooberNoticeNode : public BasicNoticeNode {
public:
    DooberNoticeNode(Ref<UITweenController> tween, Completion begun)
        : TweenDoober(std::move(tween)), begun(std::move(begun)) {}

    /// There is nothing to wait for without a tween.
    bool VerifyShowNotice() override {
        if (TweenDoober) begun.Done();
        return static_cast<bool>(TweenDoober);
    }
    /// The player may go on meanwhile.
    bool LetsScreensIn() const override { return true; }

private:
    Ref<UITweenController> TweenDoober;
    Completion begun;
};
