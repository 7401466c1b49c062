#include "loot/screens/gacha/GachaLootTable.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "loot/rules/GachaDropTable.h"
#include "loot/tables/GachaEventData.h"
#include "loot/tiles/GachaRewardTileScript.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

COMPONENT(GachaLootTableNestedScript);

namespace {

using enum GachaRewardType;

/// The key of the kind's heading. A kind without one stands under the heading before it.
std::string_view GetHeading(GachaRewardType type) {
    switch (type) {
    case Wrestler:
    case Skin: return "!!TIPS_TOKENS_TITLE";
    case Shard: return "!!BLUEPRINT_PIECE";
    case ResearchToken: return "!!RESEARCH_TOKENS";
    case Firmware: return "!!GRABBAG_VORNXP_ALL";
    case HealthPack: return "!!CURRENCY_HEALTHPACK";
    case FightCardTicket: return "!!FC_TICKETS";
    case HardCurrency: return "!!CURRENCY_HARD";
    case SoftCurrency: return "!!CURRENCY_SOFT";
    case Gear: return "!!BUTTON_GEAR";
    default: return {};
    }
}

/// The table of the "gachaEvent" in a popup, for a quick look: without what upgrades take.
class GachaLootTableController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, subtitle, list);
    }

    Routine PushRoutine(ScreenInfo info) override {
        const GachaEventData& event = *info.Get<GachaEventStatus>("gachaEvent").Event;
        SetTitle(event.Name);
        subtitle->SetTemplateText(event.LootTableDescription);
        const std::vector<GachaRewardTileData> tiles = GachaDropTable::List(event, GachaDropTable::View::Popup);
        const int columns = std::min(static_cast<int>(tiles.size()), mostColumns);
        list->Show<GachaRewardTileScript>(tiles, &GachaRewardTileScript::Populate, {.columns = columns});
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    static constexpr int mostColumns = 4;

    Ref<Label> subtitle;
    Ref<TileList> list;
};

ScreenInfo MakeGachaLootTableSample() {
    return ScreenInfo().Add("gachaEvent", GachaEventStatus{GachaEventDataManager::Instance().GetData("PremiumGacha")});
}

}  // namespace

SCREEN("frontEnd_gacha_table", GachaLootTableController, MakeGachaLootTableSample);

void GachaLootTableNestedScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, list);
}

void GachaLootTableNestedScript::Populate(const GachaEventData& event) {
    list->Clear();
    const std::vector<GachaRewardTileData> tiles = GachaDropTable::List(event, GachaDropTable::View::Embedded);
    for (auto first = tiles.begin(); first != tiles.end();) {
        const std::string_view heading = GetHeading(first->type);
        const auto end = std::find_if(first + 1, tiles.end(), [heading](const GachaRewardTileData& tile) {
            const std::string_view own = GetHeading(tile.type);
            return !own.empty() && own != heading;
        });
        const std::string title =
            heading.empty() ? "" : FillText("!!POTENTIAL_REWARD", {QelLocalization::Get(heading)});
        list->Add<GachaRewardTileScript>(std::vector(first, end), &GachaRewardTileScript::Populate, {.title = title});
        first = end;
    }
}
