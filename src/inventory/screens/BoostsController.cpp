#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/ornaments/Stars.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Plate.h"
#include "inventory/BoostController.h"
#include "inventory/rules/BoostLists.h"
#include "profile/PlayerInfoScript.h"
#include "roster/SampleRoster.h"
#include "roster/tiles/Portraits.h"
#include "superstars/LinkBonusController.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

/// One boost: a row with its text, or in the grid only its picture.
class BoostsListItemScript : public Component {
public:
    int index = -1;

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, icon, text, stars, selectedMark);
    }

    void Populate(const Boost& boost, int newIndex, bool isSelected) {
        index = newIndex;
        ShowPortrait(icon, boost.IconName);
        if (text) text->SetText(QelLocalization::Get(boost.BoostBenefit));
        stars->GetObject().SetActive(boost.Rarity > 0);
        stars->SetStars(boost.Rarity);
        selectedMark->SetActive(isSelected);
    }

private:
    Ref<Image> icon;
    /// The grid's tile has none.
    Ref<Label> text;
    Ref<Stars> stars;
    Ref<SceneObject> selectedMark;
};

/// A plate for a wrestler of the team, or for the team's link.
class BoostsButtonScript : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, BoostIcon, PopupPointerGraphic);
    }

    void PopulateWrestler(const WrestlerPtr& wrestler) {
        GetObject().SetActive(wrestler != nullptr);
        if (wrestler) ShowPortrait(BoostIcon, *wrestler);
    }

    void PopulateIcon(const std::string& picture) { ShowPortrait(BoostIcon, picture); }

    void SetSelected(bool isSelected) {
        GetComponentInChildren<Plate>()->SetStyle(isSelected ? "gold" : "teal");
        PopupPointerGraphic->SetActive(isSelected);
    }

private:
    Ref<Image> BoostIcon;
    Ref<SceneObject> PopupPointerGraphic;
};

/// Shows which boosts the pending battle's team has. There is one slot for each wrestler, with his boosts as a list or
/// a grid, and one for the link that the team shares. Each slot keeps its chosen boost, which the header describes.
class BoostsController : public PopupContentScreen {
public:
    enum class LayoutMode { List, Grid };

    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, BoostButtons, ActiveBoostIcon, ActiveBoostName, ActiveBoostDescription, layoutPlate, list, noBoosts,
               NoLinkSprite, NoLinkTextRef, ShowBoostsTween);
        ACTIONS(f, OnClickBoostButton, OnClickChangeLayout, OnItemClick);
    }

    Routine PushRoutine(ScreenInfo info) override {
        chosen.fill(-1);
        for (int slot = 0; slot < linkSlot; ++slot) BoostButtons[slot]->PopulateWrestler(GetWrestler(slot));
        const std::optional<LinkBonusItem> link = GetLink();
        BoostButtons[linkSlot]->PopulateIcon(link ? link->link_logo : NoLinkSprite);
        int first = 0;
        while (first < linkSlot && !GetWrestler(first)) ++first;
        Open(first);
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    static constexpr int linkSlot = 3;

    static WrestlerPtr GetWrestler(int slot) { return GameStateData::Current().PlayerWrestlers.at(slot); }

    static std::optional<LinkBonusItem> GetLink() {
        const Ref<LinkBonusController> links = LinkBonusController::Instance();
        return links ? links->p1_active_link : std::nullopt;
    }

    void Open(int slot) {
        openSlot = slot;
        boosts.clear();
        if (slot != linkSlot) {
            const auto buffs = BoostController::Instance()->GetPreviewBuffs(PlayerType::User, *GetWrestler(slot));
            boosts = GetBoostLines(buffs, PlayerType::User);
        }
        for (int index = 0; index <= linkSlot; ++index) BoostButtons[index]->SetSelected(index == slot);
        Refresh();
    }

    void Refresh() {
        const bool showsLink = openSlot == linkSlot;
        list->GetObject().SetActive(!showsLink && !boosts.empty());
        noBoosts->SetActive(!showsLink && boosts.empty());
        layoutPlate->SetActive(!showsLink && boosts.size() > 1);
        layoutPlate->GetComponentInChildren<Plate>()->SetCaption(layout == LayoutMode::List ? "!!BOOSTS_AS_GRID"
                                                                                            : "!!BOOSTS_AS_LIST");
        showsLink ? RefreshHeaderLink() : RefreshHeaderBoost();

        std::vector<int> indices;
        for (int index = 0; index < std::ssize(boosts); ++index) indices.push_back(index);
        const auto fill = [this](BoostsListItemScript& tile, int index) {
            tile.Populate(boosts[index], index, index == chosen[openSlot]);
        };
        const bool isGrid = layout == LayoutMode::Grid;
        list->Show<BoostsListItemScript>(
            indices, fill,
            {.columns = isGrid ? 4 : 1, .tile = isGrid ? "frontEnd_boosts_tile" : "frontEnd_boosts_row"});
    }

    void RefreshHeaderBoost() {
        const int index = chosen[openSlot];
        const WrestlerPtr wrestler = GetWrestler(openSlot);
        const std::string name = wrestler->Form->Name();
        if (index >= 0) return ShowHeader(boosts[index].IconName, name, boosts[index].BoostBenefit);
        ShowHeader(wrestler->PortraitTextureODL(), name, boosts.empty() ? "" : "!!BOOSTS_TAP");
    }

    void RefreshHeaderLink() {
        const std::optional<LinkBonusItem> link = GetLink();
        link ? ShowHeader(link->link_logo, link->link_name, link->link_description)
             : ShowHeader(NoLinkSprite, "!!BOOSTS_LINK", NoLinkTextRef);
    }

    void ShowHeader(const std::string& picture, const std::string& name, const std::string& description) {
        ShowPortrait(ActiveBoostIcon, picture);
        ActiveBoostName->SetText(QelLocalization::Get(name));
        ActiveBoostDescription->SetText(QelLocalization::Get(description));
    }

    void OnClickBoostButton(int slot) {
        if (slot == openSlot) return;
        Open(slot);
        list->ScrollTo(0);
        ShowBoostsTween->Play();
    }

    void OnClickChangeLayout() {
        layout = layout == LayoutMode::List ? LayoutMode::Grid : LayoutMode::List;
        Refresh();
    }

    /// A second tap gives the choice up.
    void OnItemClick(Ref<BoostsListItemScript> item) {
        int& choice = chosen[openSlot];
        choice = choice == item->index ? -1 : item->index;
        Refresh();
    }

    std::vector<Ref<BoostsButtonScript>> BoostButtons;
    Ref<SceneObject> layoutPlate, noBoosts;
    Ref<Image> ActiveBoostIcon;
    Ref<Label> ActiveBoostName, ActiveBoostDescription;
    Ref<TileList> list;
    std::string NoLinkSprite, NoLinkTextRef;
    Ref<UITweenController> ShowBoostsTween;

    int openSlot = 0;
    LayoutMode layout = LayoutMode::List;
    std::vector<Boost> boosts;
    /// The index of each slot's chosen boost; -1 for none.
    std::array<int, linkSlot + 1> chosen{};
};

void FillItemSample(BoostsListItemScript& item) {
    item.Populate({"wrestlers/oma-portrait", "!!RPS_BENEFIT", 4}, 0, true);
}

ScreenInfo MakeBoostsSample() {
    SampleRoster::Ensure();
    using SampleRoster::GetWrestler;
    const std::vector team{GetWrestler("SS_mothwing"), GetWrestler("SS_oma"), GetWrestler("SS_comet")};
    const std::vector opponents{GetWrestler("SS_lobster"), GetWrestler("SS_yeti"), GetWrestler("SS_phantom")};
    std::ranges::copy(team, GameStateData::Current().PlayerWrestlers.begin());
    LinkBonusController::Instance()->UpdateLinkBonuses(team, opponents);
    BoostController::Instance()->UpdatePreviewBoosts(team, opponents);
    return {};
}

}  // namespace

MAY_BE_LEFT_OUT(BoostsListItemScript, text);
COMPONENT(BoostsButtonScript);
SCREEN("frontEnd_boosts_row", BoostsListItemScript, FillItemSample);
SCREEN("frontEnd_boosts_tile", BoostsListItemScript, FillItemSample);
SCREEN("frontEnd_boosts", BoostsController, MakeBoostsSample);
