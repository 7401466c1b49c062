#include "engine/animation/Curve.h"

#include <algorithm>

#include "engine/base/JsonView.h"
#include "engine/base/Log.h"

namespace {

Curve::Key ReadKey(JsonView json) {
    if (!json.IsArray() || json.GetSize() < 2) Throw("A curve's key needs a time and a value: {}", json.Serialize());
    const std::vector<JsonView> numbers = json.GetElements();
    Curve::Key key{numbers[0].AsFloat(), numbers[1].AsFloat()};
    if (numbers.size() > 2) {
        key.inSlope = numbers[2].AsFloat();
        key.outSlope = numbers.back().AsFloat();
    }
    return key;
}

}  // namespace

Curve::Curve(const std::vector<Key>& keys) {
    for (const Key& key : keys) AddKey(key);
}

Curve Curve::Linear(float startTime, float startValue, float endTime, float endValue) {
    return Curve({Key{startTime, startValue}, Key{endTime, endValue}});
}

Curve Curve::EaseInOut(float startTime, float startValue, float endTime, float endValue) {
    return Curve({Key{startTime, startValue, 0.0f, 0.0f}, Key{endTime, endValue, 0.0f, 0.0f}});
}

void Curve::AddKey(const Key& key) {
    keys.insert(std::ranges::upper_bound(keys, key.time, {}, &Key::time), key);
}

float Curve::Evaluate(float time) const {
    if (keys.empty()) return 0;
    const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
    if (next == keys.begin()) return keys.front().value;
    if (next == keys.end()) return keys.back().value;

    const Key& from = *(next - 1);
    const float span = next->time - from.time;
    const float rise = next->value - from.value;
    const float share = (time - from.time) / span;
    // The straight line, plus what each slope asks for beyond it.
    const float leaving = from.outSlope ? *from.outSlope * span - rise : 0;
    const float arriving = next->inSlope ? *next->inSlope * span - rise : 0;
    return from.value + share * rise + share * (1 - share) * ((1 - share) * leaving - share * arriving);
}

void ReadField(JsonView json, Curve& curve) {
    if (json.IsText()) {
        const std::string_view name = json.AsText();
        if (name != "linear" && name != "easeInOut") Throw("There is no curve \"{}\"", name);
        curve = name == "linear" ? Curve::Linear() : Curve::EaseInOut();
        return;
    }
    curve = {};
    for (const JsonView key : json.GetElements()) curve.AddKey(ReadKey(key));
}
