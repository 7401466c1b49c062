/*
 * Mirrors a held prop by changing the local scale and rotation of the objects in its configured
 * lists.
 */
#include "superstars/stage/PropScripts.h"

#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"

COMPONENT(PropOptionScript);

void PropOptionScript::PropList::Describe(Fields& f) {
    FIELDS(f, objects, axis, rotation);
}

void PropOptionScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, flips);
}

void PropOptionScript::Flip() {
    for (const PropList& flip : flips) {
        for (const Ref<SceneObject> object : flip.objects) {
            Transform& transform = object->GetTransform();
            // Scale is multiplied but rotation is replaced, so a second call undoes a factor of -1
            // and leaves the rotation as set.
            if (flip.axis != Vec3(0)) transform.SetLocalScale(transform.GetLocalScale() * flip.axis);
            if (flip.rotation != Vec3(0)) transform.SetLocalEulerAngles(flip.rotation);
        }
    }
}
