#pragma once

#include <vector>

class JsonView;

/// One strand of an instrument's sound: a wave, shaped in loudness and pitch, through a filter.
/// Times are in seconds, intervals in semitones; docs/sounds.md explains each field.
struct Tone {
    enum class Wave { Sine, Saw, Noise };
    enum class Filter { None, Low, Band };

    Wave wave = Wave::Sine;
    float gain = 1;
    float ratio = 1;
    int voices = 1;
    float detune = 0;

    float attack = 0.002f;
    float decay = 0;
    float sustain = 0;
    float release = 0.03f;
    float flutter = 0;

    float bend = 0;
    float bendTime = 0.03f;
    float vibrato = 0;

    Filter filter = Filter::None;
    float cutoff = 0;
    float cutoffRatio = 0;
    float opening = 0;
    float resonance = 0.7f;
};

/// A note of a part. Pitches count semitones, with the middle C at 60; times are in seconds.
struct Note {
    float start = 0;
    float length = 0;
    float pitch = 0;
    float endPitch = 0;
    float gain = 1;
};

/// A sound written as text: who plays which notes, and how much of the hall is heard.
struct Recipe {
    struct Part {
        std::vector<Tone> instrument;
        std::vector<Note> notes;
        float gain = 1;
        float pan = 0;
    };

    std::vector<Part> parts;
    float seconds = 0;
    float peak = 1;
    float hall = 0;
    bool stereo = false;
    /// What rings on after the end is heard at the beginning, so that the sound repeats without a seam.
    bool seamless = false;

    /// Throws if the recipe names an unknown instrument or has a note that cannot be read.
    static Recipe Read(JsonView recipe, JsonView instruments);
};
