#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

/// Where an object stands: its pose within its parent ("local"), and from that its pose in the world.
/// Every object has exactly one.
class Transform final : public Component {
public:
    void Describe(Fields& f) override;

    Vec3 GetLocalPosition() const { return localPosition; }
    void SetLocalPosition(Vec3 position);
    Quat GetLocalRotation() const { return localRotation; }
    void SetLocalRotation(Quat rotation);
    Vec3 GetLocalEulerAngles() const { return ToEulerDegrees(localRotation); }
    void SetLocalEulerAngles(Vec3 degrees) { SetLocalRotation(FromEulerDegrees(degrees)); }
    Vec3 GetLocalScale() const { return localScale; }
    void SetLocalScale(Vec3 scale);

    Vec3 GetPosition() const { return Vec3(GetWorldMatrix()[3]); }
    void SetPosition(Vec3 position);
    Quat GetRotation() const;
    void SetRotation(Quat rotation);
    Vec3 GetEulerAngles() const { return ToEulerDegrees(GetRotation()); }
    void SetEulerAngles(Vec3 degrees) { SetRotation(FromEulerDegrees(degrees)); }
    /// The product of all scales up to the root; exact unless a turned child lies in an unevenly scaled parent.
    Vec3 GetScale() const;
    void SetWorldPose(Vec3 position, Quat rotation, Vec3 scale);

    /// From local space to the world. Computed when asked for, and kept until something above moves.
    const Mat4& GetWorldMatrix() const;
    Vec3 TransformPoint(Vec3 local) const { return Vec3(GetWorldMatrix() * Vec4(local, 1)); }
    /// A transform that is scaled to nothing maps every point to its origin.
    Vec3 InverseTransformPoint(Vec3 world) const;
    Vec3 TransformDirection(Vec3 local) const { return GetRotation() * local; }

private:
    friend class Lifecycle;
    friend class RectTransform;
    friend class SceneObject;

    const Transform* FindParent() const;
    void OnPoseChanged();
    void ForgetWorldMatrix();

    Vec3 localPosition{0};
    Quat localRotation = noRotation;
    Vec3 localScale{1};
    mutable bool worldMatrixIsStale = true;
    mutable Mat4 worldMatrix{1};
};
