#pragma once

#include <filesystem>
#include <memory>
#include <span>

#include "engine/sound/Samples.h"

struct sf_private_tag;

/// A recording on disk, opened either for reading or for writing. What fails, throws.
class SoundFile {
public:
    /// Any usual format, in one or two channels.
    static SoundFile Open(const std::filesystem::path& path);
    /// A WAV file that is valid after every `Write`.
    static SoundFile Create(const std::filesystem::path& path, int rate, int channels);

    float GetSeconds() const { return float(frames) / float(rate); }
    Samples Read();
    void Write(std::span<const int16_t> values);

private:
    SoundFile(const std::filesystem::path& path, int mode, int wantedRate, int wantedChannels);

    std::shared_ptr<sf_private_tag> file;
    int rate = 0;
    int channels = 0;
    int64_t frames = 0;
};
