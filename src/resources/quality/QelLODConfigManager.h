#pragma once

#include "core/QelSingleton.h"
#include "engine/base/Event.h"
#include "resources/quality/QelLODConfig.h"

/// Sorts the device into a tier of quality when it is first asked, and sets the engine's drawing to match.
/// Most code asks through `QelLODManager`.
class QelLODConfigManager : public QelSingleton<QelLODConfigManager> {
public:
    Event<> onLODConfigChange;

    void OnCreate() override;

    const QelLODConfig& GetCurrentLODConfig() const { return configs[current]; }
    const QelLODConfig& GetDefaultHighConfig() const { return configs.front(); }
    bool IsHighRez() const { return current == 0; }
    /// What the device would be without the saved options.
    bool IsDeviceLowEnd() const { return DetectLevel() != 0; }
    bool IsHighCPU() const { return IsHighRez() && hasStrongGraphics; }

    /// Chooses anew: by the saved options, else by the graphics card, device lists, screen, memory and processor.
    void SetCurrentLODConfig();
    /// An unknown name changes nothing.
    void ForceLODConfig(std::string_view configName);
    /// Adds rows of `{"D": model, "T": config name}`. They count from the next choice on.
    void ParseDeviceList(std::string_view json);

private:
    size_t DetectLevel() const;
    void Select(size_t level);

    /// The best comes first.
    std::vector<QelLODConfig> configs;
    size_t current = 0;
    /// The names of the configs whose lists hold this device.
    std::vector<std::string> listedUnder;
    bool hasStrongGraphics = true;
};
