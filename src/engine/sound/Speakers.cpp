/*
 * Mirrors the voices of the mixer as OpenAL sources. Play brings the existing channels up to date,
 * starts channels for new voices, renders the frame if it is being recorded, and then sweeps away
 * what has faded or ended. A sound card pulls its sound by itself, while a recording uses a
 * loopback device that moves on just as far as Record asks. Channels keep their voice and samples
 * alive; buffers merely watch the samples and go once nobody holds them.
 */
#include "engine/sound/Speakers.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <AL/efx.h>

#include "engine/base/Log.h"

namespace {

constexpr int recordingRate = 44100;
constexpr int recordingChannels = 2;
// A voice beyond this number gets no channel for now, but Play tries again on its next call while
// the voice is playing.
constexpr size_t mostChannels = 128;
/// A stopped voice fades away; cut off at once, it would click.
constexpr float effectFadeSeconds = 0.08f;
constexpr float musicFadeSeconds = 0.5f;
/// A voice whose samples came no later than this is played from its beginning, so that its attack is heard.
constexpr float forgivenDelay = 0.2f;
/// OpenAL's low-pass is set by the gain that it leaves at this frequency.
constexpr float lowPassReference = 5000;

// Takes over the device: it is closed here if no context can be made, so callers have a single
// result to check.
ALCcontext* Activate(ALCdevice* device, const ALCint* attributes) {
    if (!device) return nullptr;
    ALCcontext* context = alcCreateContext(device, attributes);
    if (context) {
        alcMakeContextCurrent(context);
    } else {
        alcCloseDevice(device);
    }
    return context;
}

float GetTrebleGain(float cutoff) {
    if (cutoff >= AudioMixer::openCutoff) return 1;
    // The response of a two-pole low-pass at the reference frequency, 1 / sqrt(1 + (5000 /
    // cutoff)^4). A cutoff of 5000 Hz leaves 0.71, and one of 2500 Hz leaves 0.24.
    return 1 / std::hypot(1.f, std::pow(lowPassReference / std::max(cutoff, 1.f), 2.f));
}

float GetFadeSeconds(const Voice& voice) {
    return voice.group == MixerGroup::Music ? musicFadeSeconds : effectFadeSeconds;
}

bool IsSounding(ALuint source) {
    ALint state = AL_STOPPED;
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    return state == AL_PLAYING;
}

}  // namespace

std::unique_ptr<Speakers> Speakers::OpenSoundCard() {
    // A burst of effects is turned down in place of clipping, and headphones get the same plain stereo as speakers.
    constexpr ALCint wishes[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, ALC_HRTF_SOFT, ALC_FALSE, 0};
    ALCdevice* device = alcOpenDevice(nullptr);
    if (ALCcontext* context = Activate(device, wishes)) {
        // The constructor is private, so std::make_unique could not reach it.
        return std::unique_ptr<Speakers>(new Speakers(device, context, std::nullopt));
    }
    Log::Warning("There is no sound card; the game will be silent");
    return nullptr;
}

std::unique_ptr<Speakers> Speakers::OpenRecording(const std::filesystem::path& path) {
    constexpr ALCint format[] = {
        ALC_FORMAT_CHANNELS_SOFT,
        ALC_STEREO_SOFT,
        ALC_FORMAT_TYPE_SOFT,
        ALC_SHORT_SOFT,
        ALC_FREQUENCY,
        recordingRate,
        0,
    };
    // Created before the device is opened, so that a file that fails leaves no device behind.
    SoundFile file = SoundFile::Create(path, recordingRate, recordingChannels);
    ALCdevice* device = alcLoopbackOpenDeviceSOFT(nullptr);
    ALCcontext* context = Activate(device, format);
    if (!context) Throw("OpenAL cannot play into a file");
    return std::unique_ptr<Speakers>(new Speakers(device, context, std::move(file)));
}

Speakers::Speakers(ALCdevice* device, ALCcontext* context, std::optional<SoundFile> recording)
    : device(device), context(context), recording(std::move(recording)) {
    // Positions serve to give a direction; the loudness comes from the gain alone.
    alDistanceModel(AL_NONE);
    alGenFilters(1, &lowPass);
    alFilteri(lowPass, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
}

Speakers::~Speakers() {
    // The sources go first because OpenAL refuses to delete a buffer that a source still uses.
    // Both need the context, which must itself no longer be current when it is destroyed.
    for (const Channel& channel : channels) alDeleteSources(1, &channel.source);
    for (const Buffer& buffer : buffers) alDeleteBuffers(1, &buffer.name);
    alDeleteFilters(1, &lowPass);
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(context);
    alcCloseDevice(device);
}

void Speakers::Play(const AudioMixer& mixer, float seconds) {
    // New voices are adjusted in Start. Either way the settings are in place before Record renders
    // the frame.
    for (const Channel& channel : channels) Adjust(channel, mixer);
    for (const std::shared_ptr<Voice>& voice : mixer.GetVoices()) {
        if (voice->playing && std::ranges::find(channels, voice, &Channel::voice) == channels.end())
            Start(voice, mixer);
    }
    if (recording) Record(seconds);
    Sweep(seconds);
}

void Speakers::SetPaused(bool paused) {
    // A recording stands still by itself while Play is not called.
    if (!recording) (paused ? alcDevicePauseSOFT : alcDeviceResumeSOFT)(device);
}

void Speakers::Start(const std::shared_ptr<Voice>& voice, const AudioMixer& mixer) {
    Channel channel{voice, recording ? voice->clip.WaitForSamples() : voice->clip.GetSamples()};
    // Samples that are not ready leave the voice without a channel, and the next Play tries again.
    if (!channel.samples || channels.size() == mostChannels) return;

    // Taken before the channel joins the list, so that the voice does not count itself.
    channel.share = GetShare(*voice);
    alGenSources(1, &channel.source);
    alSourcei(channel.source, AL_BUFFER, ALint(GetBuffer(channel.samples)));
    // A voice that comes later joins where the mixer is, so that both reach the end together.
    if (voice->time > forgivenDelay) alSourcef(channel.source, AL_SEC_OFFSET, voice->time);
    Adjust(channel, mixer);
    alSourcePlay(channel.source);
    channels.push_back(std::move(channel));
}

float Speakers::GetShare(const Voice& voice) const {
    const auto others = std::ranges::count_if(channels, [&](const Channel& channel) {
        return channel.voice->playing && !channel.voice->loop && channel.voice->clip == voice.clip;
    });
    // With two others playing, the third gets 1 / sqrt(3) = 0.58. The share is settled at the
    // start, so the earlier ones do not change.
    return 1 / std::sqrt(1 + static_cast<float>(others));
}

void Speakers::Adjust(const Channel& channel, const AudioMixer& mixer) const {
    const Voice& voice = *channel.voice;
    const float pan = std::clamp(voice.pan, -1.f, 1.f);
    // Music stopped 0.25 s ago is at half its gain. A voice that reached its end keeps its full
    // gain, so that its last samples are heard.
    const float fade = voice.WasStopped() ? std::max(1 - channel.stoppedSeconds / GetFadeSeconds(voice), 0.f) : 1;
    alSourcef(channel.source, AL_GAIN, std::max(voice.volume, 0.f) * fade * channel.share * mixer.GetGain(voice.group));
    alSourcef(channel.source, AL_PITCH, std::max(voice.pitch, 0.f));
    // A point on the half circle in front of the listener: a pan of 0.6 gives (0.6, 0, -0.8), at
    // distance 1 like the others.
    alSource3f(channel.source, AL_POSITION, pan, 0, -std::sqrt(1 - pan * pan));
    alSourcei(channel.source, AL_LOOPING, voice.loop);
    alFilterf(lowPass, AL_LOWPASS_GAINHF, GetTrebleGain(mixer.GetCutoff(voice.group)));
    // OpenAL copies the filter's settings when it is attached. One filter can therefore serve the
    // channels in turn, but has to be attached again after a change.
    alSourcei(channel.source, AL_DIRECT_FILTER, ALint(lowPass));
}

unsigned Speakers::GetBuffer(const std::shared_ptr<const Samples>& samples) {
    for (const Buffer& buffer : buffers) {
        // Samples that are gone lock to null, which cannot match, as Start has turned null away.
        if (buffer.samples.lock() == samples) return buffer.name;
    }
    Buffer& buffer = buffers.emplace_back(Buffer{samples});
    alGenBuffers(1, &buffer.name);
    alBufferData(buffer.name, samples->channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples->values.data(),
                 ALsizei(std::span(samples->values).size_bytes()), samples->rate);
    return buffer.name;
}

void Speakers::Sweep(float seconds) {
    for (Channel& channel : channels) {
        // The sound card lags behind the mixer, so a voice that came to its end there may still be ringing here.
        const Voice& voice = *channel.voice;
        // Time adds up while a stopped voice fades, or once the source of an ended voice has
        // fallen silent.
        if (voice.WasStopped() || (!voice.playing && !IsSounding(channel.source))) channel.stoppedSeconds += seconds;
    }
    // Channels go before buffers: a channel holds its samples, so a buffer cannot expire while a
    // source here still uses it.
    std::erase_if(channels, [](const Channel& channel) {
        const bool over = channel.stoppedSeconds > GetFadeSeconds(*channel.voice);
        if (over) alDeleteSources(1, &channel.source);
        return over;
    });
    std::erase_if(buffers, [](const Buffer& buffer) {
        const bool unused = buffer.samples.expired();
        if (unused) alDeleteBuffers(1, &buffer.name);
        return unused;
    });
}

void Speakers::Record(float seconds) {
    unrecordedFrames += double(seconds) * recordingRate;
    const int frames = int(unrecordedFrames);
    if (frames == 0) return;
    // The fraction is carried over so that the file keeps pace with the clock. A frame of 1/144 s
    // is 306.25 samples: 306 are rendered now, and the quarters add up to one more later.
    unrecordedFrames -= frames;
    std::vector<int16_t> values(frames * recordingChannels);
    alcRenderSamplesSOFT(device, values.data(), frames);
    recording->Write(values);
}
