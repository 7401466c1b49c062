/*
 * Reads the demo tables and checks that each obstacle and tile template is complete enough to be
 * shown and scored. A helper walks through a template's keys, nested objects included, and looks
 * up the pictures and sounds they name.
 */
#include <gtest/gtest.h>

#include "battle/board/rules/core/PZGameBlock.h"
#include "battle/board/rules/core/Tile.h"
#include "battle/board/rules/level/BoardContent.h"
#include "core/json/FieldReaders.h"
#include "core/tables/ContentFolder.h"
#include "core/tables/Tables.h"
#include "engine/canvas/Sprite.h"
#include "engine/sound/AudioClip.h"
#include "support/TextTables.h"

namespace {

void ExpectPicturesAndSounds(const BoardTemplate& boardTemplate, const JsonObject& keys, const BoardLook& look) {
    for (const auto& [key, value] : keys) {
        // Only objects are entered; lists are passed over. The template and look stay the same on
        // the way down, so a nested picture is resolved as one on the top level is.
        if (value.is_object()) ExpectPicturesAndSounds(boardTemplate, value.get_object(), look);
        if (key == "picture" || key == "goalPicture") {
            EXPECT_TRUE(Sprite::Find(boardTemplate.GetPicture(look, QZUtils::LoadString(keys, key))))
                << boardTemplate.name;
        }
        // A sound that is missing is an error in the log.
        if (key == "sound" || key == "hitSound") AudioClip::Load(QZUtils::LoadString(keys, key));
    }
}

TEST(ObstacleContentTest, EveryKindHasATemplateWithPointsPicturesAndSounds) {
    const TextTables tables;
    Tables::LoadAll(ContentFolder::Demo());
    BoardContent content;
    content.ReadTables();

    std::set<ObstacleType> kinds;
    for (const BlockTemplate& blockTemplate : content.GetBlockTemplates()) {
        if (blockTemplate.blockType != BlockType::Obstacle) continue;
        kinds.insert(blockTemplate.obstacleType);
        EXPECT_GT(blockTemplate.points, 0) << blockTemplate.name;
        ExpectPicturesAndSounds(blockTemplate, blockTemplate.keys, blockTemplate.model->GetLook());
    }
    // The set holds each type once, however many templates share it. A type without a template
    // leaves it too small.
    EXPECT_EQ(std::ssize(kinds), obstacleTypeCount);

    for (const TileTemplate& tileTemplate : content.GetTileTemplates()) {
        // A large tile may go without points; a small one may not.
        EXPECT_TRUE(tileTemplate.points > 0 || tileTemplate.IsLarge()) << tileTemplate.name;
        ExpectPicturesAndSounds(tileTemplate, tileTemplate.keys, tileTemplate.model->GetLook());
    }
}

}  // namespace
