/*
 * Works out whether a gate is on from its table row and from the segment registered through
 * `UseSegment`. A final row settles the answer. Otherwise either source can switch the gate on,
 * and a negated segment entry overrules both. The segment is kept as a bare pointer, so it must
 * outlive its hold.
 */
#include "core/gates/FeatureGateManager.h"

#include "core/gates/FeatureGateData.h"

namespace {

IGateSegmentation* segmentation = nullptr;

std::span<const std::string> GetSegmentationGates() {
    return segmentation ? segmentation->GetSegmentationGates() : std::span<const std::string>();
}

}  // namespace

Hold FeatureGateManager::UseSegment(IGateSegmentation& segment) {
    segmentation = &segment;
    return Hold([&segment] {
        // A hold released late must not clear a segment that was registered after its own.
        if (segmentation == &segment) segmentation = nullptr;
    });
}

bool FeatureGateManager::IsFeatureActive(FeatureGate gate) {
    if (gate == FeatureGate::none) return false;
    const std::string_view name = GetEnumName(gate);
    const FeatureGateData* row = FeatureGateDataManager::Instance().GetData(name, AllowNull);
    if (row && row->isFinal) return row->isActive;

    bool isActive = row && row->isActive;
    for (const std::string_view entry : GetSegmentationGates()) {
        // A "!" entry wins wherever it stands, so the loop can't stop at a plain match.
        if (entry.starts_with('!') && entry.substr(1) == name) return false;
        isActive |= entry == name;
    }
    return isActive;
}

FeatureGate FeatureGateManager::ParseFeatureGate(std::string_view name) {
    for (const FeatureGate gate : GetEnumNames(FeatureGate::none).values) {
        if (EqualsIgnoringCase(GetEnumName(gate), Trim(name))) return gate;
    }
    return FeatureGate::none;
}

bool FeatureGateManager::IsReady() {
    return segmentation && segmentation->IsSegmentationReady() && FeatureGateDataManager::Instance().GetDataCount() > 0;
}

std::vector<std::string> FeatureGateManager::GetActiveFeatureGates() {
    std::vector<std::string> gates;
    for (const FeatureGateData* row : FeatureGateDataManager::Instance().GetDatabase()) {
        if (row->isActive) gates.emplace_back(Trim(row->ID));
    }
    for (const std::string& entry : GetSegmentationGates()) {
        if (std::ranges::count(gates, entry) == 0) gates.push_back(entry);
    }
    // This drops gates that the segment negates, and the "!" entries themselves, which parse to
    // `none`.
    std::erase_if(gates, [](const std::string& gate) { return !IsFeatureActive(gate); });
    return gates;
}
