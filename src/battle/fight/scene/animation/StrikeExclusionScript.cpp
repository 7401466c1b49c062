/*
 * Checks a blow against a list of excluded combinations of tier, variation and position, and picks
 * a replacement from the same tier.
 */
#include "battle/fight/scene/animation/StrikeExclusionScript.h"

#include "engine/templates/Fields.h"

COMPONENT(StrikeExclusionScript);

void StrikeExclusionScript::StrikeVariationItem::Describe(Fields& f) {
    FIELDS(f, tier, var, type);
}

void StrikeExclusionScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, exclusion_list);
}

bool StrikeExclusionScript::IsExcluded(int tier, int variation, StrikePosition position) const {
    return std::ranges::any_of(exclusion_list, [&](const StrikeVariationItem& item) {
        return item.tier == tier && item.var == variation && item.type == position;
    });
}

int StrikeExclusionScript::ProcessExclusionList(int tier, int variation, StrikePosition position, int count) const {
    if (!IsExcluded(tier, variation, position)) return variation;
    // Starts at 1, not after `variation`: with 1 and 3 excluded, 3 becomes 2.
    for (int other = 1; other <= count; ++other) {
        if (!IsExcluded(tier, other, position)) return other;
    }
    // Nothing else is left, so the excluded blow itself is returned, and callers can't take the
    // result as allowed.
    return variation;
}
