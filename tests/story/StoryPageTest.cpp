#include "frontend/navigation/FrontEndTest.h"
#include "modes/pve/tables/QuestData.h"
#include "story/quests/StoryProgress.h"

namespace {

using StoryPageTest = FrontEndTest;

TEST_F(StoryPageTest, TheSideStoriesHaveATabFromTheFirstOneOn) {
    Push("frontEnd_compendium");
    Play(R"(tap Skip
            wait exists "text:An Empty Hook"
            expect gone MainStory
            expect gone SideStories)");
    StoryProgress::Begin(*QuestDataManager::Instance().GetData("SQ_Biscuit"));
    Play(R"(tap SideStories
            wait gone "text:An Empty Hook"
            wait exists Quest
            tap MainStory
            wait exists "text:An Empty Hook")");
}

}  // namespace
