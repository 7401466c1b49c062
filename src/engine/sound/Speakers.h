#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <vector>

#include "engine/sound/AudioMixer.h"
#include "engine/sound/SoundFile.h"

struct ALCdevice_struct;
struct ALCcontext_struct;

/// Makes the mixer's voices heard through OpenAL: on the sound card, or in a file. There is one at most.
class Speakers {
public:
    /// None, with a warning, on a machine without a sound card.
    static std::unique_ptr<Speakers> OpenSoundCard();
    /// Writes what would be heard into a WAV file, frame by frame. Throws if it cannot.
    static std::unique_ptr<Speakers> OpenRecording(const std::filesystem::path& path);
    ~Speakers();

    /// Called after each frame, with its real length.
    void Play(const AudioMixer& mixer, float seconds);
    /// For the time in which no frames run, so that the sound waits for the mixer.
    void SetPaused(bool paused);

private:
    /// A voice as OpenAL plays it.
    struct Channel {
        std::shared_ptr<Voice> voice;
        std::shared_ptr<const Samples> samples;
        unsigned source = 0;
        /// Below 1 if the clip was already playing elsewhere, so that ten explosions in a row stay about as loud as
        /// one.
        float share = 1;
        float stoppedSeconds = 0;
    };
    struct Buffer {
        std::weak_ptr<const Samples> samples;
        unsigned name = 0;
    };

    Speakers(ALCdevice_struct* device, ALCcontext_struct* context, std::optional<SoundFile> recording);

    void Start(const std::shared_ptr<Voice>& voice, const AudioMixer& mixer);
    float GetShare(const Voice& voice) const;
    void Adjust(const Channel& channel, const AudioMixer& mixer) const;
    unsigned GetBuffer(const std::shared_ptr<const Samples>& samples);
    void Sweep(float seconds);
    void Record(float seconds);

    ALCdevice_struct* device;
    ALCcontext_struct* context;
    std::optional<SoundFile> recording;
    double unrecordedFrames = 0;
    unsigned lowPass = 0;
    std::vector<Channel> channels;
    std::vector<Buffer> buffers;
    /// A recording has the time to wait for samples; a sound card needs them early.
    Hold preparation = recording ? Hold() : AudioClip::PrepareOnLoad();
};
