#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Hold.h"

/// Says what the segmentation variables mean for the game: which offers, data variants and feature gates the player
/// gets, the age limit, the support labels and the legal links. The start-up waits until it is ready, which it
/// becomes a moment after the log-in. It survives a reload of the app.
class GameSegmentationManager : public Object {
public:
    using Names = std::vector<std::string>;
    using OfferGroups = std::map<std::string, Names>;

    /// The age limit of a segment for which none has been decided yet.
    static constexpr int uninitializedAgeGate = 99;

    OfferGroups Offers;
    /// The distinct ids of all groups.
    Names allOfferIds;
    /// Sorted. The variants and the gates stay as they are for the length of a session.
    Names BlueprintVariants;
    Names FeatureGates;
    Names CSLabels;
    int AgeGate = 0;
    bool AdsConsentRequired = false;

    Event<> OnUpdateOffers;
    Event<> OnUpdateBlueprintVariants;
    /// Raised whenever the gates are set, also to the same ones.
    Event<> OnUpdateFeatureGates;
    Event<> OnUpdateCSLabels;

    static GameSegmentationManager& Instance();

    /// Called whenever a session is created. From then on, the segment has a say in the feature gates.
    void Initialize();
    /// Called when the session ends. The next log-in makes the manager ready again, with that player's variables.
    void ResetIsReady();
    /// Fetches the variables again and applies all of them, also the variants and the gates.
    void Reload();
    bool IsInitialized() const { return isInitialized; }
    bool IsReady() const { return isReady; }

    bool IsOfferActive(std::string_view offerId) const;
    bool IsFeatureActive(std::string_view gate) const;

    // A link is empty where the segment has none.
    std::string PrivacyPolicy() const;
    std::string PrivacyPolicyChildren() const;
    std::string TermsOfService() const;
    std::string AdsPolicy() const;

    // Each tells whether the list has changed. With `isOverride`, updates from the service leave it alone afterwards.
    bool SetOffers(OfferGroups groups, bool isOverride);
    bool SetBlueprintVariants(std::string_view variantsRaw, bool isOverride);
    bool SetFeatureGates(Names gates, bool isOverride);
    bool SetCSLabels(std::string_view labelsRaw, bool isOverride);

    /// The distinct, trimmed pieces of a list, without empty ones and without `ignoreValue` in any case.
    static Names ParseCommaDelimited(std::string_view raw, std::string_view ignoreValue = {});

private:
    void AddVariablesFromGameSegmentationDataManager();
    void OnSegmentationProviderStarted(bool success);
    void OnVariablesUpdated();

    bool isInitialized = false;
    bool isReady = false;
    bool areBlueprintVariantsSet = false;
    bool isOverridingOffers = false;
    bool isOverridingBlueprintVariants = false;
    bool isOverridingFeatureGates = false;
    bool isOverridingCSLabels = false;
    Hold sayInGates;
};
