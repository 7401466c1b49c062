#pragma once

#include <string_view>
#include <vector>

#include "engine/sound/Recipe.h"

/// Writes down the notes of one part, line after line: "C4:1 E4 G4:.5 - | C4+E4+G4:2! Bb3>F3:2".
/// docs/sounds.md explains the notation.
class Score {
public:
    /// `beatsPerBar` is what each bar line is checked against.
    Score(float secondsPerBeat, float beatsPerBar) : secondsPerBeat(secondsPerBeat), beatsPerBar(beatsPerBar) {}

    /// Throws at the first word that cannot be read, and at a bar line in the middle of a bar.
    void Append(std::string_view line);

    const std::vector<Note>& GetNotes() const { return notes; }

private:
    void AppendWord(std::string_view word);
    void AppendNote(std::string_view name, float gain);
    void CheckBarLine() const;

    float secondsPerBeat;
    float beatsPerBar;
    double beat = 0;
    float noteBeats = 1;
    std::vector<Note> notes;
};
