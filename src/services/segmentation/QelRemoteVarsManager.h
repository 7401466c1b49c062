#pragma once

#include "services/platform/RotatedFile.h"
#include "services/segmentation/QelSegmentationProvider.h"

/// The segmentation provider of a game that runs on one machine. It takes its values from "segmentation.json" in the
/// user's folder, reads that anew for every fetch and answers at once. docs/services.md describes the file. Like any
/// such service, it remembers what it was told about each player.
class QelRemoteVarsManager : public QelSegmentationProvider {
public:
    void AddVariable(std::string_view name, std::string_view defaultValue) override;
    const std::vector<QelSegmentationVariable>& GetAllVariables() const override { return variableCache; }

    void Start(const std::string& userId, const std::string& deviceToken) override;
    void SetUserAttributes(const JsonObject& attributes) override;
    void ForceContentUpdate(Completion fetched) override;

    void Track(const SegmentationEvent& event) override;
    void TrackPayment(double usDollars, std::string_view sku) override;

private:
    JsonObject ReadValues() const;
    bool AppliesToPlayer(const JsonObject& rule) const;
    std::string GetFetchedText(std::string_view name) const;

    std::vector<QelSegmentationVariable> variableCache;
    /// These may include variables that are defined only later, as the offer groups are.
    JsonObject fetchedValues;
    JsonObject userAttributes;
    /// The preference that keeps them for this player's next log-in.
    std::string storageKey;
    RotatedFile events{"analytics/segmentation.jsonl"};
};
