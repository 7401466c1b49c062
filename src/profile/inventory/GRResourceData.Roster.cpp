#include "profile/inventory/GRResourceData.h"
#include "modes/pve/Campaign.h"
#include "profile/PlayerInfoScript.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/rules/WrestlerSorting.h"

namespace {

constexpr int pvpTeamSize = 2;

template <std::predicate<const WrestlerItem&> Match>
WrestlerPtr FindFirstOf(const Roster& roster, Match match) {
    const auto found = std::ranges::find_if(roster, [&](const WrestlerPtr& wrestler) { return match(*wrestler); });
    return found == roster.end() ? nullptr : *found;
}

}  // namespace

int GRResourceData::GetRankLevel() const {
    const auto owner = PlayerInfoScript::Instance();
    return owner ? owner->SaveData.PlayerData.GetRankLevel() : 0;
}

WeaponPtr GRResourceData::FindWeapon(std::string_view uniqueId) const {
    const auto found = Weapons.find(uniqueId);
    return found == Weapons.end() ? nullptr : found->second;
}

WrestlerPtr GRResourceData::GetWrestler(std::string_view wrestlerId) const {
    return FindFirstOf(Wrestlers, [&](const WrestlerItem& wrestler) { return wrestler.Form->ID == wrestlerId; });
}

WrestlerPtr GRResourceData::GetWrestlerWithWeapon(const WeaponItem* weapon) const {
    if (!weapon || weapon->UniqueID.empty()) return nullptr;
    return FindFirstOf(Wrestlers, [&](const WrestlerItem& wrestler) { return wrestler.HasEquippedWeapon(*weapon); });
}

WrestlerPtr GRResourceData::GetNthWrestler(const std::vector<std::string>& usedWrestlerIds) const {
    return FindFirstOf(Wrestlers, [&](const WrestlerItem& wrestler) {
        return std::ranges::count(usedWrestlerIds, wrestler.Form->ID) == 0;
    });
}

WrestlerPtr GRResourceData::FindOwnedCounterpart(const WrestlerPtr& wrestler) const {
    if (!wrestler) return nullptr;
    const WrestlerPtr sameForm = GetWrestler(wrestler->Form->ID);
    return sameForm ? sameForm : GetWrestlerBySSGroupID(wrestler->Form->SSGroupID);
}

WeaponPtr GRResourceData::GetFirstWeapon(std::string_view weaponId) const {
    for (const auto& [uniqueId, weapon] : Weapons) {
        if (weapon->Weapon->ID == weaponId) return weapon;
    }
    return nullptr;
}

std::vector<std::string> GRResourceData::GetEquippedWeaponUniqueIds() const {
    std::vector<std::string> uniqueIds;
    for (const WrestlerPtr& wrestler : Wrestlers) {
        for (const WeaponPtr& weapon : wrestler->WeaponSet) {
            if (weapon && !weapon->UniqueID.empty()) uniqueIds.push_back(weapon->UniqueID);
        }
    }
    return uniqueIds;
}

WrestlerPtr GRResourceData::GetHighestTalentSS() const {
    const auto best = std::ranges::max_element(Wrestlers, {}, &WrestlerItem::Talent);
    return best != Wrestlers.end() && (*best)->Talent() > 0 ? *best : nullptr;
}

int GRResourceData::SumTalent(std::span<const WrestlerPtr> team) {
    int talent = 0;
    for (const WrestlerPtr& wrestler : team) talent += wrestler ? wrestler->Talent() : 0;
    return talent;
}

int GRResourceData::GetTotalTalentOfWrestlersOnTeam(bool isPlayer) {
    return SumTalent(isPlayer ? GameStateData::Current().PlayerWrestlers : GameStateData::Current().OpponentWrestlers);
}

void GRResourceData::SortWrestlerInventory() {
    std::vector<WrestlerPtr> sorted = Wrestlers.GetAll();
    WrestlerComparer(WrestlerSorts).Sort(sorted);
    Wrestlers.Become(sorted);
}

WrestlerPtr GRResourceData::GetCurrentWrestler() const {
    const WrestlerPtr selected = GetWrestler(GRPlayerData::Current().SelectedWrestlerID);
    return selected || Wrestlers.empty() ? selected : Wrestlers[0];
}

bool GRResourceData::IsWrestlerSelected(const WrestlerItem& wrestler) const {
    return wrestler.Form->ID == GRPlayerData::Current().SelectedWrestlerID;
}

WrestlerPtr GRResourceData::StepFromCurrent(int steps) const {
    if (Wrestlers.empty()) return nullptr;
    const auto position = static_cast<int>(std::ranges::find(Wrestlers, GetCurrentWrestler()) - Wrestlers.begin());
    return Wrestlers[(position + steps + Wrestlers.size()) % Wrestlers.size()];
}

// The pointer is copied because the caller may be passing one of the slots that are emptied here.
void GRResourceData::SetCurrentWrestler(WrestlerPtr wrestler, int slot) {
    GameStateData::Team& team = GameStateData::Current().PlayerWrestlers;
    if (wrestler && slot == 0) GRPlayerData::Current().SelectedWrestlerID = wrestler->Form->ID;
    std::ranges::replace(team, wrestler, nullptr);
    team.at(slot) = std::move(wrestler);
}

void GRResourceData::OverwritePlayerWrestlers(const WrestlerPtr& wrestler) {
    if (!wrestler) return;
    const std::string& groupId = wrestler->Form->SSGroupID;
    std::string& selectedId = GRPlayerData::Current().SelectedWrestlerID;
    const WrestlerData* selected = WrestlerDataManager::Instance().GetData(selectedId, AllowNull);
    if (!selected || selected->SSGroupID == groupId) selectedId = wrestler->Form->ID;
    for (WrestlerPtr& member : GameStateData::Current().PlayerWrestlers) {
        if (member && member->Form->SSGroupID == groupId) member = wrestler;
    }
}

bool GRResourceData::IsWrestlerSetInStateData(const WrestlerItem& wrestler) {
    const GameStateData& battle = GameStateData::Current();
    const int teamSize =
        battle.GetMatchMode() == MatchMode::PVP ? pvpTeamSize : Campaign::GetActiveQuestTeamSize().value_or(1);
    const auto slots =
        std::span(battle.PlayerWrestlers).first(std::clamp<int>(teamSize, 0, battle.PlayerWrestlers.size()));
    return std::ranges::any_of(slots,
                               [&](const WrestlerPtr& member) { return member && member->Form == wrestler.Form; });
}
