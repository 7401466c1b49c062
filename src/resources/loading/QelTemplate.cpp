/*
 * Swaps the content of its object for a fresh copy of a template and gives it the pose set here.
 */
#include "resources/loading/QelTemplate.h"

#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "resources/loading/QelTemplateManager.h"

COMPONENT(QelTemplate);

void QelTemplate::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, source, templateOffset, templateScale, useEulerAngles, templateEulerAngles);
}

void QelTemplate::OnFirstFrame() {
    if (source) InstantiateTemplate();
}

void QelTemplate::InstantiateTemplate() {
    // A copy of the list, because destroying the children changes the original.
    const std::vector<Ref<SceneObject>> children = GetObject().CopyChildren();
    const Ref<SceneObject> predecessor = instance || children.empty() ? instance : children.front();
    // Read before anything is destroyed, since the predecessor is among the objects that go.
    const std::string name = predecessor ? predecessor->GetName() : "";
    DestroyInstance();
    for (const Ref<SceneObject> child : children) DestroyNow(child);
    if (!source) return;

    // The prototype is fixed up before it is copied, so that the copy starts out with the result.
    QelTemplateManager::FixTemplate(source.FindPrototype());
    instance = source.Instantiate(GetObject());
    if (!instance) return;
    instance->SetLayerOfSubtree(GetObject().GetLayer());
    if (!name.empty()) instance->SetName(name);
    Transform& pose = instance->GetTransform();
    pose.SetLocalPosition(templateOffset);
    pose.SetLocalScale(templateScale);
    if (useEulerAngles) pose.SetLocalEulerAngles(templateEulerAngles);
}
