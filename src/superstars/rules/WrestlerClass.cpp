#include "superstars/rules/WrestlerClass.h"

#include "core/text/QelLocalization.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/lineups/WrestlerLinksData.h"

namespace {

/// Whether the id is that of the form, of its group, of one of its memberships or of one of its group's links.
bool IsNamedBy(const WrestlerData& form, std::string_view id) {
    const auto hasId = [&](const EraAndStableData* membership) { return membership && membership->ID == id; };
    return form.ID == id || form.SSGroupID == id || std::ranges::any_of(form.Stables, hasId) ||
           WrestlerLinksDataManager::Instance().DoesWrestlerHaveLink(form.SSGroupID, id);
}

bool IsOfKind(std::string_view requirement, std::string_view kind) {
    return requirement.substr(0, requirement.find('_')) == kind;
}

std::optional<int> ParseLastNumber(std::string_view requirement) {
    return QZUtils::TryParseInvariant<int>(Split(requirement, '_').back());
}

}  // namespace

std::string WrestlerClass::GetClassName(GemType color) {
    if (GetStatOfGemType(color) == WrestlerStat::None) return "";
    return QelLocalization::Get("!!CLASS_" + ToUpper(GetEnumName(color)));
}

std::string WrestlerClass::GetClassLocID(GemType color) {
    switch (color) {
    case GemType::Black: return "!!CLASSINFO_STRIKER";
    case GemType::Red: return "!!CLASSINFO_POWERHOUSE";
    case GemType::Blue: return "!!CLASSINFO_ACROBAT";
    case GemType::Green: return "!!CLASSINFO_TECHNICIAN";
    case GemType::Yellow: return "!!CLASSINFO_SHOWBOAT";
    case GemType::Purple: return "!!CLASSINFO_TRICKSTER";
    default: return "";
    }
}

std::string WrestlerClass::GetClassInfo(GemType color) {
    return QelLocalization::Get(GetClassLocID(color));
}

std::string WrestlerClass::GetClassAndStyleInfo(GemType color, std::string_view style) {
    const std::string key = GetClassLocID(color);
    return key.empty() ? "" : QelLocalization::Get(key + "_" + ToUpper(style));
}

std::string WrestlerClass::GetSubclassName(std::string_view style) {
    using Style = SSGroupData::Style;
    if (ParseEnum<Style>(style).value_or(Style::None) == Style::None) return "";
    return QelLocalization::Get("!!CLASS_" + ToUpper(style));
}

bool CanHeFightThisMatch(const WrestlerItem& wrestler, std::string_view requirement) {
    if (requirement.empty() || IsNamedBy(*wrestler.Form, requirement)) return true;
    const int trainerCount = GetRequiredTrainerCountForMatch(requirement);
    if (trainerCount >= 1 && wrestler.GetTrainerCount() >= trainerCount) return true;
    if (requirement == "Rarity" || IsOfKind(requirement, "Tier")) return true;
    const std::optional<int> lowestRarity =
        IsOfKind(requirement, "Rarity") ? ParseLastNumber(requirement) : std::nullopt;
    return lowestRarity && wrestler.Form->Rarity >= *lowestRarity;
}

bool CanHeFightThisMatch(const WrestlerItem& wrestler, std::span<const std::string> requirements, bool matchAll) {
    const WrestlerData& form = *wrestler.Form;
    if (requirements.empty()) return true;
    if (!matchAll) return std::ranges::any_of(requirements, [&](const std::string& id) { return IsNamedBy(form, id); });

    // Of several rarities, the last one holds.
    std::optional<int> lowestRarity;
    for (const std::string& requirement : requirements) {
        if (IsOfKind(requirement, "Rarity")) {
            lowestRarity = ParseLastNumber(requirement).value_or(lowestRarity.value_or(1));
        } else if (!IsNamedBy(form, requirement)) {
            return false;
        }
    }
    return !lowestRarity || form.Rarity >= *lowestRarity;
}

int GetRequiredTrainerCountForMatch(std::string_view requirement) {
    constexpr std::string_view prefix = "Trainer:";
    if (!requirement.starts_with(prefix)) return -1;
    return QZUtils::TryParseInvariant<int>(requirement.substr(prefix.size())).value_or(-1);
}

std::string GetRequirementName(std::string_view requirement) {
    if (const auto* form = WrestlerDataManager::Instance().GetData(requirement, AllowNull)) return form->Name();
    if (const auto* group = SSGroupDataManager::Instance().GetData(requirement, AllowNull)) return group->Name;
    const auto* membership = EraAndStableDataManager::Instance().GetData(requirement, AllowNull);
    return membership ? QelLocalization::Get(membership->Name) : "";
}
