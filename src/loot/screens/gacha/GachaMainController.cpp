#include "core/Neighbour.h"
#include "engine/canvas/Image.h"
#include "engine/files/Assets.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/ScrollView.h"
#include "frontend/navigation/MenuScreens.h"
#include "loot/gacha/GachaManager.h"
#include "loot/preview/SSPreviewController.h"
#include "loot/tiles/GachaTileScript.h"
#include "profile/SamplePlayer.h"
#include "profile/tables/CurrencyData.h"
#include "resources/loading/ShowPicture.h"
#include "services/segmentation/SegmentationEvents.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIScreen.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/Visibility.h"

namespace {

constexpr char usualPanel[] = "gacha_card_tile";

std::string_view GetPanel(const GachaTileData& tile) {
    const GachaEventData& event = *tile.eventStatus.Event;
    if (UITemplates::GetTemplateComponent<GachaTileScript>(event.PanelTemplate)) return event.PanelTemplate;
    if (!event.PanelTemplate.empty())
        Assets::Report("The machine {} has the usual panel, not {}", event.ID, event.PanelTemplate);
    return usualPanel;
}

/// Lists the gacha events. With the parameter "gotoCurrency" it goes on to the first that this currency pays for.
class GachaMainController : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, list, eventBackground, moreBelow);
        ACTIONS(f, OnClickGachaTile);
    }

    Routine PushRoutine(ScreenInfo info) override {
        Populate();
        Analytics::TriggerInterstitialForRemoteVars("trigger.interstitial_gacha_list");
        co_await UIScreen::PushRoutine(info);
        GoToEventOf(info.TryGet<std::string>("gotoCurrency"));
    }

    void OnFocus() override {
        UIScreen::OnFocus();
        Populate();
    }

    void PostPush() override {
        UIScreen::PostPush();
        list->GetComponent<ScrollView>()->onValueChanged.Connect(this, &GachaMainController::ShowMoreBelow);
        ShowMoreBelow({});
    }

private:
    void Populate() {
        const bool isTutorialComplete = Neighbour<ITutorial>().IsFTUEComplete();
        tiles.clear();
        for (const auto& status : GachaEventDataManager::Instance().GetAvailableLootEvents(isTutorialComplete, false)) {
            tiles.push_back({status, GachaManager::IsNewToPlayer(status), static_cast<int>(tiles.size())});
            if (const std::string& picture = status.Event->EventBackgroundTexture; !picture.empty())
                ShowPicture(picture, eventBackground);
        }
        ShowTiles();
        list->GetComponent<ScrollView>()->SetEnabled(isTutorialComplete);
    }

    /// Neighbours with the same panel share a section, so that small ones can stand side by side.
    void ShowTiles() {
        list->Clear();
        // The lessons need the room for their own machines.
        if (Neighbour<ITutorial>().IsFTUEComplete()) ShowAdvertised();
        const auto fill = [this](GachaTileScript& tile, const GachaTileData& data) {
            tile.Populate(data, {this, &GachaMainController::Populate});
        };
        for (auto first = tiles.begin(); first != tiles.end();) {
            const std::string_view panel = GetPanel(*first);
            const auto end =
                std::find_if(first, tiles.end(), [&](const auto& tile) { return GetPanel(tile) != panel; });
            const int columns = UITemplates::RequireTemplateComponent<GachaTileScript>(panel).columns;
            list->Add<GachaTileScript>(std::vector(first, end), fill, {.columns = columns, .tile = panel});
            first = end;
        }
    }

    void ShowAdvertised() {
        const std::vector<SSPreviewEntry> superstars = SSPreviewList::GetAdvertised(true);
        if (!superstars.empty()) list->Add<SSPreviewController>(std::vector(1, superstars), &SSPreviewController::Show);
    }

    /// Points down while an event that will end is still further down the list.
    void ShowMoreBelow(Vec2) {
        int lastInView = 0;
        for (const Ref<GachaTileScript>& tile : list->GetTiles<GachaTileScript>())
            lastInView = std::max(lastInView, tile->GetData().place);
        moreBelow->SetVisible(std::ranges::any_of(tiles, [lastInView](const GachaTileData& tile) {
            const GachaEventStatus& status = tile.eventStatus;
            return tile.place > lastInView && status.LimitedTimeGacha && !status.Event->HideTimer;
        }));
    }

    void GoToEventOf(const std::string& currencyId) {
        const auto isPaidSo = [&](const GachaTileData& tile) {
            const CurrencyData* currency = tile.eventStatus.Event->Currency;
            return currency && currency->ID == currencyId;
        };
        const auto found = std::ranges::find_if(tiles, isPaidSo);
        if (found != tiles.end()) GachaManager::Instance()->OpenGachaDetailMenu(found->eventStatus.Event->ID);
    }

    void OnClickGachaTile(Ref<GachaTileScript> tile) {
        GachaManager::Instance()->OpenGachaDetailMenu(tile->GetData().eventStatus.Event->ID);
    }

    Ref<TileList> list;
    Ref<Image> eventBackground;
    Ref<FadeVisibility> moreBelow;
    std::vector<GachaTileData> tiles;
};

ScreenInfo MakeGachaMainSample() {
    MakeSamplePlayer();
    return {};
}

}  // namespace

SCREEN("frontEnd_gacha_main", GachaMainController, MakeGachaMainSample);
MENU(Gacha, "frontEnd_gacha_main");
