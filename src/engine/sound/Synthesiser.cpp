/*
 * Renders a recipe into 16-bit samples. PlayParts adds up the notes, where a Sounding runs its
 * oscillators and filter sample by sample but steers pitch, loudness and cutoff block by block.
 * The channels then get their hall and are either wrapped around or faded out, and Interleave
 * brings them to the wanted peak together. One Dice serves the whole recipe from a fixed start, so
 * the same recipe gives the same sound, while another order of notes changes the chances drawn.
 */
#include "engine/sound/Synthesiser.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <random>

#include "engine/sound/Recipe.h"

namespace {

using Track = std::vector<float>;

constexpr int rate = 44100;
constexpr float pi = std::numbers::pi_v<float>;
/// Pitch and filter are worked out once for this many samples.
constexpr int blockSize = 16;
constexpr float longestRing = 3;
constexpr float longestFadeOut = 0.25f;
constexpr float vibratoHertz = 5.5f;
constexpr float vibratoOnset = 0.35f;
/// A dying tone is cut where it is 80 decibels down.
constexpr float audibleDecays = 9.2f;

size_t CountSamples(float seconds) {
    return size_t(std::lround(seconds * rate));
}

float ToHertz(float pitch) {
    // Pitch 69 is the A at 440 Hz and 12 semitones double the frequency, so 57 gives 220 Hz and 60
    // gives 261.6 Hz.
    return 440 * std::exp2((pitch - 69) / 12);
}

float EaseInOut(float share) {
    // Callers rely on this limit: they pass times from before the start or after the end of a
    // glide. The curve is flat at both ends, so 0.25 gives 0.156.
    share = std::clamp(share, 0.f, 1.f);
    return share * share * (3 - 2 * share);
}

class Dice {
public:
    /// From -1 to 1.
    float Roll() { return float(generator()) * (2.f / float(std::minstd_rand::max())) - 1; }

private:
    // Left at its default seed, which makes the rolls repeatable.
    std::minstd_rand generator;
};

class Oscillator {
public:
    Oscillator(float phase, float tuning) : phase(phase), tuning(tuning) {}

    float Next(Tone::Wave wave, float hertz, Dice& dice) {
        if (wave == Tone::Wave::Noise) return dice.Roll();
        const float step = hertz * tuning / rate;
        // From half the sample rate upwards a tone would fold back as a wrong, lower one, so it is
        // left silent.
        if (step >= 0.5f) return 0;
        phase += step;
        // One subtraction is enough, as the step is below 0.5.
        if (phase >= 1) phase -= 1;
        return wave == Tone::Wave::Sine ? std::sin(2 * pi * phase) : 2 * phase - 1 - RoundOffEdge(step);
    }

private:
    /// A saw with a sharp edge would have overtones above what the sample rate can hold (polynomial band-limited step).
    float RoundOffEdge(float step) const {
        // The jump from 1 to -1 is spread over one step on either side: just before it the saw's 1
        // is lowered to 0, and just after it the -1 is raised to 0.
        if (phase < step) return -std::pow(1 - phase / step, 2.f);
        if (phase > 1 - step) return std::pow(1 + (phase - 1) / step, 2.f);
        return 0;
    }

    float phase;
    float tuning;
};

/// A two-pole state-variable filter, which stays stable while its cutoff moves.
class Filter {
public:
    void Tune(float hertz, float resonance) {
        // The tangent runs off to infinity at half the sample rate, so the cutoff stays between
        // about 22 and 19845 Hz.
        slope = std::tan(pi * std::clamp(hertz / rate, 0.0005f, 0.45f));
        damping = 1 / resonance;
        scale = 1 / (1 + slope * (slope + damping));
    }

    float Pass(Tone::Filter kind, float input) {
        if (kind == Tone::Filter::None) return input;
        const float band = scale * (bandState + slope * (input - lowState));
        const float low = lowState + slope * band;
        // Both states move to twice the output minus their old value, which is integration by the
        // trapezoidal rule. The low output uses the band output of the same sample, so the order
        // matters.
        bandState = 2 * band - bandState;
        lowState = 2 * low - lowState;
        // The damping cancels the resonance at the centre, so a narrower band does not get louder
        // there.
        return kind == Tone::Filter::Low ? low : band * damping;
    }

private:
    float slope = 0, damping = 1, scale = 1;
    float bandState = 0, lowState = 0;
};

/// One tone of an instrument playing one note.
class Sounding {
public:
    Sounding(const Tone& tone, const Note& note, Dice& dice) : tone(tone), note(note), dice(dice) {
        // The first voice is exactly in tune. The others start at a chance phase and lie up to the
        // detune, in semitones, above or below it.
        oscillators.emplace_back(0, 1);
        for (int i = 1; i < tone.voices; ++i) {
            const float phase = std::abs(dice.Roll());
            oscillators.emplace_back(phase, std::exp2(dice.Roll() * tone.detune / 12));
        }
    }

    void AddTo(Track& track) {
        const size_t first = CountSamples(note.start);
        // A note that starts after the end of the track leaves nothing to do, since the end is
        // then below the first sample.
        const size_t end = std::min(track.size(), first + CountSamples(GetSeconds()));
        // Voices that are out of step add up by the root of their number, so four of them get half
        // the gain.
        const float gain = tone.gain * note.gain / std::sqrt(float(oscillators.size()));
        for (size_t i = first; i < end; ++i) {
            // The block is given the time of its end, because the level glides towards that value
            // during its 16 samples.
            if ((i - first) % blockSize == 0) BeginBlock(float(i - first + blockSize) / rate);
            float wave = 0;
            for (Oscillator& oscillator : oscillators) wave += oscillator.Next(tone.wave, hertz, dice);
            track[i] += filter.Pass(tone.filter, wave) * level * gain;
            level += levelStep;
        }
    }

private:
    float GetSeconds() const {
        const float held = note.length + tone.release;
        const bool diesAway = tone.decay > 0 && tone.sustain == 0;
        // After 9.2 decays, exp(-9.2) = 0.0001 is left, so the rest of a long note need not be
        // computed.
        return diesAway ? std::min(held, tone.attack + tone.decay * audibleDecays) : held;
    }

    void BeginBlock(float time) {
        const float envelope = GetEnvelope(time);
        // Starting from the level reached so far, and from 0 at first, avoids steps that would be
        // heard as clicks.
        levelStep = (envelope * GetFlutter(time) - level) / blockSize;
        hertz = ToHertz(GetPitch(time)) * tone.ratio;
        if (tone.filter == Tone::Filter::None) return;
        // The opening follows the envelope and the gain of the note, so accented notes are
        // brighter as well as louder.
        filter.Tune(tone.cutoff + hertz * tone.cutoffRatio + tone.opening * envelope * note.gain, tone.resonance);
    }

    float GetEnvelope(float time) const {
        // The release begins at the note's length, so it sounds beyond it. In a note shorter than
        // its attack, both act at once.
        const float edges = EaseInOut(time / tone.attack) * (1 - EaseInOut((time - note.length) / tone.release));
        if (tone.decay == 0 || time < tone.attack) return edges;
        // With a sustain of 0.5, one decay time after the attack leaves 0.5 + 0.5 * 0.37 = 0.68.
        return edges * std::lerp(tone.sustain, 1.f, std::exp((tone.attack - time) / tone.decay));
    }

    float GetPitch(float time) const {
        // The slide takes the whole note, and the release stays on the end pitch.
        const float slide = std::lerp(note.pitch, note.endPitch, EaseInOut(time / note.length));
        const float vibrato = tone.vibrato * EaseInOut(time / vibratoOnset) * std::sin(2 * pi * vibratoHertz * time);
        // The bend starts at its full semitones and shrinks to 37 percent within each bendTime: 12
        // semitones are 4.4 after the first.
        return slide + tone.bend * std::exp(-time / tone.bendTime) + vibrato;
    }

    /// Glides from one chance loudness to the next.
    float GetFlutter(float time) {
        if (tone.flutter == 0) return 1;
        const float turns = time * tone.flutter;
        // The turn starts at -1, so the first call already draws a target; the glide towards it
        // begins at full loudness.
        if (int(turns) != flutterTurn) {
            flutterTurn = int(turns);
            flutterFrom = flutterTo;
            flutterTo = std::abs(dice.Roll());
        }
        return std::lerp(flutterFrom, flutterTo, EaseInOut(turns - float(flutterTurn)));
    }

    // The tone, the note and the dice are not copied, so they must outlive this object. PlayParts
    // uses it up within one statement.
    const Tone& tone;
    const Note& note;
    Dice& dice;
    std::vector<Oscillator> oscillators;
    Filter filter;
    float hertz = 0, level = 0, levelStep = 0;
    int flutterTurn = -1;
    float flutterFrom = 1, flutterTo = 1;
};

/// Adds one wall's echoes, each duller than the one before.
void AddEchoes(const Track& dry, size_t delay, Track& wet) {
    constexpr float feedback = 0.8f;
    constexpr float dullness = 0.45f;
    // Keeps silence from dying away into numbers so small that the processor crawls through them.
    constexpr float floor = 1e-12f;
    Track line(delay);
    float dulled = 0;
    for (size_t i = 0, at = 0; i < dry.size(); ++i, at = at + 1 == delay ? 0 : at + 1) {
        // The line is a ring: this place was written one delay ago and must be read before it is
        // overwritten.
        wet[i] += line[at];
        // Mixing in the previous value takes away treble on each round, and the feedback below 1
        // lets the echoes die.
        dulled = line[at] + (dulled - line[at]) * dullness;
        line[at] = dry[i] + dulled * feedback + floor;
    }
}

// An all-pass: it smears the echoes in time but leaves the balance of frequencies as it was.
void Diffuse(Track& track, size_t delay) {
    Track line(delay);
    for (size_t i = 0, at = 0; i < track.size(); ++i, at = at + 1 == delay ? 0 : at + 1) {
        const float delayed = line[at];
        line[at] = track[i] + delayed / 2;
        track[i] = delayed - line[at] / 2;
    }
}

/// Schroeder's reverberator. The second ear hears a slightly larger hall.
void AddHall(Track& track, float amount, size_t ear) {
    constexpr std::array<size_t, 6> wallDelays = {1117, 1193, 1279, 1361, 1493, 1619};
    constexpr std::array<size_t, 3> diffusionDelays = {557, 347, 223};
    constexpr size_t earDistance = 29;
    Track wet(track.size());
    // The walls work side by side on the dry sound, while the diffusers below work one after
    // another on their sum. The unequal delays keep the echoes from falling together.
    for (const size_t delay : wallDelays) AddEchoes(track, delay + ear * earDistance, wet);
    for (const size_t delay : diffusionDelays) Diffuse(wet, delay + ear * earDistance);
    for (size_t i = 0; i < track.size(); ++i) track[i] += wet[i] * amount / std::sqrt(float(wallDelays.size()));
}

std::vector<Track> PlayParts(const Recipe& recipe, size_t length) {
    std::vector<Track> channels(recipe.stereo ? 2 : 1, Track(length));
    Dice dice;
    for (const Recipe::Part& part : recipe.parts) {
        // A part is rendered once on its own and then shared out to the ears.
        Track track(length);
        for (const Note& note : part.notes) {
            for (const Tone& tone : part.instrument) Sounding(tone, note, dice).AddTo(track);
        }
        for (size_t ear = 0; ear < channels.size(); ++ear) {
            // The squares of the two gains add up to 2, which keeps the power even across the pan:
            // the middle gives 1 and 1, the far right 0 and 1.41.
            const float gain = part.gain * std::sqrt(1 + (ear == 0 ? -part.pan : part.pan));
            for (size_t i = 0; i < length; ++i) channels[ear][i] += track[i] * gain;
        }
    }
    return channels;
}

void WrapAround(Track& track, size_t length) {
    // The remainder lets a tail longer than the sound itself wrap around several times.
    for (size_t i = length; i < track.size(); ++i) track[i % length] += track[i];
    track.resize(length);
}

void FadeOut(Track& track) {
    // At most a quarter of the sound fades: 0.4 s get a fade of 0.1 s. Counting from the back, the
    // last sample becomes 0.
    const size_t count = std::min(track.size() / 4, CountSamples(longestFadeOut));
    for (size_t i = 0; i < count; ++i) track[track.size() - 1 - i] *= EaseInOut(float(i) / float(count));
}

Samples Interleave(const std::vector<Track>& channels, float peak) {
    // Not 0, so that silence does not lead to a division by zero.
    float loudest = 1e-6f;
    for (const Track& track : channels) {
        for (const float value : track) loudest = std::max(loudest, std::abs(value));
    }
    // One scale for both ears keeps their balance, and the limit of 1 keeps the loudest sample
    // within 16 bits.
    const float scale = std::min(peak, 1.f) * INT16_MAX / loudest;
    Samples samples{.rate = rate, .channels = int(channels.size())};
    samples.values.reserve(channels.size() * channels[0].size());
    for (size_t i = 0; i < channels[0].size(); ++i) {
        for (const Track& track : channels) samples.values.push_back(int16_t(track[i] * scale));
    }
    return samples;
}

}  // namespace

Samples Synthesise(const Recipe& recipe) {
    // At least one sample, as WrapAround divides by the length.
    const size_t length = std::max<size_t>(1, CountSamples(recipe.seconds));
    std::vector<Track> channels = PlayParts(recipe, length + (recipe.seamless ? CountSamples(longestRing) : 0));
    for (size_t ear = 0; ear < channels.size(); ++ear) {
        // The hall comes before the wrapping, so that its echoes past the end are carried to the
        // beginning too.
        if (recipe.hall > 0) AddHall(channels[ear], recipe.hall, ear);
        if (recipe.seamless) {
            WrapAround(channels[ear], length);
        } else {
            FadeOut(channels[ear]);
        }
    }
    return Interleave(channels, recipe.peak);
}
