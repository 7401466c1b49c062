#pragma once

#include "engine/base/EnumNames.h"
#include "engine/scene/Component.h"

/// Where the target of a blow is.
enum class StrikePosition { stand, corner, ground };
ENUM_NAMES(StrikePosition, stand, corner, ground);

/// Keeps the wrestler beside it from blows that do not suit the position of his target. Tiers and variations count
/// from 1.
class StrikeExclusionScript : public Component {
public:
    struct StrikeVariationItem {
        int tier = 0;
        int var = 0;
        StrikePosition type = StrikePosition::stand;

        void Describe(Fields& f);
    };

    void Describe(Fields& f) override;

    /// `variation` unless it is excluded; then the first of the tier's `count` that is not, if there is one.
    int ProcessExclusionList(int tier, int variation, StrikePosition position, int count) const;

private:
    bool IsExcluded(int tier, int variation, StrikePosition position) const;

    std::vector<StrikeVariationItem> exclusion_list;
};
