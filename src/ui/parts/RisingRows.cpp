#include <algorithm>

#include "engine/canvas/CanvasGroup.h"
#include "engine/layout/Layout.h"
#include "engine/layout/LayoutElement.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"

namespace {

constexpr float riseHeight = 40;
constexpr float riseSeconds = 0.18f;
constexpr float rowDelay = 0.03f;
constexpr float totalSeconds = 0.4f;

/// Has the children of its object rise into their places one after another, from the top down, as soon as there are
/// any and they can be seen. It does so again whenever it is switched on.
class RisingRows : public Component {
public:
    /// A list has placed its cells by then.
    static constexpr int executionOrder = 2;

    void OnEnable() override { isWaiting = true; }
    void OnDisable() override { Pose(totalSeconds); }

    void OnLateFrame() override {
        if (isWaiting && CanvasGroup::GetInheritedAlpha(GetObject()) > 0) CollectRows();
        if (rows.empty()) return;
        Layout::Update();
        Pose(age);
        age += World::GetClock().GetRealFrameTime();
    }

private:
    struct Row {
        Ref<RectTransform> rect;
        Ref<CanvasGroup> group;
        float fullAlpha;
        float delay = 0;
        /// The row belongs at `home` and was last put at `posed`.
        Vec2 home{0};
        std::optional<Vec2> posed{};
    };

    static bool IsRow(const SceneObject& child) {
        const Ref<LayoutElement> element = child.GetComponent<LayoutElement>();
        return child.IsActiveSelf() && child.FindRect() && !(element && element->IgnoresLayout());
    }

    void CollectRows() {
        for (const auto& child : GetObject().GetChildren()) {
            if (!IsRow(*child)) continue;
            const Ref<CanvasGroup> group = child->GetOrAddComponent<CanvasGroup>();
            rows.push_back({child->GetRect(), group, group->GetAlpha()});
        }
        if (rows.empty()) return;
        Layout::Update();
        std::ranges::stable_sort(rows, {}, [](const Row& row) { return -row.rect->GetWorldRect().GetCenter().y; });
        const float step = std::min(rowDelay, (totalSeconds - riseSeconds) / static_cast<float>(rows.size()));
        for (size_t i = 0; i < rows.size(); ++i) rows[i].delay = step * static_cast<float>(i);
        isWaiting = false;
        age = 0;
    }

    void Pose(float seconds) {
        for (Row& row : rows) {
            if (!row.rect) continue;
            // A layout or a list may have given the row a new place since the last frame.
            const Vec2 position = row.rect->GetAnchoredPosition();
            if (position != row.posed) row.home = position;
            const float wayLeft = 1 - std::clamp((seconds - row.delay) / riseSeconds, 0.0f, 1.0f);
            row.posed = row.home - Vec2(0, riseHeight * wayLeft * wayLeft);
            row.rect->SetAnchoredPosition(*row.posed);
            row.group->SetAlpha(row.fullAlpha * (1 - wayLeft));
        }
        if (seconds >= totalSeconds) rows.clear();
    }

    std::vector<Row> rows;
    bool isWaiting = false;
    float age = 0;
};
COMPONENT(RisingRows);

}  // namespace
