#include <gmock/gmock.h>

#include <filesystem>
#include <set>

#include "battle/board/tables/GemModifierData.h"
#include "battle/board/tables/LevelData.h"
#include "battle/level/rules/tables/PowerData.h"
#include "battle/rules/tables/AbilityData.h"
#include "content/GuideColumns.h"
#include "content/KeyLookups.h"
#include "core/tables/ContentFolder.h"
#include "core/util/Wildcard.h"
#include "engine/files/Assets.h"
#include "engine/files/ReadFile.h"
#include "frontend/sidebar/tables/SidebarLinkData.h"
#include "inventory/tables/BoostData.h"
#include "loot/tables/GachaEventData.h"
#include "loot/tables/GrabBagData.h"
#include "modes/events/tables/RBEEventData.h"
#include "modes/fightcards/tables/FightCardData.h"
#include "modes/pvp/tables/PVPLeaderboardData.h"
#include "modes/pvp/tables/PVPScheduleData.h"
#include "profile/tables/Cells.h"
#include "profile/tables/CurrencyData.h"
#include "resources/bundles/ODLMiscData.h"
#include "services/adverts/tables/QelAdsTheaterData.h"
#include "services/segmentation/tables/GameSegmentationData.h"
#include "social/feud/tables/FactionFeudData.h"
#include "social/feud/tables/FactionFeudTrophyData.h"
#include "store/tables/CashContractData.h"
#include "story/compendium/tables/PhotoData.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/looks/SkinVisualData.h"
#include "superstars/tables/upgrades/AbilityUpgradeCostData.h"
#include "superstars/tables/upgrades/WeaponData.h"
#include "support/DemoTables.h"
#include "tutorial/tables/PopupTipsData.h"

// These tests walk every cell of every file in content/blueprints/, so a new table is checked without being named
// here. Only a table that puts a folder in front of its pictures' names needs a line, in `CollectPictures`.
// NamesInContentTest does the same for text keys.

namespace {

using Names = std::set<std::string>;

struct Cell {
    std::string file;
    size_t row = 0;
    std::string column;
    std::string text;
    /// A row's first column holds its id.
    bool isFirst = false;
};

std::ostream& operator<<(std::ostream& out, const Cell& cell) {
    return out << cell.file << ", row " << cell.row << ", column " << cell.column << ": ";
}

void AddCells(std::vector<Cell>& cells, const std::string& file, size_t row, const JsonObject& object, bool isRow) {
    for (const auto& [column, value] : object) {
        if (const JsonArray* list = value.if_array()) {
            for (const JsonValue& item : *list) {
                if (item.is_object()) AddCells(cells, file, row, item.get_object(), false);
            }
        }
        const bool isFirst = isRow && column == object.begin()->key();
        if (!value.is_structured()) cells.push_back({file, row, column, Cells::LoadText(object, column), isFirst});
    }
}

std::vector<Cell> ReadAllCells() {
    std::vector<Cell> cells;
    const ContentFolder content = ContentFolder::Demo();
    for (const auto& entry : std::filesystem::directory_iterator(content.GetRoot() / "blueprints")) {
        const std::string file = entry.path().filename();
        if (!file.starts_with("db_")) continue;
        const JsonValue rows = ParseJsonOrThrow(content.ReadTable(file).value());
        size_t number = 0;
        for (const JsonValue& row : rows.as_array()) AddCells(cells, file, ++number, row.as_object(), true);
    }
    return cells;
}

std::vector<std::string> SplitIntoWords(std::string_view text) {
    std::vector<std::string> words;
    for (std::string_view word; !(word = TakeFirstWord(text, " ,;:{}[]()")).empty();) words.emplace_back(word);
    return words;
}

/// "Move_" of "Move_comet_1"; empty for a word without "_".
std::string GetFamily(const std::string& id) {
    return id.substr(0, id.find('_') + 1);
}

/// The path must name a file, and each state after its "#" a layer of that drawing.
testing::AssertionResult IsPicture(const std::string& path) {
    const std::vector<std::string> parts = Split(path, '#');
    const std::string file = "art/" + parts[0];
    if (Assets::Find(file + ".png")) return testing::AssertionSuccess();
    if (!Assets::Find(file + ".svg")) return testing::AssertionFailure() << "there is no picture " << path;

    // A class icon's path ends in this state so that the letter of a style can be appended without harm.
    Names states = {"class"};
    for (const std::string& rest : Split(ReplaceAll(Assets::ReadText(file + ".svg"), "data-", "\1"), '\1')) {
        if (!rest.starts_with("when=") && !rest.starts_with("unless=")) continue;
        for (const std::string& state : SplitIntoWords(Split(rest, '"')[1])) states.insert(state);
    }
    for (const std::string& state : SplitIntoWords(parts.size() > 1 ? parts[1] : "")) {
        if (!states.contains(state)) return testing::AssertionFailure() << path << " has no state " << state;
    }
    return testing::AssertionSuccess();
}

template <class Manager, class... Fields>
void Collect(Names& paths, Fields... fields) {
    for (const auto* row : Manager::Instance().GetDatabase()) (paths.insert(row->*fields), ...);
}

/// The paths that rows put together from a folder and a cell, and those that boards name.
Names CollectPictures() {
    Names paths;
    Collect<AbilityDataManager>(paths, &AbilityData::MoveCardIconTexture);
    Collect<BoostDataManager>(paths, &BoostData::LogoTexture);
    Collect<CashContractDataManager>(paths, &CashContractData::HostIcon, &CashContractData::SideBarAttractIcon,
                                     &CashContractData::DetailsBagImage, &CashContractData::LastBonusTexture);
    Collect<ConsumableAbilityDataManager>(paths, &AbilityData::MoveCardIconTexture);
    Collect<GachaEventDataManager>(paths, &GachaEventData::GachaArt, &GachaEventData::EventBackgroundTexture);
    Collect<GemModifierDataManager>(paths, &GemModifierData::TexturePath1, &GemModifierData::TexturePath2);
    Collect<GrabBagDataManager>(paths, &GrabBagData::BagTexture, &GrabBagData::BagTextureOpen,
                                &GrabBagData::BagTextureStore, &GrabBagData::BackgroundTexture);
    Collect<FactionFeudDataManager>(paths, &FactionFeudData::battleHubOTAArt, &FactionFeudData::backgroundOTAArt);
    Collect<FactionFeudTrophyDataManager>(paths, &FactionFeudTrophyData::trophyArt);
    Collect<FightCardDataManager>(paths, &FightCardData::BattleHubImageOTA, &FightCardData::CardHubImageOTA,
                                  &FightCardData::BattleHubTileArt);
    Collect<GrabBagMysteryDataManager>(paths, &GrabBagMysteryData::TextureName);
    Collect<ODLMiscDataManager>(paths, &ODLMiscData::TexturePath);
    Collect<PVPLeaderboardDataManager>(paths, &PVPLeaderboardData::IconTexture, &PVPLeaderboardData::GemTexture);
    Collect<PassiveAbilityDataManager>(paths, &AbilityData::MoveCardIconTexture);
    Collect<PhotoDataManager>(paths, &PhotoData::PhotoTexture, &PhotoData::ThumbnailTexture);
    Collect<PopupTipsDataManager>(paths, &PopupTipsData::TipImage);
    Collect<PosterDataManager>(paths, &PosterData::PosterTexture, &PosterData::PortraitTexture,
                               &PosterData::ZodiacTexture);
    Collect<PowerDataManager>(paths, &PowerData::Icon);
    Collect<RBEEventDataManager>(paths, &RBEEventData::EventIcon, &RBEEventData::EventSidebarIcon,
                                 &RBEEventData::EventHubBannerTexture);
    Collect<QelAdsTheaterDataManager>(paths, &QelAdsTheaterData::BackgroundImage, &QelAdsTheaterData::ChestImage,
                                      &QelAdsTheaterData::ChestBannerImage);
    Collect<SidebarLinkDataManager>(paths, &SidebarLinkData::IconTexture);
    Collect<SkinVisualDataManager>(paths, &SkinVisualData::PortraitTextureBig, &SkinVisualData::SkinIcon);
    Collect<WeaponDataManager>(paths, &WeaponData::IconPath);
    for (const PVPScheduleData* season : PVPScheduleDataManager::Instance().GetDatabase()) {
        for (const PVPTournamentEntry& entry : season->Tournaments)
            paths.insert({entry.BackgroundArt, entry.BannerArt, entry.LogoArt});
    }
    for (const auto& board : std::filesystem::directory_iterator(ContentFolder::Demo().GetRoot() / "levels")) {
        paths.insert(Cells::LoadText(ParseJsonOrThrow(*ReadWholeFile(board.path())).as_object(), "hintPicture"));
    }
    std::erase_if(paths, [](const std::string& path) { return path.empty() || path.ends_with('/'); });
    return paths;
}

/// A cell names a picture if its column says so, or if it begins with a folder of the art.
bool NamesAPicture(const Cell& cell) {
    const auto says = [&](const char* word) { return cell.column.find(word) != std::string::npos; };
    const size_t slash = cell.text.find('/');
    if (slash != std::string::npos && Assets::Find("art/" + cell.text.substr(0, slash))) return true;
    return !cell.text.empty() && !says("Color") &&
           std::ranges::any_of(std::array{"Texture", "Icon", "Image", "Portrait"}, says);
}

class ContentTest : public testing::Test {
protected:
    static bool IsRowId(const std::string& id) {
        return std::ranges::any_of(DataManagerCore::GetAll(),
                                   [&](const auto* table) { return table->ContainsKey(id); });
    }

    bool IsCollectedPicture(const Cell& cell) const {
        return std::ranges::any_of(pictures, [&](const std::string& path) { return path.ends_with("/" + cell.text); });
    }

    const DemoTables tables;
    const Names pictures = CollectPictures();
    const std::vector<Cell> cells = ReadAllCells();
};

TEST_F(ContentTest, EveryFileIsATableThatLoadsWithoutAnError) {
    // The start-up loads this one by itself, before all others.
    Tables::Load(GameSegmentationDataManager::Instance(), ContentFolder::Demo());
    // Only the server reads these, and its own tests look at them.
    Names loaded = {"db_Cast.json", "db_CastFactions.json", "db_Offers.json"};
    // The developers' menu loads this one when it shows it.
    loaded.insert("db_Samples.json");
    for (const DataManagerCore* table : DataManagerCore::GetAll()) {
        if (table->IsLoaded()) loaded.insert(table->GetFileName());
    }
    Names files;
    for (const Cell& cell : cells) files.insert(cell.file);
    EXPECT_GT(files.size(), 40u);
    for (const std::string& file : files) EXPECT_TRUE(loaded.contains(file)) << "No table reads " << file;
}

TEST_F(ContentTest, NoRowHidesBehindAnEarlierOneWithItsId) {
    // In these files several rows share an id on purpose: they are its amounts, its variants or its steps.
    const Names repeatingIds = {"db_BotConstruction.json",
                                "db_FactionFeudMultiplier.json",
                                "db_FactionWarsLeaderboards.json",
                                "db_FactionWarsScoring.json",
                                "db_FightCardLoot.json",
                                "db_FightCardRewards.json",
                                "db_GachaWeights.json",
                                "db_PassiveTriggerScript.json",
                                "db_RBELeaderboards.json",
                                "db_RBEMilestones.json",
                                "db_RBEPointMethodGroupBonus.json",
                                "db_RBEPointMethodGroupEvent.json",
                                "db_RBESegments.json",
                                "db_WeaponEffect.json"};
    std::set<std::pair<std::string, std::string>> seen;
    for (const Cell& cell : cells) {
        // A "^" continues the row above it.
        if (!cell.isFirst || cell.text == "^" || repeatingIds.contains(cell.file)) continue;
        EXPECT_TRUE(seen.emplace(cell.file, cell.text).second) << cell << cell.text << " comes twice";
    }
}

// Many columns pass over an unknown id without a word. But ids come in families, such as "Move_" and "Poster_", and a
// word of such a family must be the id of something.
TEST_F(ContentTest, EveryWordThatLooksLikeAnIdIsOne) {
    // These columns give a name to a group of rows, and the columns of db_BagPools are the pools' ids.
    const Names groupColumns = {"SkinBoostGroupID", "BoostType"};
    // A boost may leave a gem's colour to chance.
    Names ids = {"Power_ClearColor"};
    for (const Cell& cell : cells) {
        if (cell.isFirst && IsRowId(cell.text)) ids.insert(cell.text);
        if (groupColumns.contains(cell.column)) ids.insert(cell.text);
        if (cell.file == "db_BagPools.json" || cell.file == "db_GachaWeights.json") ids.insert(cell.column);
    }
    Names families;
    for (const std::string& id : ids) families.insert(GetFamily(id));
    families.erase("");
    EXPECT_THAT(families, testing::IsSupersetOf({"Move_", "Poster_", "Award_", "BagPool_"}));

    for (const Cell& cell : cells) {
        const bool namesItself = cell.isFirst && cell.column != "ItemID";
        for (const std::string& word : SplitIntoWords(namesItself ? "" : cell.text)) {
            if (!families.contains(GetFamily(word)) || ParseEnum<GemType>(word)) continue;
            EXPECT_TRUE(ids.contains(word) || IsRowId(word) || IsCollectedPicture(cell))
                << cell << "nothing has the id " << word;
        }
    }
}

// These columns hold ids that belong to no family, and their tables do not report an unknown one.
TEST_F(ContentTest, EveryWordOfAColumnOfIdsIsOne) {
    const std::tuple<std::string, std::string, const DataManagerCore&> references[] = {
        {"db_Levels.json", "SpawnItems", SpawnItemsDataManager::Instance()},
        {"db_LevelsSequences.json", "LevelOverride", LevelDataManager::Instance()},
        {"db_SpawnGems.json", "ItemID", CurrencyDataManager::Instance()},
    };
    for (const auto& [file, column, target] : references) {
        for (const Cell& cell : cells) {
            if (cell.file != file || cell.column != column || cell.text.empty()) continue;
            for (const std::string& piece : Split(cell.text, ','))
                EXPECT_TRUE(target.ContainsKey(Split(piece, '/')[0])) << cell << "nothing has the id " << piece;
        }
    }
}

TEST_F(ContentTest, TheBagThatIsOfferedForAMoveCanHoldEachOfItsTokens) {
    int offers = 0;
    for (const AbilityUpgradeCostData* cost : AbilityUpgradeCostDataManager::Instance().GetDatabase()) {
        const GrabBagData* bag = GrabBagDataManager::Instance().GetData(cost->ContextualUpsellBag, AllowNull);
        if (!bag) continue;
        Names contents;
        for (const std::string& pool : bag->BagPoolIDs) {
            for (const GrabBagPoolWeight& item : GrabBagPoolDataManager::Instance().GetPoolDataListByWeightID(pool))
                contents.insert(item.data->GetItemID());
        }
        for (const ItemDataStrings& token : cost->RequireTokens)
            EXPECT_TRUE(contents.contains(token.CurrencyID)) << cost->ID << ": " << bag->ID << ", " << token.CurrencyID;
        ++offers;
    }
    EXPECT_GT(offers, 0);
}

TEST_F(ContentTest, EveryPictureExists) {
    const Hold downloads = Assets::AddRoot(ContentFolder::Demo().GetRoot() / "bundles/loose");
    for (const std::string& path : pictures) EXPECT_TRUE(IsPicture(path));
    for (const Cell& cell : cells) {
        if (!NamesAPicture(cell) || IsCollectedPicture(cell)) continue;
        EXPECT_TRUE(IsPicture(cell.text)) << cell;
    }
    EXPECT_FALSE(IsPicture("currency/spool#silver"));
}

TEST_F(ContentTest, EveryColumnOfARowOrAGuideIsRead) {
    std::map<std::string, Names> keysOfFile;
    for (DataManagerCore* table : Tables::List(DataManagerCore::GetAll())) {
        if (!table->IsLoaded()) continue;
        KeyLookups lookups;
        table->Load(ContentFolder::Demo());
        keysOfFile[table->GetFileName()].merge(lookups.keys);
    }
    // Nobody can tell for a table that only the server loads.
    const auto isRead = [&](const std::string& file, const std::string& column) {
        const auto keys = keysOfFile.find(file);
        return keys == keysOfFile.end() ||
               std::ranges::any_of(keys->second, [&](const auto& key) { return WildcardMatch(key, column); });
    };
    // Guides also name rows and values.
    const auto isText = [&](const std::string& name) {
        return std::ranges::any_of(cells, [&](const Cell& cell) { return WildcardMatch(cell.text, name); });
    };

    // A row may begin with a name or a number for whoever reads the file.
    for (const Cell& cell : cells)
        EXPECT_TRUE(cell.isFirst || isRead(cell.file, cell.column)) << cell << "nothing reads this column";

    const std::vector<GuideColumn> columns = ReadGuideColumns();
    EXPECT_GT(columns.size(), 300u);
    for (const GuideColumn& column : columns) {
        const bool isColumn =
            std::ranges::any_of(column.files, [&](const std::string& file) { return isRead(file, column.name); });
        EXPECT_TRUE(isColumn || isText(column.name)) << column.place << ": nothing reads the column " << column.name
                                                     << " of " << testing::PrintToString(column.files);
    }
}

}  // namespace
