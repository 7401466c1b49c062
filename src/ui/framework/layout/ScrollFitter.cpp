#include "engine/layout/Layout.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/templates/TemplateNode.h"
#include "engine/widgets/ScrollView.h"

namespace {

/// Has a scroll view ask its column for the height of its content, up to a limit. It gives way where room is short.
class ScrollFitter : public Component, public ILayoutElement {
public:
    float limit = 0;

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, limit);
    }

    void OnCreate() override { content = GetComponent<ScrollView>()->content; }

    void OnLateFrame() override {
        const float wanted = std::min(content->GetSize().y, limit);
        if (std::exchange(height, wanted) != wanted) Layout::MarkDirty(GetObject());
    }

    LayoutSize GetLayoutSize(Axis axis) override { return {.min = 0, .preferred = axis == Vertical ? height : -1}; }

private:
    Ref<RectTransform> content;
    float height = 0;
};

void BuildScrollFitter(TemplateNode& node, JsonView limit) {
    const bool isScrollView = node.Has("scroll") || node.GetObject().GetComponent<ScrollView>();
    if (!isScrollView) Throw("It belongs beside the word scroll, or to a list");
    node.GetObject().GetOrAddComponent<ScrollFitter>()->limit = limit.AsFloat();
}
TEMPLATE_WORD("growUpTo", BuildScrollFitter);

}  // namespace
