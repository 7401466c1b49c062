/*
 * Reads the rows that describe a wrestler as a whole, shared by his forms and looks: names, size,
 * style, package names and skins. `Populate` reads the plain columns and then calls `FindLooks`,
 * which gathers the default look and those of the skins listed for the group. The other methods
 * choose a look by id, give the opposing style and build the path of a model.
 */
#include "superstars/tables/SSGroupData.h"

#include "core/json/EnumReaders.h"
#include "engine/base/Log.h"
#include "superstars/tables/TextColumns.h"
#include "superstars/tables/looks/SkinData.h"
#include "superstars/tables/looks/SkinVisualData.h"

TABLE(SSGroupDataManager);

namespace {

/// Takes a name in any case, or a number.
BodyGroup LoadBodyGroup(const JsonObject& row, std::string_view key) {
    const std::string text = QZUtils::LoadString(row, key, "Small");
    // Names are compared without regard to case first. Text that matches none goes to the ordinary
    // enum reader, which takes the numbers.
    for (const BodyGroup size : GetEnumNames(BodyGroup{}).values) {
        if (EqualsIgnoringCase(text, GetEnumName(size))) return size;
    }
    return QZUtils::LoadEnum<BodyGroup>(row, key);
}

}  // namespace

void SSGroupData::Populate(const JsonObject& row) {
    const auto text = [&](std::string_view key) { return QZUtils::LoadString(row, key, ""); };
    ID = text("ID");
    Name = QelLocalization::Get(text("a0"));
    Title = QelLocalization::Get(text("a1"));
    // Text that is no known type keeps the member's default. The `::` is needed because the member
    // hides the enum of the same name.
    CharacterType = ParseEnum<::CharacterType>(text("a2")).value_or(CharacterType);
    BodyGroup = LoadBodyGroup(row, "b0");
    WrestlerGroup = text("b1");
    IntroP1Trigger = text("b2");
    IntroP2Trigger = text("b3");
    const std::string scale = QZUtils::LoadString(row, "b4", "1");
    // A missing column means a scale of 1, but an empty one means 0.
    SizeScale = scale.empty() ? 0 : QZUtils::ParseInvariant<float>(scale);
    Bio = text("b5");
    StockWeapon = text("b6");
    InventoryPortraitState = ParseEnum<PortraitState>(text("c4")).value_or(InventoryPortraitState);
    CollectionID = LoadIntColumn(row, "c5");
    SuperstarStyle = text("c6");
    CanBeTrainer = QZUtils::GetBoolValue(text("c7"), false);
    RosterBG = text("c8");
    dialogueIntro = QelLocalization::Get(text("c9"));
    dialogueVictory = QelLocalization::Get(text("d0"));
    DefaultSkinVisualID = text("d1");
    SkinBoostGroupID = text("d2");
    StrikePackageName = text("d3");
    BaseRarity = LoadIntColumn(row, "d4");
    AllInOnePackageName = text("d5");
    // This needs `ID` and `DefaultSkinVisualID`, so it must come after both are read.
    FindLooks();
}

void SSGroupData::FindLooks() {
    DefaultSkinData = SkinVisualDataManager::Instance().GetData(DefaultSkinVisualID, AllowNull);
    if (DefaultSkinData) {
        SkinVisuals.push_back(DefaultSkinData);
        // The group has no portraits of its own. It borrows those of the default look, and they
        // stay empty without one.
        PortraitTexture = DefaultSkinData->PortraitTexture;
        PortraitTextureBig = DefaultSkinData->PortraitTextureBig;
    }
    // The skins follow the default look, so the first entry is the default whenever there is one.
    for (const SkinData* skin : SkinDataManager::Instance().FindAll(ID)) SkinVisuals.push_back(skin->SkinVisual);
}

const SkinVisualData* SSGroupData::GetSkinVisualData(std::string_view visualId) const {
    // No id means the default look, which may itself be null. An id that is not among this group's
    // looks gives null, not the default.
    if (visualId.empty()) return DefaultSkinData;
    const auto found = std::ranges::find(SkinVisuals, visualId, &SkinVisualData::ID);
    return found == SkinVisuals.end() ? nullptr : *found;
}

SSGroupData::Style SSGroupData::GetAgainstStyle() const {
    const std::optional<Style> style = ParseEnum<Style>(SuperstarStyle);
    if (!style) Log::Warning("The SS Style [{}] for ss group [{}] is not defined in the game.", SuperstarStyle, ID);
    // The styles oppose each other in two pairs, so applying this twice leads back to the start.
    // Text that is no style is logged and has no opposite.
    switch (style.value_or(Style::None)) {
    case Style::Focused: return Style::Chaotic;
    case Style::Chaotic: return Style::Focused;
    case Style::Aggressive: return Style::Defensive;
    case Style::Defensive: return Style::Aggressive;
    default: return Style::None;
    }
}

std::string SSGroupData::GetModelPath(const SkinVisualData& look, std::string_view model) const {
    // Group "A", template "B" and model "C" give "A/B/C".
    return fmt::format("{}/{}/{}", WrestlerGroup, look.Template, model);
}

SSGroupDataManager::SSGroupDataManager() : DataManager("db_SSGroup.json") {
    // `FindLooks` reads the skins while the rows of this table are being filled.
    AddDependency(SkinDataManager::Instance());
}
