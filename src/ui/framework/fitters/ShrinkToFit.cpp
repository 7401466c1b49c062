#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"

namespace {

/// Beside a column that grows with its content: shrinks it as far as it would stand out of the parent's height.
class ShrinkToFit : public Component {
public:
    void OnLateFrame() override {
        const float room = GetObject().GetParent()->GetRect().GetSize().y;
        GetTransform().SetLocalScale(Vec3(room / std::max(GetRect().GetSize().y, room)));
    }
};
COMPONENT(ShrinkToFit);

}  // namespace
