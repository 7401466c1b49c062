/*
 * Finds a sound by name, learns its length at once and has its samples made on a worker. Clips are
 * handles to a shared Data, and Load remembers these by file, so clips of one file share one set
 * of samples. GetSamples and WaitForSamples both start the work if it has not begun; the first
 * returns null until it is done, the second blocks.
 */
#include "engine/sound/AudioClip.h"

#include "engine/base/Log.h"
#include "engine/base/Workers.h"
#include "engine/files/Assets.h"
#include "engine/sound/Recipe.h"
#include "engine/sound/SoundFile.h"
#include "engine/sound/Synthesiser.h"

namespace {

/// Effects stay in memory once loaded; anything longer goes with its last clip.
constexpr float longestEffect = 10;

// A count and not a flag, so that overlapping holds work: preparation on load ends with the last
// one.
int preparationHolds = 0;

std::optional<std::string> FindAsset(std::string_view name) {
    // The order decides when several files share a name: a recipe wins over a recording.
    for (const std::string_view extension : {".json", ".ogg", ".flac", ".wav"}) {
        const std::string asset = fmt::format("sounds/{}{}", name, extension);
        if (Assets::Find(asset)) return asset;
    }
    return std::nullopt;
}

}  // namespace

// The constructor only sets up the job in make. Prepare moves it to a worker, after which make is
// empty and samples is valid.
struct AudioClip::Data {
    Data(std::string_view name, const std::string& asset) : name(name) {
        if (asset.ends_with(".json")) {
            const JsonDocument instruments = Assets::ReadJson("sounds/instruments.json");
            const Recipe recipe = Recipe::Read(Assets::ReadJson(asset).GetRoot(), instruments.GetRoot());
            length = recipe.seconds;
            make = [recipe] { return Synthesise(recipe); };
        } else {
            SoundFile file = SoundFile::Open(*Assets::Find(asset));
            length = file.GetSeconds();
            make = [file]() mutable { return file.Read(); };
        }
    }

    const auto& Prepare() {
        if (!make) return samples;
        // Emptying make ensures that the job starts only once. The job carries its own recipe or
        // file, so it does not need this Data to live on.
        samples = Workers::Run([job = std::exchange(make, nullptr)] { return std::make_shared<const Samples>(job()); });
        return samples;
    }

    std::string name;
    float length = 0;
    std::function<Samples()> make;
    std::shared_future<std::shared_ptr<const Samples>> samples;
};

AudioClip AudioClip::Load(std::string_view name) try {
    static std::map<std::filesystem::path, std::weak_ptr<Data>> loaded;
    static std::vector<AudioClip> effects;

    const std::optional<std::string> asset = FindAsset(name);
    if (!asset) return {};
    // A reference into the map, so the assignment below fills or renews the entry. If reading
    // throws, the entry stays empty and a later Load tries again.
    std::weak_ptr<Data>& known = loaded[*Assets::Find(*asset)];
    AudioClip clip;
    clip.data = known.lock();
    if (!clip) {
        known = clip.data = std::make_shared<Data>(name, *asset);
        // This extra clip keeps the weak pointer alive: a sound of 3 seconds stays loaded, while
        // one of 60 is read again once its last clip has gone.
        if (clip.GetLength() <= longestEffect) effects.push_back(clip);
    }
    if (preparationHolds > 0) clip.data->Prepare();
    return clip;
} catch (const std::exception& error) {
    Assets::Report("The sound \"{}\": {}", name, error.what());
    return {};
}

Hold AudioClip::PrepareOnLoad() {
    ++preparationHolds;
    return Hold([] { --preparationHolds; });
}

std::string_view AudioClip::GetName() const {
    return data ? std::string_view(data->name) : "";
}

float AudioClip::GetLength() const {
    return data ? data->length : 0;
}

bool AudioClip::IsBeingPrepared() const {
    // The future is not valid until Prepare has run, so an untouched clip does not count as being
    // prepared.
    return data && data->samples.valid() && !Workers::IsReady(data->samples);
}

std::shared_ptr<const Samples> AudioClip::GetSamples() const {
    return data && Workers::IsReady(data->Prepare()) ? WaitForSamples() : nullptr;
}

std::shared_ptr<const Samples> AudioClip::WaitForSamples() const {
    return data ? data->Prepare().get() : nullptr;
}

void ReadField(JsonView json, AudioClip& clip) {
    clip = json.IsNull() ? AudioClip() : AudioClip::Load(json.AsText());
    // Null in the file means no sound on purpose and is not reported.
    if (!clip && !json.IsNull()) Assets::Report("There is no sound \"{}\"", json.AsText());
}
