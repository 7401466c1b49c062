#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Hold.h"

class JsonView;
struct Samples;

/// A sound from assets/sounds/, or none: a recipe (.json) or a recording (.ogg, .flac, .wav). It is cheap to copy,
/// and a template names it: "ui/knock". Its length is known at once; its samples are made on a worker thread.
class AudioClip {
public:
    AudioClip() = default;
    /// None if there is no such file; also none, with an error in the log, if the file cannot be read.
    static AudioClip Load(std::string_view name);
    /// While this is held, clips begin to make their samples when they are loaded and not when first asked for them.
    static Hold PrepareOnLoad();

    explicit operator bool() const { return data != nullptr; }
    bool operator==(const AudioClip&) const = default;

    std::string_view GetName() const;
    /// In seconds.
    float GetLength() const;
    /// Whether a worker is making its samples; music waits for that, so that its first notes are heard.
    bool IsBeingPrepared() const;
    /// Empty while they are still being made.
    std::shared_ptr<const Samples> GetSamples() const;
    std::shared_ptr<const Samples> WaitForSamples() const;

private:
    struct Data;
    std::shared_ptr<Data> data;
};

void ReadField(JsonView json, AudioClip& clip);
