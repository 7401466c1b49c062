#pragma once

#include <optional>

#include "engine/base/Color.h"
#include "ui/framework/tweens/UITweener.h"

/// A tween of one value from `from` to `to`. `Kind` is the deriving class.
template <class Kind, class Value>
class ValueTween : public UITweener {
public:
    Value from;
    Value to;

    /// Tweens an object from its present value, with its tween of this kind and of group 0, or with a new one.
    static Ref<Kind> Begin(SceneObject& object, float seconds, Value end);

    void Describe(Fields& f) override;
    virtual Value GetValue() const = 0;
    virtual void SetValue(Value value) = 0;
    void SetStartToCurrentValue() { from = GetValue(); }
    void SetEndToCurrentValue() { to = GetValue(); }
    void RestorePrevious() override {
        if (previous) SetValue(*previous);
    }

protected:
    ValueTween(Value from, Value to) : from(from), to(to) {}
    void OnUpdate(float eased) override;

private:
    std::optional<Value> previous;
};

/// Of the target's canvas group if it has one, else of its graphic.
class TweenAlpha : public ValueTween<TweenAlpha, float> {
public:
    TweenAlpha() : ValueTween(1, 1) {}
    float GetValue() const override;
    void SetValue(float alpha) override;
};

class TweenColor : public ValueTween<TweenColor, Color> {
public:
    TweenColor() : ValueTween(Color::White(), Color::White()) {}
    Color GetValue() const override;
    void SetValue(Color color) override;
};

/// From the target's anchors.
class TweenPosition : public ValueTween<TweenPosition, Vec3> {
public:
    TweenPosition() : ValueTween(Vec3(0), Vec3(0)) {}
    Vec3 GetValue() const override;
    void SetValue(Vec3 position) override;
};

/// Euler angles in degrees.
class TweenRotation : public ValueTween<TweenRotation, Vec3> {
public:
    TweenRotation() : ValueTween(Vec3(0), Vec3(0)) {}
    Vec3 GetValue() const override;
    void SetValue(Vec3 degrees) override;
};

class TweenScale : public ValueTween<TweenScale, Vec3> {
public:
    TweenScale() : ValueTween(Vec3(1), Vec3(1)) {}
    Vec3 GetValue() const override;
    void SetValue(Vec3 scale) override;
};

class TweenWidth : public ValueTween<TweenWidth, float> {
public:
    TweenWidth() : ValueTween(100, 100) {}
    float GetValue() const override;
    void SetValue(float width) override;
};

class TweenHeight : public ValueTween<TweenHeight, float> {
public:
    TweenHeight() : ValueTween(100, 100) {}
    float GetValue() const override;
    void SetValue(float height) override;
};

class TweenImageFill : public ValueTween<TweenImageFill, float> {
public:
    TweenImageFill() : ValueTween(0, 1) {}
    float GetValue() const override;
    void SetValue(float amount) override;
};

/// Of the target's layout element, on the axes that are switched on.
class TweenLayoutElementPreferredSize : public ValueTween<TweenLayoutElementPreferredSize, Vec2> {
public:
    bool useWidth = false;
    bool useHeight = false;

    TweenLayoutElementPreferredSize() : ValueTween(Vec2(0), Vec2(0)) {}
    void Describe(Fields& f) override;
    Vec2 GetValue() const override;
    void SetValue(Vec2 size) override;
};

/// Moves its own object to the world pose of another. Without `from` it starts where it first finds itself.
class TweenTransform : public UITweener {
public:
    Ref<Transform> from;
    Ref<Transform> to;

    void Describe(Fields& f) override;

private:
    struct Pose {
        Vec3 position;
        Quat rotation;
        Vec3 scale;
    };

    static Pose GetPose(const Transform& transform);
    void OnUpdate(float eased) override;

    std::optional<Pose> firstPose;
};

/// A mark in a set of tweens: calls an action after its delay.
class TweenEvent : public UITweener {
public:
    TweenEvent();
    void Describe(Fields& f) override;

private:
    void OnUpdate(float) override {}
    void OnFinish() override { callback.Invoke(GetObject()); }

    ActionCall callback;
};
