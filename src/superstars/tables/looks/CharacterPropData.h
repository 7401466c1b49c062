#pragma once

#include "core/tables/DataManager.h"
#include "core/util/NamedEnum.h"
#include "engine/base/Math.h"

NAMED_ENUM(PropTargetType, None, Ability, Strike);

/// A prop that a wrestler holds during one move or one kind of strike.
class CharacterPropData : public LoadableData {
public:
    ::PropTargetType PropTargetType = ::PropTargetType::None;
    /// The animator trigger of a move's prop; a strike's prop has a tier and a variation instead.
    std::string PropTargetName;
    int StrikeTier = 0;
    int Variation = 0;
    std::string Character_SS_ID;

    std::string Template;
    /// Which wrestler of the animation gets it: "A" or "B".
    std::string PlayerToAttachProp;
    std::string BoneToAttach;
    Vec3 Position{0};
    Vec3 Rotation{0};
    std::string MeshToHide;
    bool NeedTrigger = false;
    bool PreTurnedOn = false;

    void Populate(const JsonObject& row) override;
};

class CharacterPropDataManager : public DataManager<CharacterPropDataManager, CharacterPropData> {
public:
    CharacterPropDataManager() : DataManager("db_CharacterProp.json") {}

    // Both keep the order of the file.
    std::vector<const CharacterPropData*> GetAbilityProps(std::string_view animTrigger) const;
    std::vector<const CharacterPropData*> GetStrikeProps(int tier, int variation) const;
};
