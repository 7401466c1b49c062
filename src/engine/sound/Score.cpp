/*
 * Walks through the text of a part word by word and collects notes in seconds. Arrays of lines and
 * phrases lead back into AppendLines, so words reach AppendWord in the order in which they are
 * heard. The position in beats and the last length given carry on across lines, phrases and
 * repeats.
 */
#include "engine/sound/Score.h"

#include <cmath>

#include "engine/base/Log.h"
#include "engine/base/ParseNumber.h"

namespace {

constexpr float accentGain = 1.4f;
constexpr int deepestPhrase = 8;
constexpr float barTolerance = 0.01f;

/// Takes the text up to the first `separator`, and that separator, off the front of `text`.
std::string_view TakeUpTo(std::string_view& text, char separator) {
    const size_t end = text.find(separator);
    const std::string_view taken = text.substr(0, end);
    // Without a separator the whole text is taken and nothing is left, which ends the loops of the
    // callers.
    text.remove_prefix(end == text.npos ? text.size() : end + 1);
    return taken;
}

float ReadNumber(std::string_view text) {
    const std::optional<float> number = ParseNumber<float>(text);
    if (!number || *number < 0) Throw("\"{}\" is no length or octave", text);
    return *number;
}

float ReadPitch(std::string_view name) {
    // The index of a letter is its distance from C in semitones. "Bb3" gives (3 + 1) * 12 + 11 - 1
    // = 58, and "C4" gives 60.
    constexpr std::string_view letters = "C_D_EF_G_A_B";
    // The length is checked first because name[1] is read below. The underscore must be excluded,
    // as the search would find it.
    const size_t step = name.size() < 2 || name[0] == '_' ? letters.npos : letters.find(name[0]);
    if (step == letters.npos) Throw("\"{}\" is no note", name);
    const int accidental = name[1] == '#' ? 1 : name[1] == 'b' ? -1 : 0;
    const float octave = ReadNumber(name.substr(accidental == 0 ? 1 : 2));
    return (octave + 1) * 12 + float(step) + float(accidental);
}

}  // namespace

Score::Score(JsonView recipe, JsonView part) : recipe(recipe), part(part) {
    for (int i = 0; i < part["repeat"].AsInt(1); ++i) AppendLines(part["notes"]);
}

void Score::AppendLines(JsonView lines) {
    if (lines.IsArray()) {
        for (const JsonView line : lines.GetElements()) AppendLines(line);
        return;
    }
    for (std::string_view line = lines.AsText(); !line.empty();) AppendWord(TakeUpTo(line, ' '));
}

void Score::AppendWord(std::string_view word) {
    if (word == "|") return CheckBarLine();
    if (word.starts_with('$')) return AppendPhrase(word.substr(1));
    if (!word.empty()) AppendChord(word);
}

void Score::AppendPhrase(std::string_view name) {
    const JsonView own = part["phrases"][name];
    const JsonView phrase = own ? own : recipe["phrases"][name];
    if (!phrase) Throw("There is no phrase \"{}\"", name);
    // This counts nesting, not uses: a phrase may be played many times in a row, but a ninth level
    // inside one another throws.
    if (++phraseDepth > deepestPhrase) Throw("The phrase \"{}\" contains itself", name);
    AppendLines(phrase);
    --phraseDepth;
}

void Score::AppendChord(std::string_view word) {
    const bool accented = word.ends_with('!');
    // The accent stands last, so it has to go before the length is read: "C4:2!" becomes "C4:2",
    // then "C4" and 2.
    if (accented) word.remove_suffix(1);
    std::string_view chord = TakeUpTo(word, ':');
    // A word without a length keeps the one before it, rests included.
    if (!word.empty()) noteBeats = ReadNumber(word);
    while (!chord.empty() && chord != "-") AppendNote(TakeUpTo(chord, '+'), accented ? accentGain : 1);
    // The time moves on once for the whole chord, so its notes start together; a rest does nothing
    // else.
    beat += noteBeats;
}

void Score::AppendNote(std::string_view name, float gain) {
    const float secondsPerBeat = GetSecondsPerBeat(recipe);
    const float shift = part["transpose"].AsFloat(0);
    const float pitch = ReadPitch(TakeUpTo(name, '>'));
    // The hold changes how long the note sounds, not when the next one starts.
    const float length = noteBeats * secondsPerBeat * part["hold"].AsFloat(1);
    if (!(length > 0)) Throw("A note has no length");
    notes.push_back({.start = float(beat * secondsPerBeat),
                     .length = length,
                     .pitch = pitch + shift,
                     .endPitch = (name.empty() ? pitch : ReadPitch(name)) + shift,
                     .gain = gain});
}

void Score::CheckBarLine() const {
    // The remainder is taken from the nearest bar line, so a sum of rounded lengths may fall
    // slightly short: with 4 beats, 7.995 leaves -0.005 and passes, while 6 leaves -2 and throws.
    const double offset = std::remainder(beat, GetBeatsPerBar(recipe));
    if (std::abs(offset) > barTolerance) Throw("A bar line stands after {} beats", beat);
}
