#pragma once

#include <functional>
#include <optional>

#include "battle/board/tables/BoxedValue.h"
#include "core/tables/DataManager.h"

class PZGameBlock;

enum class AffectedPlayer { Both, Owner, Opponent, Custom };
ENUM_NAMES(AffectedPlayer, Both, Owner, Opponent, Custom);

/// One gem modifier: the gems that it may lie on, whom it acts on, and how it is shown and described.
class GemModifierData : public LoadableData {
public:
    /// Gives a value of a move's trigger script, such as "val1" or "Description", for a description.
    using TriggerScriptReader = std::function<std::string(std::string_view scriptName, std::string_view valueName)>;

    GemModifier gemModifier = GemModifier::None;
    std::string DisplayName;
    /// Sorted.
    std::vector<std::string> ValidGemIDs;
    std::string TexturePath1;
    std::string TexturePath2;
    AffectedPlayer affectedPlayer = AffectedPlayer::Both;
    int AIPriority_AffectsSelf = 0;
    int AIPriority_AffectsOpponent = 0;
    std::string Description_AffectsSelf;
    std::string Description_AffectsOpponent;

    void Populate(const JsonObject& row) override;

    bool AffectsPlayer(int playerIndex, int ownerPlayerIndex) const;
    bool HasOwnership() const;
    /// The first picture when it acts on the user, the second when it acts on the opponent only.
    std::optional<std::string> GetTexturePath(int ownerPlayerIndex, int multiplier) const;
    bool IsValidGemID(std::string_view gemID) const;
    bool IsValidGemType(GemType gemType) const;

    /// One of the two descriptions with the values of the piece's modifier filled in.
    static std::string ParseDescription(const PZGameBlock& block, std::string description,
                                        const TriggerScriptReader& readScript = {});
    /// Modifiers and gems by their display names.
    static std::string ConvertToString(const BoxedValue& value, bool negate = false);
};

class GemModifierDataManager : public DataManager<GemModifierDataManager, GemModifierData> {
public:
    GemModifierDataManager();

    /// Null without a row.
    static const GemModifierData* GetDataByModifier(GemModifier modifier);
    /// The opponent's traps are hidden.
    static bool IsGemModifierVisible(GemModifier modifier, int ownerPlayerIndex) {
        return modifier != GemModifier::Trap || ownerPlayerIndex == 0;
    }
};
