#pragma once

#include <string>

#include "core/gates/FeatureGate.h"
#include "engine/base/Hold.h"

/// Knows the player's segment.
class IGateSegmentation {
public:
    virtual bool IsSegmentationReady() const = 0;
    /// A gate's name switches it on; with "!" before it, off.
    virtual const std::vector<std::string>& GetSegmentationGates() = 0;
};

/// Answers whether a feature is on, from the gate table and the player's segment. Nothing is cached, so an answer can
/// change while the game runs.
class FeatureGateManager {
public:
    /// While held, the segment has a say. Without one, as on the server, the table alone decides.
    static Hold UseSegment(IGateSegmentation& segment);

    static bool IsFeatureActive(FeatureGate gate);
    static bool IsFeatureActive(std::string_view gate) { return IsFeatureActive(ParseFeatureGate(gate)); }
    /// Ignores case and blanks around it; `none` for what names no gate.
    static FeatureGate ParseFeatureGate(std::string_view name);
    static bool IsReady();
    /// The table's first, then the segment's.
    static std::vector<std::string> GetActiveFeatureGates();
};
