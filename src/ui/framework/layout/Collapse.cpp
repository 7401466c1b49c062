#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/layout/LayoutElement.h"
#include "engine/layout/LayoutGroup.h"
#include "engine/templates/TemplateNode.h"
#include "engine/text/Label.h"

namespace {

/// Hides its object and takes it out of the layout while it has nothing to show: a label without text, an image
/// without sprite, a group with only such things in it. Whether the object is switched on stays the code's business.
class Collapse : public Component {
public:
    void OnCreate() override { OnLateFrame(); }

    void OnLateFrame() override {
        if (std::exchange(seenRevision, GetObject().GetRevision()) == GetObject().GetRevision()) return;
        const bool isEmpty = IsEmpty(GetObject());
        const Ref<LayoutElement> element = GetComponent<LayoutElement>();
        if (element->IgnoresLayout() == isEmpty) return;
        element->SetIgnoreLayout(isEmpty);
        GetComponent<CanvasGroup>()->SetAlpha(isEmpty ? 0 : 1);
        GetComponent<CanvasGroup>()->SetBlocksRaycasts(!isEmpty);
    }

private:
    static bool IsEmpty(const SceneObject& object) {
        if (const Ref<Label> label = object.GetComponent<Label>()) return label->GetText().empty();
        const Ref<Image> image = object.GetComponent<Image>();
        if (image && !object.GetComponent<LayoutGroup>()) return !image->GetShownSprite();
        return std::ranges::all_of(object.GetChildren(), [](const auto& child) {
            return !child->IsActiveSelf() || (child->template GetComponent<Collapse>() && IsEmpty(*child));
        });
    }

    std::optional<uint64_t> seenRevision;
};

void BuildCollapse(TemplateNode& node, JsonView wanted) {
    if (!wanted.AsBool()) return;
    SceneObject& object = node.GetObject();
    object.GetRect();
    object.GetOrAddComponent<LayoutElement>();
    object.GetOrAddComponent<CanvasGroup>();
    object.GetOrAddComponent<Collapse>();
}
TEMPLATE_WORD("collapse", BuildCollapse);

}  // namespace
