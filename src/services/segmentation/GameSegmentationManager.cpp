/*
 * Turns the text values of the segmentation variables into the lists and settings that the game
 * asks for. `Initialize` connects to the segmentation service once; when its provider starts, the
 * active rows of the data table are registered as variables, and when variables are loaded,
 * `OnVariablesUpdated` reads, parses and stores them through the setters. Offers, support labels,
 * age limit and consent follow each load, whereas variants and gates are taken only while
 * `isReady` is false. An override flag, stored by the setter itself, keeps later loads away from
 * its list.
 */
#include "services/segmentation/GameSegmentationManager.h"

#include <fmt/format.h>

#include "core/gates/FeatureGateManager.h"
#include "core/util/Strings.h"
#include "engine/scene/World.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "services/segmentation/QelSegmentationManager.h"
#include "services/segmentation/SegmentationEvents.h"
#include "services/segmentation/tables/GameSegmentationData.h"
#include "store/offers/OffersManager.h"

namespace {

using Names = GameSegmentationManager::Names;
using OfferGroups = GameSegmentationManager::OfferGroups;

constexpr std::string_view variantsVariable = "BlueprintID";
constexpr std::string_view noOffer = "None";
constexpr std::string_view noVariant = "Default";

// Holds no state and looks the manager up at each call, so a single static object serves for all
// sessions. The gates are handed out by reference, which shows later changes as well.
class SegmentGates : public IGateSegmentation {
public:
    bool IsSegmentationReady() const override { return GameSegmentationManager::Instance().IsReady(); }
    const Names& GetSegmentationGates() override { return GameSegmentationManager::Instance().FeatureGates; }
};

/// Empty for a variable that is not registered.
std::string Read(std::string_view variable) {
    return QelSegmentationManager::Instance().GetVariableValue(variable).value_or("");
}

// Compares exactly: "Promo" and "promo" are two names.
bool Contains(const Names& names, std::string_view name) {
    return std::ranges::find(names, name) != names.end();
}

bool ContainsAll(const Names& names, const Names& wanted) {
    return std::ranges::all_of(wanted, [&](const std::string& name) { return Contains(names, name); });
}

/// Tells whether `list` held other names before, in whatever order.
bool Replace(Names& list, Names names) {
    // Equal sizes and a one-way check are enough as long as `names` has no duplicates, which
    // `ParseCommaDelimited` ensures. So {a, b} and {b, a} are the same, while {a, b} and {a, c}
    // are not. This has to be worked out before the move.
    const bool isSame = list.size() == names.size() && ContainsAll(list, names);
    list = std::move(names);
    return !isSame;
}

/// Offers that were only added to a group are no change, because nothing that is on display has to go.
bool HaveOffersChanged(const OfferGroups& before, const OfferGroups& after) {
    const auto isKept = [&](const auto& group) {
        return after.contains(group.first) && ContainsAll(after.at(group.first), group.second);
    };
    // With {shop: a, b} before, {shop: a, b, c} is no change, but {shop: a} is one, and so is a
    // second group, even an empty one.
    return before.size() != after.size() || !std::ranges::all_of(before, isKept);
}

/// One variable lists the groups, and each group is a variable that lists its offers.
OfferGroups ReadOfferGroups() {
    OfferGroups groups;
    for (const std::string& group :
         GameSegmentationManager::ParseCommaDelimited(Read("OfferVarsFieldList_live"), noOffer)) {
        // The group's name comes out of a value, so its variable may not be registered yet, and
        // `Read` would find nothing. A group whose value is "None" stays in the map with an empty
        // list.
        QelSegmentationManager::Instance().AddVariable(group, noOffer);
        groups[group] = GameSegmentationManager::ParseCommaDelimited(Read(group), noOffer);
    }
    return groups;
}

/// Every variable whose name begins like the main one adds its value, unless that is its own default.
std::string ReadBlueprintVariants() {
    // The main value goes first and is not checked, so it may be empty or the default;
    // `SetBlueprintVariants` filters that out. With "A" in the main variable and "B" in
    // "BlueprintID_Shop", whose default is "Default", the result is "A,B".
    Names variants = {Read(variantsVariable)};
    for (const QelSegmentationVariable& variable : QelSegmentationManager::Instance().GetAllVariables()) {
        const std::string_view name = Trim(variable.name);
        // The prefix is compared in any case, and a name shorter than it simply fails to match.
        if (name == variantsVariable || !EqualsIgnoringCase(name.substr(0, variantsVariable.size()), variantsVariable))
            continue;
        const std::string value(Trim(variable.GetValue()));
        // Whole values are compared here, so "B" and "B,C" are both added; the repeated piece goes
        // when the joined text is parsed.
        if (!value.empty() && value != Trim(variable.defaultValue) && !Contains(variants, value))
            variants.push_back(value);
    }
    return fmt::format("{}", fmt::join(variants, ","));
}

}  // namespace

GameSegmentationManager& GameSegmentationManager::Instance() {
    return WorldService<GameSegmentationManager>();
}

void GameSegmentationManager::Initialize() {
    // Only the first call gets past this line, so the events are not connected twice. Later
    // sessions just reset the state.
    if (std::exchange(isInitialized, true)) return ResetIsReady();

    static SegmentGates gates;
    sayInGates = FeatureGateManager::UseSegment(gates);
    QelSegmentationManager& segmentation = QelSegmentationManager::Instance();
    segmentation.OnProviderStarting.Connect(this,
                                            &GameSegmentationManager::AddVariablesFromGameSegmentationDataManager);
    segmentation.OnProviderStarted.Connect(this, &GameSegmentationManager::OnSegmentationProviderStarted);
    segmentation.OnVariablesLoaded.Connect(this, &GameSegmentationManager::OnVariablesUpdated);
    Analytics::TrackSegmentationVarsEvent("session_init");
}

// The lists and the override flags stay as they are. Clearing `isReady` is what lets the next load
// replace variants and gates.
void GameSegmentationManager::ResetIsReady() {
    QelSegmentationManager::Instance().ForgetUser();
    isReady = areBlueprintVariantsSet = false;
}

void GameSegmentationManager::Reload() {
    // Cleared before the fetch: if the answer came within the call, it would otherwise skip the
    // variants and gates, and its `isReady` would be wiped afterwards.
    isReady = areBlueprintVariantsSet = false;
    QelSegmentationManager::Instance().ForceContentUpdate();
}

void GameSegmentationManager::AddVariablesFromGameSegmentationDataManager() {
    for (const GameSegmentationData* row : GameSegmentationDataManager::Instance().GetDatabase()) {
        if (row->isActive && !row->name.empty())
            QelSegmentationManager::Instance().AddVariable(row->name, row->defaultValue);
    }
}

void GameSegmentationManager::OnSegmentationProviderStarted(bool success) {
    Analytics::TrackSegmentationVarsEvent("started", {{"success", success ? "True" : "False"}});
}

void GameSegmentationManager::OnVariablesUpdated() {
    // While offers are overridden, the groups are not even read, so their variables are not
    // registered here either.
    const bool offersChanged = !isOverridingOffers && SetOffers(ReadOfferGroups(), false);

    const std::string variants = ReadBlueprintVariants();
    const std::string gates = Read("FeatureGate");
    // Kept in a variable because the analytics below report it too.
    const bool appliesVariants = !isReady && !isOverridingBlueprintVariants;
    if (appliesVariants) SetBlueprintVariants(variants, false);
    if (!isReady && !isOverridingFeatureGates) SetFeatureGates(ParseCommaDelimited(gates), false);

    const std::string ageGate = Read("AgeGate");
    const std::string consent = Read("GDPR_Consent");
    AgeGate = QZUtils::ParseInvariantDefault<int>(ageGate);
    AdsConsentRequired = QZUtils::ParseInvariantDefault<bool>(consent);
    if (!isOverridingCSLabels) SetCSLabels(Read("CSLabels"), false);

    Analytics::TrackSegmentationVarsEvent("variables_updated", {{"variants", variants},
                                                                {"variants_applied", appliesVariants},
                                                                {"feature_gates", gates},
                                                                {"feature_gates_applied", !isReady},
                                                                {"offers_changed", offersChanged},
                                                                {"age_gate_raw", ageGate},
                                                                {"age_gate_parsed", AgeGate},
                                                                {"ads_consent_info", consent},
                                                                {"ads_consent_required", AdsConsentRequired}});
    // Set this late because the checks and the analytics above need the old value. Listeners to
    // the setters' events therefore still see `IsReady()` as false during the first load, while
    // the offers' displays are updated with the manager ready.
    isReady = true;
    if (offersChanged) OffersManager::UpdateOffersAndDisplays();
}

bool GameSegmentationManager::IsOfferActive(std::string_view offerId) const {
    return Contains(allOfferIds, offerId);
}

bool GameSegmentationManager::IsFeatureActive(std::string_view gate) const {
    return Contains(FeatureGates, gate);
}

// The links are read anew at each call instead of being stored, so they follow the variables and
// have no override.
std::string GameSegmentationManager::PrivacyPolicy() const {
    return Read("GDPR_PrivacyPolicy");
}

std::string GameSegmentationManager::PrivacyPolicyChildren() const {
    return Read("GDPR_PrivacyPolicy_Children");
}

std::string GameSegmentationManager::TermsOfService() const {
    return Read("GDPR_TermsOfUse");
}

std::string GameSegmentationManager::AdsPolicy() const {
    return Read("AdNetworkPartners_URL");
}

bool GameSegmentationManager::SetOffers(OfferGroups groups, bool isOverride) {
    isOverridingOffers = isOverride;
    // Has to be compared before the new groups are moved into `Offers`.
    const bool hasChanged = HaveOffersChanged(Offers, groups);
    Offers = std::move(groups);

    Names ids;
    for (const auto& [name, offers] : Offers) ids.insert(ids.end(), offers.begin(), offers.end());
    const std::string joinedIds = fmt::format("{}", fmt::join(ids, ","));
    // An offer may be in several groups: {a: x, y} and {b: y} join to "x,y,y", which leaves x and
    // y here.
    allOfferIds = ParseCommaDelimited(joinedIds);
    // Offers that were merely added are stored by now, but raise no event.
    if (!hasChanged) return false;

    Analytics::TrackSegmentationVarsEvent("offers_changed", {{"offerid", joinedIds}});
    OnUpdateOffers.Raise();
    return true;
}

bool GameSegmentationManager::SetBlueprintVariants(std::string_view variantsRaw, bool isOverride) {
    isOverridingBlueprintVariants = isOverride;
    Names variants = ParseCommaDelimited(variantsRaw, noVariant);
    // Sorted without regard to case, so "b,A" becomes A, b; the order in the raw text makes no
    // difference.
    std::ranges::stable_sort(variants, {}, &ToUpper);
    // `Replace` stands first so that the new list is stored in either case. The first set after a
    // reset goes on even with the same names, so listeners hear of the variants once per session
    // at least.
    if (!Replace(BlueprintVariants, std::move(variants)) && areBlueprintVariantsSet) return false;

    areBlueprintVariantsSet = true;
    GRAnalyticsManager::Instance()->SetProperty("ab_group", JsonValue(variantsRaw));
    OnUpdateBlueprintVariants.Raise();
    return true;
}

// The gates are stored as given, so the caller has to pass them without duplicates for the answer
// to be right.
bool GameSegmentationManager::SetFeatureGates(Names gates, bool isOverride) {
    isOverridingFeatureGates = isOverride;
    const bool hasChanged = Replace(FeatureGates, std::move(gates));
    OnUpdateFeatureGates.Raise();
    return hasChanged;
}

bool GameSegmentationManager::SetCSLabels(std::string_view labelsRaw, bool isOverride) {
    isOverridingCSLabels = isOverride;
    // The same labels in another order are stored but raise no event.
    const bool hasChanged = Replace(CSLabels, ParseCommaDelimited(labelsRaw));
    if (hasChanged) OnUpdateCSLabels.Raise();
    return hasChanged;
}

// Keeps the order and the first of equal pieces: "a, none,,b,a" with "None" to ignore gives a, b.
// Duplicates are compared exactly, so "A,a" keeps both.
Names GameSegmentationManager::ParseCommaDelimited(std::string_view raw, std::string_view ignoreValue) {
    Names names;
    for (std::string& piece : SplitTrimmed(raw, ',')) {
        if (!piece.empty() && !EqualsIgnoringCase(piece, ignoreValue) && !Contains(names, piece))
            names.push_back(std::move(piece));
    }
    return names;
}
