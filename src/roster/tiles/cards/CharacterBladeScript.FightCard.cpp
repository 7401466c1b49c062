/*
 * Fills a slot of a fight card under the slot's requirement. FightCardSelectWrestler opens the
 * roster with OnRosterWrestlerSelect as its callback, and the wrestler chosen there goes on to
 * FightCardSetWrestler unless the screen's own callback takes him. Both ends look up the
 * LineupHost anew and do nothing without it.
 */
#include <fmt/ranges.h>

#include "profile/inventory/GRResourceData.h"
#include "roster/RosterContext.h"
#include "roster/tiles/cards/CharacterBladeScript.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/screens/UIManager.h"

// A null wrestler passes, since emptying a slot breaks no requirement.
bool CharacterBladeScript::CanSetWrestler(const WrestlerPtr& wrestler) const {
    return !wrestler || fightCardReqData.DoesWrestlerMeetRequirements(*wrestler);
}

// A poster that the player holds counts like its wrestler.
bool CharacterBladeScript::HasCandidate() const {
    const GRResourceData& inventory = GRResourceData::Current();
    const auto admitsPoster = [this](const PosterData* poster) {
        return fightCardReqData.DoesWrestlerMeetRequirements(WrestlerItem(*poster->WrestlerToRecruit));
    };
    return std::ranges::any_of(inventory.Wrestlers,
                               [this](const WrestlerPtr& owned) { return CanSetWrestler(owned); }) ||
           std::ranges::any_of(inventory.GetRecruitablePosters(), admitsPoster);
}

// A required wrestler displaces the groups, in the same order of precedence as for the roster's
// filter below. Ids without a name are left out of the list.
std::string CharacterBladeScript::GetRequirementNames() const {
    const std::string& wrestlerId = fightCardReqData.SuperStarID;
    std::vector<std::string> names;
    for (const std::string& id : wrestlerId.empty() ? fightCardReqData.EraGroupIDs : std::vector{wrestlerId}) {
        if (std::string name = GetRequirementName(id); !name.empty()) names.push_back(std::move(name));
    }
    return fmt::format("{}", fmt::join(names, ", "));
}

void CharacterBladeScript::FightCardSelectWrestler() {
    LineupHost* host = LineupHost::Find();
    if (!host) return;
    if (!fightCardReqData.IsEmpty() && !HasCandidate()) return host->ShowLootConfirm(GetRequirementNames());

    std::vector<WrestlerPtr> assigned = host->GetLineup();
    // Empty slots come as nulls and have to go before the loop below uses each wrestler's Form.
    std::erase(assigned, nullptr);
    std::vector<std::string> assignedIds;
    for (const WrestlerPtr& wrestler : assigned) assignedIds.push_back(wrestler->Form->ID);

    ScreenInfo info;
    info.Add("Mode", GetEnumName(RosterMenuMode::WrestlerSelect));
    info.Add("AssignedSS", assigned).Add("currentList", assignedIds).Add("fightCard", true);
    info.Add("wrestlerSelector", Callback<WrestlerPtr>(this, &CharacterBladeScript::OnRosterWrestlerSelect));
    if (Wrestler) info.Add("Current", Wrestler->Form->ID);
    if (!fightCardReqData.SuperStarID.empty()) {
        info.Add("RequiredSS", fightCardReqData.SuperStarID);
    } else if (!fightCardReqData.EraGroupIDs.empty()) {
        info.Add("RequiredSSMulti", fightCardReqData.EraGroupIDs);
    }
    UIManager::Instance()->QueuePush("frontEnd_roster_default", info);
}

void CharacterBladeScript::OnRosterWrestlerSelect(WrestlerPtr wrestler) {
    if (onFightCardWrestlerSelect) return onFightCardWrestlerSelect(this, wrestler);
    FightCardSetWrestler(wrestler, false, true);
}

// True does not mean that he was placed: if he still needs time to full health, the host's health
// window opens and Place is not called here. Choosing the same wrestler again needs forceSet. A
// null wrestler skips the health test and is passed on to Place.
bool CharacterBladeScript::FightCardSetWrestler(WrestlerPtr wrestler, bool forceSet, bool forceRefresh) {
    LineupHost* host = LineupHost::Find();
    if (!host || !host->IsFightCardHub() || !CanSetWrestler(wrestler)) return false;
    if (wrestler == Wrestler && !forceSet) return false;
    if (wrestler && wrestler->GetTimeUntilFullHealth() >= 1) {
        host->OpenHealthModal(wrestler, this);
        return true;
    }

    if (!host->Place(wrestler, Slot)) return false;
    if (forceRefresh) host->OnLineupChanged();
    return true;
}
