#include "server/factions/CastFactions.h"

#include "core/json/FieldReaders.h"
#include "engine/base/Guard.h"
#include "profile/tables/Cells.h"
#include "server/factions/Factions.h"
#include "server/frame/Handlers.h"
#include "server/players/People.h"

TABLE(CastFactions);

void CastFactionData::Populate(const JsonObject& row) {
    ID = Cells::LoadText(row, "ID");
    Name = Cells::LoadText(row, "Name");
    Symbol = Cells::LoadText(row, "Symbol");
    Status = Cells::LoadText(row, "Status");
    Level = QZUtils::LoadInt(row, "Level", 1);
    XP = QZUtils::LoadInt(row, "XP", 0);
    Headline = Cells::LoadText(row, "Headline");
    Description = Cells::LoadText(row, "Description");
}

namespace {

/// Members for whom its level has no room are left out.
void FoundCastFaction(Call& call, const CastFactionData& row) {
    Factions& factions = Factions::Of(call);
    const auto members = Cast::Instance().FindAll([&](const CastMember& each) { return each.FactionID == row.ID; });
    StoredFaction* faction = nullptr;
    for (const CastMember* member : members) {
        if (!faction) {
            faction = &factions.Found(member->ID, {.ID = row.ID,
                                                   .Name = row.Name,
                                                   .Description = row.Description,
                                                   .Headline = row.Headline,
                                                   .Symbol = row.Symbol,
                                                   .RecruitmentStatus = row.Status,
                                                   .HelpWeeklyAvg = 4.0f * static_cast<float>(members.size()),
                                                   .XP = row.XP,
                                                   .Level = row.Level});
        } else if (!factions.IsFull(*faction)) {
            factions.Add(*faction, member->ID, member->FactionRole);
        }
    }
}

/// A faction that cannot be founded, such as one with the name of another, costs only itself.
void FoundCastFactions(Call& call) {
    if (call.db.Find("SELECT id FROM factions")) return;
    for (const CastFactionData* row : CastFactions::Instance().GetDatabase()) {
        Guarded(nullptr, fmt::format("Founding the cast's faction \"{}\"", row->ID), [&] {
            call.db.Transact([&] {
                Call founding(call.db, call.config, "");
                FoundCastFaction(founding, *row);
                founding.Finish();
            });
        });
    }
}
ON_START(FoundCastFactions);

}  // namespace
