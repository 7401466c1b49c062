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

void ExpectPicturesAndSounds(const BoardTemplate& form, const JsonObject& keys, const BoardLook& look) {
    for (const auto& [key, value] : keys) {
        if (value.is_object()) ExpectPicturesAndSounds(form, value.get_object(), look);
        if (key == "picture" || key == "goalPicture") {
            EXPECT_TRUE(Sprite::Find(form.GetPicture(look, QZUtils::LoadString(keys, key)))) << form.name;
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
    for (const BlockTemplate& form : content.GetBlockTemplates()) {
        if (form.blockType != BlockType::Obstacle) continue;
        kinds.insert(form.obstacleType);
        EXPECT_GT(form.points, 0) << form.name;
        ExpectPicturesAndSounds(form, form.keys, form.model->GetLook());
    }
    EXPECT_EQ(std::ssize(kinds), obstacleTypeCount);

    for (const TileTemplate& form : content.GetTileTemplates()) {
        EXPECT_TRUE(form.points > 0 || form.IsLarge()) << form.name;
        ExpectPicturesAndSounds(form, form.keys, form.model->GetLook());
    }
}

}  // namespace
