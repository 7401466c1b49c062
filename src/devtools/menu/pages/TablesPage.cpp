// Tables from the user's folder, and what is wrong with those that are loaded.

#include "app/session/SessionManager.h"
#include "core/tables/DataErrorLog.h"
#include "core/tables/DataManager.h"
#include "devtools/menu/DebugMenu.h"
#include "engine/storage/UserFolder.h"
#include "ui/framework/scenes/SceneFlowManager.h"

namespace {

struct SampleData : LoadableData {
    std::string Name;
    std::string Description;

    // A field that the row lacks becomes an empty text.
    void Populate(const JsonObject& row) override {
        ID = QZUtils::LoadString(row, "ID", "");
        Name = QZUtils::LoadString(row, "Name", "");
        Description = QZUtils::LoadString(row, "Description", "");
    }
};

/// A table for trying out how tables load. The game does without it.
struct SampleDataManager : DataManager<SampleDataManager, SampleData> {
    SampleDataManager() : DataManager("db_Samples.json") {}
};

// The lists are written before the menu tells the folder where they lie.
void SaveErrors() {
    DataErrorLog::SaveErrorLog(UserFolder::GetPath());
    DebugMenu::Instance()->Tell(fmt::format("The lists are in {}.", UserFolder::GetPath().string()));
}

std::vector<DebugItem> ListTableTools() {
    std::vector<DebugItem> items{{"Load all again", SceneFlowManager::ReloadGame, "", true},
                                 {"Save data errors", SaveErrors}};
    SampleDataManager& samples = SampleDataManager::Instance();
    // The samples are read again whenever the page lists its tools, so a reloaded session shows
    // its new rows. If the file is missing, "[]" takes its place, a table without rows. Without a
    // session nothing is loaded here.
    if (const Ref<SessionManager> session = SessionManager::Instance())
        samples.LoadText(session->GetJsonStringFromZip(samples.GetFilePath()).value_or("[]"));
    for (const SampleData* row : samples.GetDatabase()) {
        // The text is put together now and copied into the action. A pointer to the row would be
        // risky, as the next listing loads the table again.
        const std::string text = fmt::format("{}: {}", row->Name, row->Description);
        items.push_back({"Sample " + row->ID, [text] { DebugMenu::Instance()->Tell(text); }});
    }
    return items;
}
DEBUG_PAGE("Tables", ListTableTools);

}  // namespace
