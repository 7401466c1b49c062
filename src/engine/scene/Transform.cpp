/*
 * Stores a pose relative to the parent and derives the world pose from the chain above. World
 * setters convert into the parent's space and go through the local ones, which ignore equal values
 * and otherwise call OnPoseChanged. That marks the matrices of the subtree stale, and
 * GetWorldMatrix rebuilds them on demand.
 */
#include "engine/scene/Transform.h"

#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"

void Transform::Describe(Fields& f) {
    FIELDS(f, localPosition, localRotation, localScale);
}

void Transform::SetLocalPosition(Vec3 position) {
    if (localPosition == position) return;
    localPosition = position;
    if (RectTransform* rect = GetObject().FindRect()) rect->FollowTransform();
    OnPoseChanged();
}

void Transform::SetLocalRotation(Quat rotation) {
    if (localRotation == rotation) return;
    localRotation = rotation;
    OnPoseChanged();
}

void Transform::SetLocalScale(Vec3 scale) {
    if (localScale == scale) return;
    localScale = scale;
    OnPoseChanged();
}

void Transform::SetPosition(Vec3 position) {
    const Transform* parent = FindParent();
    SetLocalPosition(parent ? parent->InverseTransformPoint(position) : position);
}

Quat Transform::GetRotation() const {
    const Transform* parent = FindParent();
    return parent ? parent->GetRotation() * localRotation : localRotation;
}

void Transform::SetRotation(Quat rotation) {
    const Transform* parent = FindParent();
    // World rotation is parent times local, so the parent's is undone from the left: 120 degrees
    // under a parent at 90, about the same axis, leaves 30.
    SetLocalRotation(parent ? glm::inverse(parent->GetRotation()) * rotation : rotation);
}

Vec3 Transform::GetScale() const {
    const Transform* parent = FindParent();
    return parent ? parent->GetScale() * localScale : localScale;
}

void Transform::SetWorldPose(Vec3 position, Quat rotation, Vec3 scale) {
    SetPosition(position);
    SetRotation(rotation);
    const Transform* parent = FindParent();
    const Vec3 parentScale = parent ? parent->GetScale() : Vec3(1);
    // A parent scaled to zero on some axis would mean dividing by zero, so the local scale then
    // stays as it is.
    if (parentScale.x * parentScale.y * parentScale.z != 0) SetLocalScale(scale / parentScale);
}

const Mat4& Transform::GetWorldMatrix() const {
    if (!worldMatrixIsStale) return worldMatrix;
    Mat4 local = glm::mat4_cast(localRotation);
    // The first three columns are the turned axes; scaling them applies the scale before the
    // rotation.
    for (int axis = 0; axis < 3; ++axis) local[axis] *= localScale[axis];
    local[3] = Vec4(localPosition, 1);
    const Transform* parent = FindParent();
    // Asking the parent refreshes its matrix first, so a fresh matrix never lies below a stale
    // one. ForgetWorldMatrix relies on that.
    worldMatrix = parent ? parent->GetWorldMatrix() * local : local;
    worldMatrixIsStale = false;
    return worldMatrix;
}

Vec3 Transform::InverseTransformPoint(Vec3 world) const {
    const glm::mat3 axes(GetWorldMatrix());
    return glm::determinant(axes) == 0 ? Vec3(0) : glm::inverse(axes) * (world - GetPosition());
}

const Transform* Transform::FindParent() const {
    const SceneObject* parent = GetObject().parent;
    // The hidden holder counts as no parent, so a root's local pose is its world pose.
    return parent && !parent->isHiddenRoot ? parent->transform : nullptr;
}

void Transform::OnPoseChanged() {
    ForgetWorldMatrix();
    GetObject().MarkChanged();
}

// Below a stale matrix all are stale, so the walk can stop there.
void Transform::ForgetWorldMatrix() {
    if (std::exchange(worldMatrixIsStale, true)) return;
    for (const auto& child : GetObject().GetChildren()) child->transform->ForgetWorldMatrix();
}
