/*
 * Loads and unloads story actors in a ring scene and checks which places they take. The test fills
 * five places, frees two by different kinds of name, and reads the cast back through GetFigures
 * after each change.
 */
#include "battle/fight/scene/NarrativeCast.h"

#include <gmock/gmock.h>

#include "core/util/Strings.h"
#include "superstars/rules/WrestlerItem.h"
#include "support/DemoTables.h"
#include "support/SceneTest.h"

using testing::ElementsAre;

namespace {

class NarrativeCastTest : public SceneTest {
protected:
    // An empty place gives an empty string, so the position in the result is the actor's place in
    // the list.
    std::vector<std::string> GetFigures() const {
        std::vector<std::string> figures;
        for (const Ref<WrestlerModel>& actor : cast->GetActors())
            figures.push_back(actor ? actor->GetEntrant().figure : "");
        return figures;
    }

    DemoTables tables;
    Ref<NarrativeCast> cast;
};

TEST_F(NarrativeCastTest, FiveActorsComeAndGoAndTheirPlacesAreUsedAgain) {
    cast = Build(R"({"canvas": 0, "children": [{"use": "ui/shared-sprites"}, {"use": "battle/fight-ring"}]})")
               ->GetComponentInChildren<NarrativeCast>();
    EXPECT_FALSE(cast->LoadNarrativeCharacter("CH_nobody", 0));
    // The marks run from 0 to 4, one for each actor.
    for (int mark = 0; const char* id : {"CH_comet", "CH_oma", "CH_chef", "CH_yeti", "CH_diva"})
        EXPECT_TRUE(cast->LoadNarrativeCharacter(id, mark++));
    EXPECT_FALSE(cast->LoadNarrativeCharacter("CH_robot", 0));
    RunFrames(2);

    cast->UnloadNarrativeCharacter("CH_oma");
    // The player's name is matched in capitals and without the first character of the form's name.
    const std::string wrestlerName = ToUpper(WrestlerItem("CH_yeti").Form->Name().substr(1));
    cast->UnloadPlayerCharacter(wrestlerName);
    // The mark asked for is 3, but the robot turns up second in the list, in the slot that CH_oma
    // left. Slot and mark are therefore separate things.
    EXPECT_TRUE(cast->LoadNarrativeCharacter("CH_robot", 3));
    EXPECT_THAT(GetFigures(), ElementsAre("comet", "robot", "chef", "", "diva"));
    cast->UnloadNarrativeCharacters();
    RunFrames(2);
    EXPECT_THAT(GetFigures(), testing::Each(""));
}

}  // namespace
