#pragma once

#include <string>
#include <vector>

#include "core/json/Json.h"
#include "engine/base/Completion.h"

/// A value that the segmentation service may set for each player.
struct QelSegmentationVariable {
    std::string name;
    std::string defaultValue;
    std::string valueFromProvider;

    /// The provider's text without the white space around it, or the default where that leaves nothing.
    std::string GetValue() const;
};

/// A moment of the game on which the segmentation service may act.
struct SegmentationEvent {
    std::string name;
    JsonObject parameters;
    double value = 0;
    std::string info;
};

/// The service that sorts players into segments and gives each segment its values. It is only ever called by
/// `QelSegmentationManager`, and answers on the main thread.
class QelSegmentationProvider {
public:
    virtual ~QelSegmentationProvider() = default;

    /// Defines a variable. One that is defined already keeps its first default.
    virtual void AddVariable(std::string_view name, std::string_view defaultValue) = 0;
    /// In the order in which they were defined.
    virtual const std::vector<QelSegmentationVariable>& GetAllVariables() const = 0;

    /// Says whose variables are wanted. It is called after every log-in.
    virtual void Start(const std::string& userId, const std::string& deviceToken) = 0;
    /// Adds to what the service knows about the player.
    virtual void SetUserAttributes(const JsonObject& attributes) = 0;
    /// Fetches the variables anew.
    virtual void ForceContentUpdate(Completion fetched) = 0;

    virtual void Track(const SegmentationEvent& event) = 0;
    virtual void TrackPayment(double usDollars, std::string_view sku) = 0;
};
