#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/animation/Curve.h"
#include "engine/base/Math.h"

/// A moment in a clip at which the method `name` of the animated object's components is called.
struct ClipEvent {
    float time = 0;
    std::string name;
    std::string text;
    int intValue = 0;
    float floatValue = 0;
    /// The name of a template or of another asset.
    std::string object;
};

/// A figure's way to a named pose, and its stay there.
struct ClipStep {
    std::string pose;
    /// In seconds.
    float reach = 0;
    float hold = 0;
    /// Below 1, the figure gets only this far from where it was.
    float share = 1;
    /// Moves the figure from its spot; +z is forwards.
    Vec3 move{0};
    /// Scales the figure along a direction and keeps its volume.
    float squash = 1;
    Vec3 squashDirection{0, 1, 0};
    /// From the share of the time to the share of the way.
    Curve ease;
};

/// One part of an object's transform over time, or whether the object is active.
struct ClipTrack {
    enum class Property { Position, Rotation, Scale, Active };

    /// From the animated object; empty for itself.
    std::string path;
    Property property = Property::Position;
    /// One for each axis; an empty one leaves its axis alone. `Active` uses the first, and is on above 0.5.
    std::array<Curve, 3> curves;
};

/// A piece of motion, shared by all who play it: poses for a figure, curves for objects, and events.
struct AnimationClip {
    /// "wrestler/punch" is the clip "punch" of animations/wrestler.json. Throws if there is none.
    static std::shared_ptr<const AnimationClip> Load(std::string_view name);
    static std::shared_ptr<const AnimationClip> Read(std::string_view name, JsonView json);

    std::string name;
    /// In seconds.
    float length = 0;
    bool loops = false;
    std::vector<ClipStep> steps;
    std::vector<ClipTrack> tracks;
    /// Sorted by time.
    std::vector<ClipEvent> events;
};

/// In a template: the clip's name, or the clip itself.
void ReadField(JsonView json, std::shared_ptr<const AnimationClip>& clip);
