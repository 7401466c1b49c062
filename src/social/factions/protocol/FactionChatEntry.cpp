#include "social/factions/protocol/FactionChatEntry.h"

#include "core/json/FieldReaders.h"
#include "core/text/FillText.h"
#include "social/factions/tables/FactionPermissionData.h"

std::string FactionChatEntry::Translate() const {
    const std::string role = QZUtils::LoadString(CustomData, "new_rank", "Recruit");
    const FactionPermissionData* row = FactionPermissionsDataManager::Instance().GetData(role, AllowNull);
    return FillText(Message, {{"member_name", UserName},
                              {"member_name_by", QZUtils::LoadString(CustomData, "by", "member")},
                              {"faction_name", TargetAlliance},
                              {"faction_level", QZUtils::LoadInt(CustomData, "faction_level", 1)},
                              {"score", QZUtils::LoadInt(CustomData, "score", 0)},
                              {"opponent_score", QZUtils::LoadInt(CustomData, "opponent_score", 0)},
                              {"rank", QZUtils::LoadInt(CustomData, "rank", 0)},
                              {"role", row ? row->GetName() : role}});
}
