/*
 * Registers the conditions for `wait` and `expect`. Each function takes its words from the line
 * once and returns a check that owns copies of them, because the check is run later and maybe many
 * times. A check looks its things up anew at each run, so it notices those that come and go. What
 * is not so yet is returned as a complaint, which a wait puts up with; what can never be right is
 * thrown and ends the wait at once.
 */
#include <fmt/format.h>

#include "engine/input/Things.h"
#include "engine/robot/Robot.h"
#include "engine/sound/AudioMixer.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"

namespace {

/// Passes when one of the things at `path` has no complaint.
Robot::Check CheckAny(std::string path, std::function<std::string(SceneObject&)> check) {
    return [=] {
        // This stays the complaint when nothing is found. Otherwise the complaint of the last
        // thing tried is given.
        std::string complaint = fmt::format("there is no {}", path);
        for (const Ref<SceneObject> thing : FindThings(path)) {
            complaint = check(*thing);
            if (complaint.empty()) break;
        }
        return complaint;
    };
}

Robot::Check Exists(ScriptLine& line) {
    // Being found is enough, so the check of the thing itself has nothing to say.
    return CheckAny(line.TakeWord("the thing"), [](SceneObject&) { return ""; });
}
ROBOT_CONDITION("exists", Exists);

Robot::Check Gone(ScriptLine& line) {
    return [path = line.TakeWord("the thing")] { return FindThings(path).empty() ? "" : path + " is still there"; };
}
ROBOT_CONDITION("gone", Gone);

Robot::Check Reachable(ScriptLine& line) {
    return [path = line.TakeWord("the thing")] { return FindReach(path).obstacle; };
}
ROBOT_CONDITION("reachable", Reachable);

Robot::Check Text(ScriptLine& line) {
    const std::string path = line.TakeWord("the thing");
    const bool inPart = line.TakeIf("contains");
    // The text is taken while the lambda is made, after the optional "contains" that stands before
    // it.
    return CheckAny(path, [=, wanted = line.TakeWord("the text")](SceneObject& thing) {
        std::vector<std::string> texts;
        for (const Ref<Label> label : thing.GetComponentsInChildren<Label>(Inactive::Skip)) {
            const std::string& text = texts.emplace_back(label->GetText());
            // One fitting label is enough. Those that did not fit are gathered for the complaint,
            // which shows what was there instead.
            if (inPart ? text.find(wanted) != text.npos : text == wanted) return std::string();
        }
        return fmt::format("{} reads \"{}\"", path, fmt::join(texts, "\", \""));
    });
}
ROBOT_CONDITION("text", Text);

// Turns a field's value into the text that scripts compare. An empty link gives an empty text, so
// a script can ask for that too.
struct ValueWriter {
    std::string operator()(std::monostate) const { Throw("scripts cannot read a field of this kind"); }
    std::string operator()(const Ref<Object>& link) const { return link ? link->GetLogName() : ""; }
    std::string operator()(const auto& value) const { return fmt::to_string(value); }
};

std::string ReadValue(SceneObject& thing, std::string_view field) {
    const FieldPlace place = FindField(thing, field);
    // Thrown rather than returned, since waiting would not bring the field.
    if (!place) Throw("{} has no field {}", thing.GetPath(), field);
    return std::visit(ValueWriter(), place.type->GetValue(place.address));
}

Robot::Check Value(ScriptLine& line) {
    const std::string path = line.TakeWord("the thing");
    const std::string field = line.TakeWord("the field");
    std::function<bool(const std::string&)> fits;
    if (line.TakeIf("between")) {
        fits = [range = line.TakeVec2("the range")](const std::string& value) {
            // Both ends belong to the range. std::stof throws for a value that does not begin with
            // a number, which ends a wait.
            return range[0] <= std::stof(value) && std::stof(value) <= range[1];
        };
    } else {
        // The comparison is between texts, so the script must spell a number the way fmt writes
        // it.
        fits = [wanted = line.TakeWord("the value")](const std::string& value) { return value == wanted; };
    }
    return CheckAny(path, [=](SceneObject& thing) {
        const std::string value = ReadValue(thing, field);
        return fits(value) ? "" : fmt::format("{} of {} is \"{}\"", field, path, value);
    });
}
ROBOT_CONDITION("value", Value);

Robot::Check Heard(ScriptLine& line) {
    return [name = line.TakeWord("the sound")] {
        const AudioMixer& mixer = AudioMixer::Get();
        const bool heard = std::ranges::any_of(mixer.GetVoices(), [&](const std::shared_ptr<Voice>& voice) {
            const std::string_view clip = voice->clip.GetName();
            // A name that ends in a slash stands for a whole folder: "gems/" is met by a clip
            // "gems/pop", while "gems" is not.
            const bool isMeant = name.ends_with('/') ? clip.starts_with(name) : clip == name;
            // A voice that plays silently does not count: a volume of 0.5 in a group with a gain
            // of 0 gives 0.
            return isMeant && voice->playing && voice->volume * mixer.GetGain(voice->group) > 0;
        });
        return heard ? "" : name + " is not heard";
    };
}
ROBOT_CONDITION("heard", Heard);

}  // namespace
