#pragma once

#include <array>
#include <string>

class PowerupData;
class TriggerScriptData;

/// A booster as the rules need it, whichever of the two tables its row is in.
struct Booster {
    /// The id of its trigger script, or of its power-up row.
    std::string id;
    /// The consumable that the server counts; empty for a power-up that is counted on the device.
    std::string consumableId;
    /// The name of its operation in `DWPowerupScripts`.
    std::string script;
    std::array<std::string, 3> params;
    /// What the player reads while aiming: a text key for a consumable, the text itself for a power-up.
    std::string prompt;

    static Booster From(const TriggerScriptData& row);
    static Booster From(const PowerupData& row);
};
