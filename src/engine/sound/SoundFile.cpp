/*
 * Reads a whole recording into 16-bit samples, or writes a WAV file piece by piece, through
 * libsndfile. Open and Create share one constructor, which throws if the file cannot be opened.
 * Copies share the handle, and the last one to go closes it.
 */
#include "engine/sound/SoundFile.h"

#include <sndfile.h>

#include "engine/base/Log.h"

SoundFile::SoundFile(const std::filesystem::path& path, int mode, int wantedRate, int wantedChannels) {
    SF_INFO info{.samplerate = wantedRate, .channels = wantedChannels};
    if (mode == SFM_WRITE) info.format = SF_FORMAT_WAV | SF_FORMAT_PCM_16;
    SNDFILE* opened = sf_open(path.c_str(), mode, &info);
    if (!opened) Throw("Cannot open {}: {}", path.string(), sf_strerror(nullptr));
    file.reset(opened, sf_close);
    // When reading, libsndfile has replaced the wanted values with those of the file.
    rate = info.samplerate;
    channels = info.channels;
    frames = info.frames;
}

SoundFile SoundFile::Open(const std::filesystem::path& path) {
    constexpr float longestSeconds = 3600;
    SoundFile opened(path, SFM_READ, 0, 0);
    if (opened.channels > 2) Throw("{} has more than two channels", path.string());
    // Read reserves memory by this length, so an absurd one is refused here.
    if (opened.frames <= 0 || opened.GetSeconds() > longestSeconds) Throw("{} has no usable length", path.string());
    return opened;
}

SoundFile SoundFile::Create(const std::filesystem::path& path, int rate, int channels) {
    SoundFile created(path, SFM_WRITE, rate, channels);
    // The header then follows the data after a write, not just when the file is closed.
    sf_command(created.file.get(), SFC_SET_UPDATE_HEADER_AUTO, nullptr, SF_TRUE);
    return created;
}

Samples SoundFile::Read() {
    // Read as whole numbers, the peaks of a compressed file would wrap around and a file of fractions would be silent.
    std::vector<float> fractions(frames * channels);
    // Decoding may give fewer frames than announced; the rest is cut off.
    fractions.resize(sf_readf_float(file.get(), fractions.data(), frames) * channels);
    Samples samples{.rate = rate, .channels = channels};
    samples.values.reserve(fractions.size());
    // Without the limit, a peak of 1.2 would become 39320, which does not fit into 16 bits.
    for (const float value : fractions) samples.values.push_back(int16_t(std::clamp(value, -1.f, 1.f) * INT16_MAX));
    return samples;
}

void SoundFile::Write(std::span<const int16_t> values) {
    // The count is in single values, not in frames.
    if (sf_write_short(file.get(), values.data(), std::ssize(values)) != std::ssize(values)) {
        Throw("Cannot write sound: {}", sf_strerror(file.get()));
    }
}
