/*
 * Draws the ladder of faction levels in a popup, with the faction's experience above it.
 * PushRoutine takes the faction from its parameters, listens for changes of factions and fills
 * everything through ShowProgress before the popup opens. ShowProgress runs again at every such
 * change and hands the current level to the tiles, which mark themselves as reached, current or
 * still ahead.
 */
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "social/factions/AllianceManager.h"
#include "social/factions/SampleFaction.h"
#include "social/factions/tables/FactionPerkData.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// A level of factions, and what it brings.
class FactionPerkTileController : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, factionLevel, perks, backgroundHighlight, backgroundGrayOut);
    }

    // The current level is highlighted and higher ones are greyed out, while lower ones get
    // neither. At level 5, row 5 is highlighted, row 6 grey and row 4 plain.
    void Populate(const FactionPerkDataItem& row, int currentLevel) {
        factionLevel->SetText(std::to_string(row.Level));
        perks->SetTemplateText(row.Description);
        backgroundHighlight->SetActive(row.Level == currentLevel);
        backgroundGrayOut->SetActive(row.Level > currentLevel);
    }

private:
    Ref<Label> factionLevel, perks;
    Ref<SceneObject> backgroundHighlight, backgroundGrayOut;
};

/// All levels that a faction can reach, the highest on top, and how far the faction of its parameter "faction" is.
class FactionPerksController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, xpToNextLevel, xpProgress, xpProgressImage, list);
    }

    Routine PushRoutine(ScreenInfo info) override {
        faction = info.Get<AlliancePtr>("faction");
        AllianceManager::Instance()->changed.Connect(this, &FactionPerksController::ShowProgress);
        ShowProgress();
        // The list must be filled before it can scroll. With levels 1 to 30 sorted downwards,
        // level 10 stands at index 20, and the list goes to 18 so that two higher levels stay in
        // sight above it. Near the top the result would be negative, hence the 0.
        list->ScrollTo(std::max(FactionPerksDataManager::Instance().GetDataCount() - faction->Level - 2, 0));
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    void ShowProgress() {
        const int needed = faction->GetXPtoNext();
        xpToNextLevel->SetText(std::to_string(faction->Level));
        xpProgress->SetText(FactionPerksDataManager::GetFactionExpStrings(faction->XP, needed));
        xpProgressImage->SetFillAmount(FactionPerksDataManager::GetFactionExpPercent(faction->XP, needed));

        std::vector<const FactionPerkDataItem*> levels = FactionPerksDataManager::Instance().GetDatabase();
        // Sorts a local list of pointers, so the order of the table itself stays as it is.
        std::ranges::sort(levels, std::greater(), &FactionPerkDataItem::Level);
        list->Show<FactionPerkTileController>(
            levels, [current = faction->Level](FactionPerkTileController& tile, const FactionPerkDataItem* row) {
                tile.Populate(*row, current);
            });
    }

    Ref<Label> xpToNextLevel, xpProgress;
    Ref<Image> xpProgressImage;
    Ref<TileList> list;

    AlliancePtr faction;
};

void FillPerkSample(FactionPerkTileController& tile) {
    tile.Populate(*FactionPerksDataManager::Instance().GetLevel(3), 3);
}

}  // namespace

SCREEN("frontEnd_faction_perk_tile", FactionPerkTileController, FillPerkSample);
SCREEN("frontEnd_faction_perks", FactionPerksController, MakeFactionSample);
