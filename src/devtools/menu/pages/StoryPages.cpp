// Scenes and posts of the story, whether the player has come so far or not.

#include "core/tables/ContentFolder.h"
#include "devtools/menu/DebugPage.h"
#include "engine/base/Log.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/ReadFile.h"
#include "profile/PlayerInfoScript.h"
#include "story/compendium/CompendiumBadges.h"
#include "story/compendium/tables/FeedData.h"
#include "story/narrative/NarrativeQueue.h"
#include "story/narrative/rules/StoryDraft.h"
#include "story/narrative/tables/NarrativeData.h"
#include "story/quests/QuestProgression.h"
#include "story/quests/StoryProgress.h"
#include "ui/framework/screens/UIManager.h"

namespace {

namespace fs = std::filesystem;

// Each draft can be played in all of these ways, so two drafts make six items. The background is
// handed to the screen even where it is empty.
constexpr struct {
    const char* name;
    const char* shortName;
    const char* background;
} draftScreens[]{{"in person", "narrative_in_person", "UI/Backgrounds/dressing-room"},
                 {"as a call", "narrative_facetime", ""},
                 {"as a chat", "narrative_textchat", ""}};

fs::path GetDraftFolder() {
    return ContentFolder::Demo().GetRoot() / "drafts";
}

// The texts are sorted by file name. A file that cannot be read stays in the map with an empty
// text.
std::map<std::string, std::string> ReadDrafts() {
    std::map<std::string, std::string> drafts;
    std::error_code absent;
    // With an error code the iterator does not throw for a missing folder. It is simply at its
    // end, and the map stays empty.
    for (const fs::path& file : fs::directory_iterator(GetDraftFolder(), absent)) {
        if (file.extension() == ".story") drafts[file.filename()] = ReadWholeFile(file).value_or("");
    }
    return drafts;
}

// The result lies beside the drafts, but its extension keeps `ReadDrafts` from taking it for one.
// A failed write ends in an exception that names the file.
void WriteDraftTexts() {
    const fs::path file = GetDraftFolder() / "texts.txt";
    if (!WriteFileAtomically(file, StoryDraft::ListTexts(ReadDrafts()))) Throw("{} cannot be written", file.string());
}

// The progress is replaced by a fresh one and saved at once, so a restart does not bring the old
// one back.
void ForgetStory() {
    StoryProgress::Get() = {};
    PlayerInfoScript::SaveGR();
}

std::vector<DebugItem> ListStories() {
    std::vector<DebugItem> items{{"Forget the story", ForgetStory},
                                 {"Forget what was seen in the book", CompendiumBadges::Reset},
                                 {"Write the texts of the drafts", WriteDraftTexts}};
    for (const auto& [name, text] : ReadDrafts()) {
        for (const auto& screen : draftScreens) {
            // The action keeps copies, since the map of drafts is gone after the loop. The draft
            // is parsed on each press, but from the text as it was when the list was made. A file
            // that was edited since then needs a new list.
            const auto play = [text, screen] {
                UIManager::Instance()->QueuePush(
                    screen.shortName,
                    ScreenInfo().Add("Story", StoryDraft::Read(text)).Add("Background", screen.background));
            };
            items.push_back({fmt::format("{} {}", name, screen.name), play, "", true});
        }
    }
    // Every scene in the table gets an item, without a look at the player's progress.
    for (const NarrativeData* scene : NarrativeDataManager::Instance().GetDatabase())
        items.push_back({scene->ID, [id = scene->ID] { NarrativeQueue::Instance()->Play(id); }, "", true});
    return items;
}
DEBUG_PAGE("Stories", ListStories);

// The event is applied to the story's progress before the save, so that the save contains it.
void Publish(const std::string& eventId) {
    StoryProgress::ApplyEvents(eventId);
    PlayerInfoScript::SaveGR();
}

std::vector<DebugItem> ListPosts() {
    std::vector<DebugItem> items;
    for (const FeedData* post : FeedDataManager::Instance().GetDatabase()) {
        // A new item is compared only with the one before it. Rows with the events A, A, B give
        // the items A and B, because posts of one event that stand together share an item.
        if (items.empty() || items.back().name != post->EventID)
            items.push_back({post->EventID, [id = post->EventID] { Publish(id); }});
    }
    return items;
}
DEBUG_PAGE("Posts", ListPosts);

}  // namespace
