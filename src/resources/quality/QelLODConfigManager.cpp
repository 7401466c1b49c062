/*
 * A tier is an index into `configs`, and this code picks it and applies it. Creation fills the
 * configs and reads two device lists, then chooses: saved options win, and otherwise DetectLevel
 * compares the device with each tier's limits. Every choice ends in Select, which sets the drawing
 * and tells the listeners.
 */
#include "resources/quality/QelLODConfigManager.h"

#include "core/json/FieldReaders.h"
#include "core/util/Strings.h"
#include "engine/base/Log.h"
#include "engine/base/Tolerating.h"
#include "engine/files/Assets.h"
#include "engine/scene/World.h"
#include "engine/storage/Preferences.h"
#include "resources/quality/DeviceInfo.h"
#include "resources/quality/QelLODManager.h"

namespace {

constexpr std::string_view lowRezListFile = "db_LowRezDeviceList.json";
constexpr std::string_view lowCPUListFile = "db_LowCPUDeviceList.json";
constexpr std::string_view forcedLevelKey = "forcingLODLevel";
constexpr std::string_view platformTag = "adr";
constexpr int leastStrongGraphicsMB = 1024;

// The order matters, as index 0 is the fallback and the last entry the weakest. "Low" sets no
// processor limit and so keeps the default of 2000 MHz. The limits of "High" are not tested.
std::vector<QelLODConfig> MakeConfigs() {
    return {
        {.configName = "High", .rendering = {}},
        {.configName = "Low",
         .assetPath = "_lowrez",
         .assetBundleVariant = "low",
         .maximumRamMB = 1024,
         .maxScreenWidth = 512,
         .rendering = {.spreadsViews = true, .clayTolerance = 0.7f, .rimLight = false, .particleShare = 0.4f}},
    };
}

std::string ReadList(std::string_view file) {
    // A missing list becomes an empty text, which FindTagsOfDevice accepts without a warning.
    return Assets::Find(file) ? Assets::ReadText(file) : "";
}

/// The "T" of every row whose "D" is this device.
std::vector<std::string> FindTagsOfDevice(std::string_view json) {
    if (json.empty()) return {};
    const std::optional<JsonValue> list = ParseJson(json);
    if (!list || !list->is_array()) {
        Log::Warning("A list of devices is no JSON array");
        return {};
    }
    const std::string model = ToLower(WorldService<DeviceInfo>().model);
    std::vector<std::string> tags;
    for (const JsonValue& row : list->get_array()) {
        // Tolerated row by row, so that the tags found in other rows are kept.
        Tolerating("A row of a list of devices", [&] {
            const JsonObject& entry = row.as_object();
            if (ToLower(QZUtils::LoadString(entry, "D", "")) == model)
                tags.push_back(QZUtils::LoadString(entry, "T", ""));
        });
    }
    return tags;
}

}  // namespace

void QelLODConfigManager::OnCreate() {
    QelSingleton::OnCreate();
    configs = MakeConfigs();
    // Either a row tagged for this platform or less than 1024 MB of graphics memory makes this
    // false. It is settled before the choice below raises its event, so listeners can already ask
    // IsHighCPU.
    hasStrongGraphics = std::ranges::count(FindTagsOfDevice(ReadList(lowCPUListFile)), platformTag) == 0 &&
                        WorldService<DeviceInfo>().graphicsMemoryMB >= leastStrongGraphicsMB;
    // Must come before the choice, because DetectLevel reads the names gathered here.
    ParseDeviceList(ReadList(lowRezListFile));
    SetCurrentLODConfig();
}

void QelLODConfigManager::SetCurrentLODConfig() {
    const int lowest = static_cast<int>(configs.size()) - 1;
    if (QelLODManager::IsLowEndForced()) return Select(lowest);
    // Clamped because it becomes an index: with two configs, a saved 7 counts as 1, and a negative
    // number as 0, which means detection.
    const int forcedLevel = std::clamp(Preferences::GetInt(forcedLevelKey), 0, lowest);
    Select(forcedLevel != 0 ? forcedLevel : DetectLevel());
}

void QelLODConfigManager::ForceLODConfig(std::string_view configName) {
    const auto found = std::ranges::find(configs, configName, &QelLODConfig::configName);
    if (found != configs.end()) Select(found - configs.begin());
}

void QelLODConfigManager::ParseDeviceList(std::string_view json) {
    std::ranges::copy(FindTagsOfDevice(json), std::back_inserter(listedUnder));
}

size_t QelLODConfigManager::DetectLevel() const {
    const DeviceInfo& device = WorldService<DeviceInfo>();
    if (!device.hasGraphicsCard) return configs.size() - 1;
    // Goes from the weakest tier upwards, so a device that fits several gets the weakest. The
    // limits are inclusive: 1024 MB of memory is still "Low". An unlisted desktop with 1080
    // pixels, 4096 MB and 2400 MHz exceeds 512, 1024 and 2000, and so ends at 0.
    for (size_t level = configs.size() - 1; level > 0; --level) {
        const QelLODConfig& config = configs[level];
        const bool isWeak = device.screenWidth <= config.maxScreenWidth || device.memoryMB <= config.maximumRamMB ||
                            device.processorMHz <= config.maximumCPUMHz;
        if (isWeak || std::ranges::count(listedUnder, config.configName) > 0) return level;
    }
    return 0;
}

void QelLODConfigManager::Select(size_t level) {
    current = level;
    WorldService<RenderQuality>() = configs[level].rendering;
    // Comes last, so that listeners see the new tier and drawing. It is raised even if the tier is
    // the same as before.
    onLODConfigChange.Raise();
}
