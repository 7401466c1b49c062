#include "modes/lineup/tables/FightCardSlotTemplateData.h"

#include "profile/tables/Cells.h"

TABLE(FightCardSlotTemplateDataManager);

namespace {

/// More would only be a slip.
constexpr int mostSlots = 100;

/// Adds "group:Color_Red{2}" or "superstar:CH_oma" to the requirement, and returns for how many places it holds, or 0
/// if the part does not say.
int ReadRequirementPart(std::string_view part, FightCardSlotRequirement& requirement) {
    const std::vector<std::string> words = SplitTrimmed(part, ':');
    if (words.size() < 2) throw FieldError(FieldError::Kind::BadText, "Req", std::string(part));
    if (words[0] == "superstar") {
        requirement.SuperStarID = words[1];
        return 0;
    }
    const std::string& group = words[1];
    const size_t brace = group.find('{');
    if (words[0] != "group" || brace == std::string::npos || !group.ends_with('}'))
        throw FieldError(FieldError::Kind::BadText, "Req", std::string(part));
    requirement.EraGroupIDs.push_back(group.substr(0, brace));
    return QZUtils::ParseInvariant<int>(group.substr(brace + 1, group.size() - brace - 2));
}

}  // namespace

void FightCardSlotTemplateData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "SlotID");
    Title = QZUtils::LoadString(row, "Title", "");
    Tier = QZUtils::LoadInt(row, "Tier", 1);
    SlotCount = QZUtils::LoadInt(row, "Slots", 0);
    if (SlotCount < 0 || SlotCount > mostSlots)
        throw FieldError(FieldError::Kind::OutOfRange, "Slots", std::to_string(SlotCount));
    BonusIDs = Cells::SplitList(QZUtils::LoadString(row, "Bonus", ""), ';');
    for (const std::string& text : Cells::SplitList(QZUtils::LoadString(row, "Req", ""), ';')) {
        FightCardSlotRequirement requirement;
        int places = 0;
        for (const std::string& part : Cells::SplitList(text, ',')) {
            if (const int count = ReadRequirementPart(part, requirement)) places = count;
        }
        SlotReqs.insert(SlotReqs.end(), std::clamp(places, 1, mostSlots), requirement);
    }
}
