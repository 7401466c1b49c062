#include "core/events/GlobalEvent.h"
#include "engine/templates/Fields.h"
#include "frontend/navigation/MenuScreens.h"
#include "story/compendium/CompendiumBadges.h"
#include "story/compendium/GRCompendiumData.h"
#include "story/compendium/SampleCompendium.h"
#include "ui/framework/menus/UITabManager.h"
#include "ui/framework/screens/UIScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// The book of friends, with a tab for the story, the wrestlers, their feed and the photos.
class CompendiumController : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, tabManager);
    }

    void Setup() override {
        tabManager->onDynamicTabsGenerated.Connect(this, &CompendiumController::UpdateCompendium);
        GlobalEvent::AddListener("CHECK_BADGES", this, [this](const EventInfo&) { UpdateCompendium(); });
    }

    void OnFocus() override {
        UIScreen::OnFocus();
        tabManager->OnFocus();
    }

private:
    void UpdateCompendium() {
        const int counts[] = {CompendiumBadges::CountPayableQuests(), CompendiumBadges::CountNewFriends(),
                              static_cast<int>(GRCompendiumData::Current().NewFeedIdList.size()),
                              CompendiumBadges::CountNewPhotos()};
        for (int tab = 0; tab < static_cast<int>(std::size(counts)); ++tab) tabManager->SetStackCount(tab, counts[tab]);
    }

    Ref<UITabManager> tabManager;
};

}  // namespace

SCREEN("frontEnd_compendium", CompendiumController, MakeCompendiumSample);
MENU(Compendium, "frontEnd_compendium");
