#pragma once

#include <string_view>
#include <vector>

#include "engine/base/JsonView.h"
#include "engine/sound/Recipe.h"

/// Reads the notes of one part of a recipe: "C4:1 E4 G4:.5 - | C4+E4+G4:2! Bb3>F3 | $chorus".
/// docs/sounds.md explains the notation.
class Score {
public:
    /// Throws at the first word that cannot be read, and at a bar line in the middle of a bar.
    Score(JsonView recipe, JsonView part);

    static float GetSecondsPerBeat(JsonView recipe) { return 60 / recipe["tempo"].AsFloat(60); }
    static float GetBeatsPerBar(JsonView recipe) { return recipe["beatsPerBar"].AsFloat(4); }

    const std::vector<Note>& GetNotes() const { return notes; }

private:
    void AppendLines(JsonView lines);
    void AppendWord(std::string_view word);
    void AppendPhrase(std::string_view name);
    void AppendChord(std::string_view word);
    void AppendNote(std::string_view name, float gain);
    void CheckBarLine() const;

    JsonView recipe;
    JsonView part;
    int phraseDepth = 0;
    double beat = 0;
    float noteBeats = 1;
    std::vector<Note> notes;
};
