/*
 * Builds clips from JSON and finds named ones in controller files. `Read` collects steps, tracks
 * and events, sorts the events and only then measures the length, which relies on that order.
 * `ReadField` lets a template give either a name, which goes through `Load`, or a whole clip,
 * which goes through `Read`.
 */
#include "engine/animation/AnimationClip.h"

#include <algorithm>

#include "engine/animation/AnimatorController.h"
#include "engine/base/JsonView.h"
#include "engine/base/Log.h"

namespace {

// A step is an array such as ["crouch", 0.2, 0.1, {"share": 0.5}]: the pose, the time to reach it,
// the time to hold it and an optional object. What the object leaves out keeps the default of
// `ClipStep`, except that the ease becomes `EaseInOut`.
ClipStep ReadStep(JsonView json) {
    const std::vector<JsonView> parts = json.GetElements();
    if (parts.size() < 3) Throw("A step needs a pose and two times: {}", json.Serialize());
    const JsonView more = parts.size() > 3 ? parts[3] : JsonView();
    ClipStep step{std::string(parts[0].AsText()), parts[1].AsFloat(), parts[2].AsFloat()};
    step.share = more["share"].AsFloat(step.share);
    step.move = more["move"].AsVec3(step.move);
    step.squash = more["squash"].AsFloat(step.squash);
    // `along` need not have unit length, but it must not be zero.
    step.squashDirection = glm::normalize(more["along"].AsVec3(step.squashDirection));
    step.ease = Curve::EaseInOut();
    if (more["ease"]) ReadField(more["ease"], step.ease);
    return step;
}

ClipTrack::Property ReadProperty(std::string_view name) {
    if (name == "position") return ClipTrack::Property::Position;
    if (name == "rotation") return ClipTrack::Property::Rotation;
    if (name == "scale") return ClipTrack::Property::Scale;
    if (name == "active") return ClipTrack::Property::Active;
    Throw("A clip cannot move \"{}\"", name);
}

ClipTrack ReadTrack(JsonView json) {
    ClipTrack track{std::string(json["path"].AsText("")), ReadProperty(json["property"].AsText())};
    constexpr std::array<std::string_view, 3> axes{"x", "y", "z"};
    for (size_t axis = 0; axis < axes.size(); ++axis) {
        // An axis's own curve wins over `all`, so `all` together with `y` gives x and z the shared
        // curve.
        ReadField(json[axes[axis]] ? json[axes[axis]] : json["all"], track.curves[axis]);
    }
    return track;
}

ClipEvent ReadEvent(JsonView json) {
    return {json["time"].AsFloat(), std::string(json["name"].AsText()), std::string(json["text"].AsText("")),
            json["int"].AsInt(0),   json["float"].AsFloat(0),           std::string(json["object"].AsText(""))};
}

float MeasureLength(const AnimationClip& clip) {
    float length = 0;
    // Steps run one after another, so their times add up, while tracks run beside them: two steps
    // of 0.3 seconds and a curve that ends at 0.8 give 0.8.
    for (const ClipStep& step : clip.steps) length += step.reach + step.hold;
    for (const ClipTrack& track : clip.tracks) {
        for (const Curve& curve : track.curves) length = std::max(length, curve.GetEndTime());
    }
    return clip.events.empty() ? length : std::max(length, clip.events.back().time);
}

}  // namespace

std::shared_ptr<const AnimationClip> AnimationClip::Load(std::string_view name) {
    // The last slash parts the file from the clip, so the file's name may hold slashes itself.
    const size_t slash = name.rfind('/');
    if (slash == std::string_view::npos) Throw("The clip \"{}\" lacks the name of its file", name);
    const auto file = AnimatorController::Load(name.substr(0, slash));
    const auto found = file->clips.find(name.substr(slash + 1));
    if (found == file->clips.end()) Throw("There is no clip \"{}\"", name);
    return found->second;
}

std::shared_ptr<const AnimationClip> AnimationClip::Read(std::string_view name, JsonView json) {
    auto clip = std::make_shared<AnimationClip>();
    clip->name = name;
    clip->loops = json["loop"].AsBool(false);
    for (const JsonView step : json["steps"].GetElements()) clip->steps.push_back(ReadStep(step));
    for (const JsonView track : json["tracks"].GetElements()) clip->tracks.push_back(ReadTrack(track));
    for (const JsonView event : json["events"].GetElements()) clip->events.push_back(ReadEvent(event));
    // Events at the same time keep their order in the JSON.
    std::ranges::stable_sort(clip->events, {}, &ClipEvent::time);
    // The JSON can lengthen a clip, for instance to rest at its end, but cannot cut it short.
    clip->length = std::max(json["length"].AsFloat(0), MeasureLength(*clip));
    if (clip->loops && clip->length <= 0) Throw("The clip \"{}\" loops but takes no time", name);
    return clip;
}

void ReadField(JsonView json, std::shared_ptr<const AnimationClip>& clip) {
    clip = json.IsText() ? AnimationClip::Load(json.AsText()) : AnimationClip::Read(json["name"].AsText(""), json);
}
