/*
 * Loads the tables again and again until an attempt succeeds. A data error opens an alert, and
 * closing that calls `Load` once more. Success goes through `Leave` to the game, while `OnFrame`
 * copies the progress to the bar.
 */
#include "frontend/StartUp.h"

#include "core/language/Language.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "resources/loading/IAlertService.h"

COMPONENT(StartUp);

void StartUp::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, loader, bar);
}

void StartUp::Begin(LoadingManager::Source tables, std::function<void()> enterGame) {
    source = std::move(tables);
    onLoaded = std::move(enterGame);
    Language::ReloadLanguage();
    // Connected before the first `Load`, so that its errors are heard too.
    loader->dataFailed.Connect(this, &StartUp::ShowDataError);
    Load();
}

void StartUp::OnFrame() {
    // While the total is still 0, this gives an empty bar and not 0 / 0.
    const int total = std::max(loader->GetTotalLoadProgress(), 1);
    bar->SetFillAmount(static_cast<float>(loader->GetLoadProgress()) / static_cast<float>(total));
}

void StartUp::Load() {
    Tables::UnloadAll();
    const Completion loaded(this, [this](Outcome outcome) {
        // Other outcomes need nothing here, as a retry comes by way of `dataFailed`.
        if (outcome == Outcome::Done) Leave();
    });
    loader->LoadAll(source, loaded);
}

// The game brings services of its own, which can take over only when this screen's are gone.
void StartUp::Leave() {
    Destroy(GetObject());
    onLoaded();
}

void StartUp::ShowDataError(const DataError& error) {
    const Completion closed(this, [this](Outcome) { Load(); });
    Neighbour<IAlertService>().ShowAlert(error.title, error.body, error.button, closed);
}
