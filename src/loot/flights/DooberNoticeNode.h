#pragma once

#include "engine/base/Ref.h"
#include "ui/framework/notices/BasicNoticeNode.h"

class SceneObject;
class UITweenController;

/// Keeps the notice queue waiting while an icon flies. It only carries the objects of the flight: whoever queues it
/// plays the tween and completes the notice.
class DooberNoticeNode : public BasicNoticeNode {
public:
    Ref<UITweenController> TweenDoober;
    Ref<SceneObject> StartTarget;
    Ref<SceneObject> EndTarget;
    float CustomFireCompleteInSeconds = 0;

    bool VerifyShowNotice() override { return static_cast<bool>(TweenDoober); }
};
