#include "engine/sound/Score.h"

#include <charconv>
#include <cmath>

#include "engine/base/Log.h"

namespace {

constexpr float accentGain = 1.4f;
constexpr float barTolerance = 0.01f;

/// Takes the text up to the first `separator`, and that separator, off the front of `text`.
std::string_view TakeUpTo(std::string_view& text, char separator) {
    const size_t end = text.find(separator);
    const std::string_view taken = text.substr(0, end);
    text.remove_prefix(end == text.npos ? text.size() : end + 1);
    return taken;
}

float ReadNumber(std::string_view text) {
    float number = 0;
    const auto [end, error] = std::from_chars(text.begin(), text.end(), number);
    if (error != std::errc() || end != text.end() || number < 0) Throw("\"{}\" is no length or octave", text);
    return number;
}

float ReadPitch(std::string_view name) {
    constexpr std::string_view letters = "C_D_EF_G_A_B";
    const size_t step = name.size() < 2 || name[0] == '_' ? letters.npos : letters.find(name[0]);
    if (step == letters.npos) Throw("\"{}\" is no note", name);
    const int accidental = name[1] == '#' ? 1 : name[1] == 'b' ? -1 : 0;
    const float octave = ReadNumber(name.substr(accidental == 0 ? 1 : 2));
    return (octave + 1) * 12 + float(step) + float(accidental);
}

}  // namespace

void Score::Append(std::string_view line) {
    while (!line.empty()) {
        const std::string_view word = TakeUpTo(line, ' ');
        if (word == "|") {
            CheckBarLine();
        } else if (!word.empty()) {
            AppendWord(word);
        }
    }
}

void Score::AppendWord(std::string_view word) {
    const bool accented = word.ends_with('!');
    if (accented) word.remove_suffix(1);
    std::string_view chord = TakeUpTo(word, ':');
    if (!word.empty()) noteBeats = ReadNumber(word);
    while (!chord.empty() && chord != "-") AppendNote(TakeUpTo(chord, '+'), accented ? accentGain : 1);
    beat += noteBeats;
}

void Score::AppendNote(std::string_view name, float gain) {
    const float pitch = ReadPitch(TakeUpTo(name, '>'));
    notes.push_back({.start = float(beat * secondsPerBeat),
                     .length = noteBeats * secondsPerBeat,
                     .pitch = pitch,
                     .endPitch = name.empty() ? pitch : ReadPitch(name),
                     .gain = gain});
}

void Score::CheckBarLine() const {
    if (std::abs(std::remainder(beat, beatsPerBar)) > barTolerance) Throw("A bar line stands after {} beats", beat);
}
