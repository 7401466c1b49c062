#include "battle/board/rules/level/BoardContent.h"

#include "battle/board/rules/core/PZGameBlock.h"
#include "battle/board/rules/core/Tile.h"
#include "battle/board/tables/GemData.h"
#include "battle/board/tables/ObstacleData.h"
#include "battle/board/tables/TileData.h"
#include "engine/base/Log.h"
#include "engine/files/Assets.h"

namespace {

template <class Template>
const Template* FindByName(const std::deque<Template>& templates, std::string_view path) {
    const auto found = std::ranges::find(templates, path.substr(path.rfind('/') + 1), &Template::name);
    return found == templates.end() ? nullptr : &*found;
}

template <class Work>
void NameFailure(const BoardTemplate& boardTemplate, Work work) {
    try {
        work();
    } catch (const std::exception& error) {
        Throw("Board template {}: {}", boardTemplate.name, error.what());
    }
}

template <class Template>
void ReadFolder(std::string_view folder, std::deque<Template>& templates) {
    for (const std::string& file : Assets::List(folder, ".json")) {
        const std::optional<JsonValue> json = ParseJson(Assets::ReadText(file));
        if (!json || !json->is_object()) Throw("{} is no JSON object", file);
        for (const auto& [name, keys] : json->as_object()) {
            if (FindByName(templates, name)) Throw("{} names the template {} again", file, std::string(name));
            Template& boardTemplate = templates.emplace_back();
            boardTemplate.name = name;
            boardTemplate.index = static_cast<int>(templates.size()) - 1;
            NameFailure(boardTemplate, [&] {
                boardTemplate.keys = keys.as_object();
                boardTemplate.Read();
            });
        }
    }
}

BoardTimes ReadTimes() {
    const JsonDocument document = Assets::ReadJson("board/times.json");
    const auto read = [&](std::string_view key) { return document.GetRoot()[key].AsFloat(); };
    return {
        .pop = read("pop"),
        .swap = read("swap"),
        .matchStagger = read("matchStagger"),
        .matchDelay = read("matchDelay"),
        .merge = read("merge"),
        .lineCharge = read("lineCharge"),
        .lineStep = read("lineStep"),
        .sweepCharge = read("sweepCharge"),
        .sweepStep = read("sweepStep"),
        .areaCharge = read("areaCharge"),
        .bigAreaCharge = read("bigAreaCharge"),
        .areaStep = read("areaStep"),
        .colorCharge = read("colorCharge"),
        .trailStagger = read("trailStagger"),
        .trailFlight = read("trailFlight"),
        .colorSpin = read("colorSpin"),
        .chainPause = read("chainPause"),
        .bonusTrailFlight = read("bonusTrailFlight"),
        .abilityStep = read("abilityStep"),
        .powerWindUp = read("powerWindUp"),
        .powerFlight = read("powerFlight"),
        .convertStep = read("convertStep"),
        .convertedFuse = read("convertedFuse"),
        .linePause = read("linePause"),
        .boosterFlight = read("boosterFlight"),
        .preGameStep = read("preGameStep"),
        .bonusStep = read("bonusStep"),
        .boardCharge = read("boardCharge"),
        .boardStep = read("boardStep"),
        .shuffleBanner = read("shuffleBanner"),
        .shuffle = read("shuffle"),
        .slide = read("slide"),
        .tileFlight = read("tileFlight"),
    };
}

}  // namespace

BoardContent::BoardContent() : times(ReadTimes()) {
    ReadFolder("board/blocks", blocks);
    ReadFolder("board/tiles", tiles);
    for (int slot = 0; slot < gemSlotCount; ++slot) {
        gems[slot] = FindBlockTemplate(fmt::format("Block_{}", GetEnumName(GetGemTypeOfSlot(slot))));
    }
    for (const BlockTemplate& blockTemplate : blocks)
        NameFailure(blockTemplate, [&] { blockTemplate.model->ReadTemplate(blockTemplate.keys, *this); });
    for (const TileTemplate& tileTemplate : tiles)
        NameFailure(tileTemplate, [&] { tileTemplate.model->ReadTemplate(tileTemplate.keys, *this); });
}

void BoardContent::ReadTables() {
    for (BlockTemplate& blockTemplate : blocks) {
        const GemData* gem = GemDataManager::Instance().GetDataByGemType(blockTemplate.gemType);
        const ObstacleData* obstacle =
            ObstacleDataManager::Instance().GetDataByObstacleType(blockTemplate.obstacleType);
        blockTemplate.points = gem ? gem->Points : 0;
        blockTemplate.multipliedChance = gem ? gem->MultipliedChance : 0;
        if (gem && gem->BlockSubColor != GemType::None) blockTemplate.clearedColor = gem->BlockSubColor;
        if (obstacle && blockTemplate.blockType == BlockType::Obstacle) blockTemplate.points = obstacle->Points;
    }
    for (TileTemplate& tileTemplate : tiles) {
        const TileData* tile = TileDataManager::Instance().GetData(tileTemplate.name, AllowNull);
        tileTemplate.points = tile ? tile->Points : 0;
    }
}

const BlockTemplate* BoardContent::FindBlockTemplate(std::string_view path) const {
    return FindByName(blocks, path);
}

const TileTemplate* BoardContent::FindTileTemplate(std::string_view path) const {
    return FindByName(tiles, path);
}

const BlockTemplate* BoardContent::FindGemTemplate(GemType gemType) const {
    const BlockTemplate* blockTemplate = gems[GetGemSlot(gemType)];
    return blockTemplate && blockTemplate->gemType == gemType ? blockTemplate : nullptr;
}

GemType BoardContent::GetClearedColor(GemType gemType) const {
    const BlockTemplate* gem = FindGemTemplate(gemType);
    return gem ? gem->clearedColor : GemType::None;
}
