/*
 * Turns a recipe in JSON into the plain structure that the synthesiser renders. Recipe::Read
 * settles the length and the overall settings first, then resolves the instrument of a part to a
 * list of tones and has Score turn its words into timed notes. Unknown names throw, so a misspelt
 * key is reported rather than ignored.
 */
#include "engine/sound/Recipe.h"

#include "engine/base/EnumNames.h"
#include "engine/base/Log.h"
#include "engine/sound/Score.h"

ENUM_NAMES(Tone::Wave, Sine, Saw, Noise);
ENUM_NAMES(Tone::Filter, None, Low, Band);

namespace {

constexpr float longestRecipe = 600;

// Pointers to members let a single branch of ReadTone fill these fields; another float needs just
// an entry here.
const std::map<std::string_view, float Tone::*> toneNumbers = {
    {"gain", &Tone::gain},           {"ratio", &Tone::ratio},
    {"detune", &Tone::detune},       {"attack", &Tone::attack},
    {"decay", &Tone::decay},         {"sustain", &Tone::sustain},
    {"release", &Tone::release},     {"flutter", &Tone::flutter},
    {"bend", &Tone::bend},           {"bendTime", &Tone::bendTime},
    {"vibrato", &Tone::vibrato},     {"cutoff", &Tone::cutoff},
    {"opening", &Tone::opening},     {"cutoffRatio", &Tone::cutoffRatio},
    {"resonance", &Tone::resonance},
};

template <class Enum>
Enum ReadChoice(JsonView name) {
    const std::optional<Enum> choice = ParseEnum<Enum>(name.AsText());
    if (!choice) Throw("There is no wave or filter \"{}\"", name.AsText());
    return *choice;
}

Tone ReadTone(JsonView json) {
    // Keys that are absent keep the defaults of Tone.
    Tone tone;
    for (const auto& [key, value] : json.GetMembers()) {
        if (key == "wave") {
            tone.wave = ReadChoice<Tone::Wave>(value);
        } else if (key == "filter") {
            tone.filter = ReadChoice<Tone::Filter>(value);
        } else if (key == "voices") {
            tone.voices = value.AsInt();
        } else if (toneNumbers.contains(key)) {
            tone.*toneNumbers.at(key) = value.AsFloat();
        } else {
            Throw("A tone has no \"{}\"", key);
        }
    }
    return tone;
}

std::vector<Tone> ReadInstrument(std::string_view name, JsonView instruments) {
    if (!instruments[name]) Throw("There is no instrument \"{}\"", name);
    std::vector<Tone> tones;
    for (const JsonView tone : instruments[name].GetElements()) tones.push_back(ReadTone(tone));
    return tones;
}

}  // namespace

Recipe Recipe::Read(JsonView json, JsonView instruments) {
    const float secondsPerBar = Score::GetBeatsPerBar(json) * Score::GetSecondsPerBeat(json);
    // The bars matter when no seconds are given: 8 bars of 4 beats at tempo 120 last 8 * 4 * 0.5 =
    // 16 s. With neither, the length is 0 and is refused below.
    Recipe recipe{.seconds = json["seconds"].AsFloat(json["bars"].AsFloat(0) * secondsPerBar),
                  .peak = json["peak"].AsFloat(),
                  .hall = json["hall"].AsFloat(0),
                  .stereo = json["stereo"].AsBool(false),
                  .seamless = json["seamless"].AsBool(false)};
    // Asking for the good range and negating it refuses a length that is not a number as well.
    if (!(recipe.seconds > 0 && recipe.seconds <= longestRecipe)) Throw("A sound cannot last {} s", recipe.seconds);

    for (const JsonView part : json["parts"].GetElements()) {
        // The tones are copied into the part, so the JSON is not needed afterwards. The pan is
        // limited because the synthesiser takes the roots of 1 - pan and 1 + pan.
        recipe.parts.push_back({.instrument = ReadInstrument(part["play"].AsText(), instruments),
                                .notes = Score(json, part).GetNotes(),
                                .gain = part["gain"].AsFloat(1),
                                .pan = std::clamp(part["pan"].AsFloat(0), -1.f, 1.f)});
    }
    return recipe;
}
