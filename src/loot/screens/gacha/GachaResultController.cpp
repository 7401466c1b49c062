/*
 * Shows what a pull has given as a list of tiles and keeps them current while the player acts on
 * them. PushRoutine takes the rewards and the title from the screen's parameters and builds the
 * tiles. An inventory update afterwards only sets a flag, and the next OnFocus refreshes the tiles
 * that are already there. The sample function makes a player and parameters of the same form.
 */
#include "core/text/FillText.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "frontend/navigation/BottomMenuController.h"
#include "loot/tiles/GachaResultTileScript.h"
#include "profile/SamplePlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Lists what a pull has given. Its parameters are the "rewards" and the text key "gachaName" of the event.
class GachaResultController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, gachaCount, container, tileTemplate);
        ACTIONS(f, OnClickRosterButton);
    }

    Routine PushRoutine(ScreenInfo info) override {
        const auto rewards = info.TryGet<std::vector<RewardEntry>>("rewards");
        SetTitle(info.TryGet<std::string>("gachaName"));
        gachaCount->SetText(FillText("!!GACHA_RESUYLTS_FROM_PULLS", {rewards.size()}));
        Populate(rewards);
        // The tiles and this connection are in place before the base routine is awaited, so an
        // update that comes during the wait is already noted.
        GRResourceData::Current().onProcessInventoryUpdate.Connect(this, &GachaResultController::OnInventoryUpdate);
        co_await PopupContentScreen::PushRoutine(info);
    }

    void OnFocus() override {
        PopupContentScreen::OnFocus();
        // Reading and clearing the flag in one step makes several updates between two focuses cost
        // a single refresh, and a focus without an update cost none.
        if (!std::exchange(isOutdated, false)) return;
        for (const Ref<GachaResultTileScript> tile : tiles) tile->Refresh();
    }

private:
    void Populate(const std::vector<RewardEntry>& rewards) {
        const GRResourceData& inventory = GRResourceData::Current();
        // The tile data is made for this loop alone, so each tile can take its own by move.
        for (GachaResultTileData& data : GachaResultTiles::Make(rewards, inventory, inventory.GetRecruitablePosters()))
            tiles.emplace_back(tileTemplate.Instantiate(container))->Populate(std::move(data));
    }

    /// Activating or promoting somebody from here changes the inventory.
    void OnInventoryUpdate(bool) { isOutdated = true; }

    void OnClickRosterButton() { BottomMenuController::Instance()->OnClickButton(MenuType::Roster); }

    Ref<Label> gachaCount;
    Ref<SceneObject> container;
    TemplateRef<GachaResultTileScript> tileTemplate;

    std::vector<Ref<GachaResultTileScript>> tiles;
    bool isOutdated = false;
};

/// A pull of ten that has a tile of every kind.
ScreenInfo MakeGachaResultSample() {
    // This is a reference, so the amounts below go into the sample player itself. They cover what
    // the rewards add: phantom gives 10 + 5 = 15 of the 30 held, and gardener gives 10 of 10.
    GRResourceData& inventory = MakeSamplePlayer();
    inventory.CurrencyInventory["Shard_comet"] = 46;
    inventory.CurrencyInventory["Shard_phantom"] = 30;
    inventory.CurrencyInventory["Shard_gardener"] = 10;
    std::vector<RewardEntry> rewards;
    // Only the two posters pass a usage; the other rewards keep None.
    const auto add = [&](std::string_view id, int amount, PosterUsageType usage = PosterUsageType::None) {
        rewards.emplace_back(id, amount, RewardOrigin{.posterUsage = usage});
    };
    add("Shard_comet", 10);
    add("Poster_gardener", 1, PosterUsageType::New);
    add("Shard_phantom", 10);
    add("Poster_lobster", 1, PosterUsageType::Dupe);
    add("Skin_owl_Gala", 1);
    add("Shard_phantom", 5);
    add("SoftCurrency", 1500);
    add("Shard_gardener", 10);
    add("HealthPack", 3);
    add("AbilityUpgrade_Token_02", 3);
    return ScreenInfo().Add("rewards", rewards).Add("gachaName", "!!GACHA_MAIN_EVENT");
}

}  // namespace

SCREEN("frontEnd_gacha_result", GachaResultController, MakeGachaResultSample);
