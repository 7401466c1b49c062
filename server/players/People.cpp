#include "server/players/People.h"

#include "core/json/FieldReaders.h"
#include "core/tables/Tables.h"
#include "profile/tables/Cells.h"
#include "server/account/Account.h"
#include "server/frame/Call.h"
#include "server/profile/Holdings.h"
#include "superstars/tables/XPTableData.h"

TABLE(Cast);

void CastMember::Populate(const JsonObject& row) {
    ID = Cells::LoadText(row, "ID");
    Name = Cells::LoadText(row, "Name");
    Rank = QZUtils::LoadInt(row, "Rank", 1);
    Skill = QZUtils::LoadInt(row, "Skill", 0) / 100.0;
    Temper = Cells::LoadText(row, "Temper");
    FactionID = Cells::LoadText(row, "FactionID");
    FactionRole = Cells::LoadText(row, "FactionRole");
}

std::minstd_rand CastMember::MakeDice(int64_t hour, int64_t purpose) const {
    const int64_t seed = hour * 31 + Cast::Instance().GetIndex(this) * 7919 + purpose * 104'729;
    std::minstd_rand dice(static_cast<uint32_t>(seed));
    dice.discard(10);
    return dice;
}

std::optional<Person> People::Find(Call& call, const std::string& id) {
    if (const CastMember* member = Cast::Instance().GetData(id, AllowNull))
        return Person{id, member->Name, member->Rank, member};
    if (call.State<Account>(id).createdAt == 0) return {};
    const XPTableData* ranks = XPTableDataManager::Instance().GetData("PlayerRank", AllowNull);
    return Person{id, call.State<PlayerStanding>(id).name,
                  ranks ? ranks->GetCurrentLevel(call.State<Holdings>(id).rankXP) : 1};
}
