/*
 * Lets a group fade and block everything below its object. Readers walk up the parents and skip
 * disabled groups, so nothing is stored below. A new alpha marks the object as changed, while a
 * new `interactable` is told to the listeners beneath.
 */
#include "engine/canvas/CanvasGroup.h"

#include <algorithm>

#include "engine/templates/Fields.h"
#include "engine/templates/TemplateNode.h"

namespace {

void BuildGroup(TemplateNode& node, JsonView alpha) {
    node.GetObject().GetOrAddComponent<CanvasGroup>()->SetAlpha(alpha.AsFloat());
}

}  // namespace

COMPONENT(CanvasGroup);
TEMPLATE_WORD("groupAlpha", BuildGroup);

void CanvasGroup::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, alpha, blocksRaycasts, interactable);
}

bool CanvasGroup::AllowsInteraction(SceneObject& object) {
    // Begins at the object itself; one enabled group that forbids it outweighs all others.
    for (Ref<SceneObject> around = object; around; around = around->GetParent()) {
        const Ref<CanvasGroup> group = around->GetComponent<CanvasGroup>();
        if (group && group->IsEnabled() && !group->interactable) return false;
    }
    return true;
}

void CanvasGroup::SetAlpha(float value) {
    // Clamped before comparing: 1.5 on a group at 1 changes nothing and marks nothing.
    value = std::clamp(value, 0.0f, 1.0f);
    if (std::exchange(alpha, value) != value) GetObject().MarkChanged();
}

void CanvasGroup::SetInteractable(bool value) {
    if (std::exchange(interactable, value) != value) TellListeners();
}

void CanvasGroup::OnSwitched() {
    GetObject().MarkChanged();
    // A group that allows interaction makes no difference to listeners when switched, so they are
    // told only if it forbids it.
    if (!interactable && GetObject().IsActiveInHierarchy()) TellListeners();
}

void CanvasGroup::TellListeners() {
    for (auto* listener : GetObject().GetComponentsInChildren<ICanvasGroupListener>(Inactive::Skip)) {
        listener->OnCanvasGroupChanged();
    }
}

float CanvasGroup::GetInheritedAlpha(const SceneObject& object) {
    float product = 1;
    // Counts the object's own group as well: 0.5 there and 0.5 on its parent give 0.25.
    for (const SceneObject* above = &object; above; above = above->GetParent().Get()) {
        const Ref<CanvasGroup> group = above->GetComponent<CanvasGroup>();
        if (group && group->IsEnabled()) product *= group->alpha;
    }
    return product;
}
