#pragma once

#include "engine/scene/Component.h"

class Label;

/// One line under the top bar of the home screen with the newest message of the global chat. What blocked players say
/// is passed over.
class MiniChatLine : public Component {
public:
    void Describe(Fields& f) override;
    void OnFirstFrame() override;

private:
    void Redraw();

    Ref<SceneObject> pill;
    Ref<Label> line;
};
