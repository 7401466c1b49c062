/*
 * Holds the two PvP line-ups and carries them to and from the save. Loading builds copies of the
 * members from their records. UpdateMultiplayerData then exchanges them for the roster's own
 * objects once the roster is known, and closes the gaps. The talent totals are written with the
 * save but not read back, as they are computed from the members.
 */
#include "profile/save/GRMultiplayerData.h"

#include "engine/base/Log.h"
#include "net/protocol/WireFields.h"
#include "profile/PlayerInfoScript.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

using LineUp = GRMultiplayerData::LineUp;

void LinkToRoster(LineUp& lineUp) {
    const GRResourceData& inventory = GRResourceData::Current();
    // Until the roster is known the copies stay, since a lookup could not tell a superstar who is
    // gone from one who has not arrived.
    if (inventory.IsRosterKnown()) {
        for (WrestlerPtr& member : lineUp) member = inventory.FindOwnedCounterpart(member);
    }
    // This runs in either case, so places that were empty before the linking go as well.
    std::erase(lineUp, nullptr);
}

JsonArray WriteLineUp(const LineUp& lineUp) {
    JsonArray records;
    for (const WrestlerPtr& member : lineUp) {
        if (member) records.push_back(member->SaveToDict());
    }
    return records;
}

// The copy only stands in until the roster arrives, so one that cannot be read need only say who it is.
WrestlerPtr ReadMember(const WrestlerData& form, const JsonObject& record) {
    try {
        return std::make_shared<WrestlerItem>(record, nullptr);
    } catch (const std::exception& error) {
        Log::Warning("The saved line-up's record of \"{}\" cannot be read: {}", form.ID, error.what());
        return std::make_shared<WrestlerItem>(form);
    }
}

// A superstar that has left the tables, or of whom nothing can be read, leaves the line-up; the rest of the save is
// still good.
LineUp ReadLineUp(const JsonObject& section, std::string_view key) {
    LineUp lineUp;
    for (const JsonValue& record : QZUtils::LoadList(section, key)) {
        WireValues::TryRead(WireSource::Reply, key, [&] {
            const std::string id = QZUtils::LoadString(record.as_object(), "ID", "");
            const WrestlerData* form = WrestlerDataManager::Instance().GetData(id, AllowNull);
            // The as_object call above has thrown for a record that is no object, so get_object,
            // which does not check, can be used here.
            if (form) lineUp.push_back(ReadMember(*form, record.get_object()));
        });
    }
    return lineUp;
}

}  // namespace

int GRMultiplayerData::TotalTalentOfOffensiveSS() const {
    return GRResourceData::SumTalent(OffensiveSS);
}

int GRMultiplayerData::TotalTalentOfDefensiveSS() const {
    return GRResourceData::SumTalent(DefensiveSS);
}

bool GRMultiplayerData::isPVPTeamSizeValid(bool isOffense) const {
    const LineUp& lineUp = isOffense ? OffensiveSS : DefensiveSS;
    // Empty places are not counted: five places of which two are null make a team of 3, which lies
    // within 1 to maxTeamSize.
    return isPVPTeamSizeValid(static_cast<int>(std::ssize(lineUp) - std::ranges::count(lineUp, WrestlerPtr())));
}

void GRMultiplayerData::UpdateMultiplayerData() {
    LinkToRoster(DefensiveSS);
    LinkToRoster(OffensiveSS);
    // LinkToRoster has to come first: it removes the null members, which this predicate would
    // dereference, and the flags are then read from the roster's own objects.
    std::erase_if(OffensiveSS, [](const WrestlerPtr& member) { return member->InFactionFeud || member->InFightCard; });
}

JsonObject GRMultiplayerData::ToDict() const {
    JsonObject section{{"TotalTalentOfOffensiveSS", TotalTalentOfOffensiveSS()},
                       {"TotalTalentOfDefensiveSS", TotalTalentOfDefensiveSS()}};
    section["OffensiveSS"] = WriteLineUp(OffensiveSS);
    section["DefensiveSS"] = WriteLineUp(DefensiveSS);
    return section;
}

void GRMultiplayerData::LoadFromDict(const JsonObject& section) {
    DefensiveSS = ReadLineUp(section, "DefensiveSS");
    OffensiveSS = ReadLineUp(section, "OffensiveSS");
}
