#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/Sprite.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/Plate.h"
#include "engine/widgets/ScrollView.h"
#include "frontend/navigation/MenuScreens.h"
#include "inventory/BoostController.h"
#include "inventory/tables/BoostData.h"
#include "loot/evolution/ActivatePromote.h"
#include "loot/tables/GachaEventData.h"
#include "profile/PlayerInfoScript.h"
#include "roster/IRosterHub.h"
#include "roster/RosterContext.h"
#include "roster/SampleRoster.h"
#include "roster/screens/collection/LineupPicker.h"
#include "roster/screens/collection/RosterCells.h"
#include "roster/tiles/WrestlerTileScript.h"
#include "services/segmentation/SegmentationEvents.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/framework/widgets/DropDownControllerScript.h"

namespace {

using Kind = RosterTileKind;
using SectionType = RosterSection::Type;

/// The tabs that were chosen last. They outlast the screen.
struct ChosenTabs {
    RosterTab single = RosterTab::Regular;
    RosterTab tagTeam = RosterTab::Regular;
};

WrestlerTileMode GetTileMode(Kind kind) {
    switch (kind) {
    case Kind::New: return WrestlerTileMode::RosterInventoryNewSS;
    case Kind::LootJump: return WrestlerTileMode::GetInLoot;
    case Kind::Greyed: return WrestlerTileMode::RosterInventoryGreyedout;
    case Kind::Secret: return WrestlerTileMode::RosterInventorySecret;
    default: return WrestlerTileMode::RosterInventory;
    }
}

/// Upgrades have no criterion of their own, and go by talent.
SortTypeEnum GetCriterion(RosterSortType sort) {
    switch (sort) {
    case RosterSortType::Stardom: return SortTypeEnum::Rarity;
    case RosterSortType::Class: return SortTypeEnum::GemFocus;
    case RosterSortType::Level: return SortTypeEnum::Level;
    case RosterSortType::CollectionID: return SortTypeEnum::CollectionID;
    default: return SortTypeEnum::Talent;
    }
}

std::string GetSortTypeName(RosterSortType sort) {
    if (sort == RosterSortType::Upgrades) return QelLocalization::Get("!!SORT_UPGRADE");
    return SortEntry{GetCriterion(sort)}.GetName();
}

std::vector<const BoostData*> GetActiveBoosts() {
    std::vector<const BoostData*> boosts = BoostController::GetTrophyBoosts();
    const DateTime now = QZUtils::ServerTimeUtc();
    for (const BoostData* boost : BoostDataManager::Instance().GetDatabase()) {
        if (boost->IsRunning(now)) boosts.push_back(boost);
    }
    return boosts;
}

/// The collection: the player's wrestlers, and those who are still to be had, in one list with tabs and a sort order.
/// The line-up screens open it as their picker. `RosterListing` decides what the list holds.
class RosterInventoryController : public UIScreen, public RosterContext {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, list, picker, tabs, sortDropDown, reversePlate, refreshTween);
        ACTIONS(f, OnClickGroupButton, OnClickSortReverseButton);
    }

    void Setup() override {
        sortDropDown->onSelectIndex.Connect(this, &RosterInventoryController::OnClickSortType);
        GRResourceData& inventory = GRResourceData::Current();
        inventory.onGetAllWrestlers.Connect(this, [this] { FlagForFullRefresh(); });
        inventory.Wrestlers.added.Connect(this, [this](const WrestlerPtr&) { FlagForFullRefresh(); });
        inventory.Wrestlers.removed.Connect(this, [this](const WrestlerPtr&) { FlagForFullRefresh(); });
        inventory.onWrestlerUpdated.Connect(this, [this](const WrestlerPtr&) { isStale = true; });
        inventory.onProcessInventoryUpdate.Connect(this, [this](bool) { isStale = true; });
    }

    Routine PushRoutine(ScreenInfo info) override {
        picker->Begin(info);
        screenTitle =
            picker->rules.mode == RosterMenuMode::WrestlerSelect ? "!!PVP_SELECT_SUPERSTAR" : "!!ROSTER_TITLE";
        if (picker->rules.mode == RosterMenuMode::Boosted) GetTab() = RosterTab::LT_Boost;
        FillSortDropDown();
        Populate();
        Analytics::TriggerInterstitialForRemoteVars("trigger.interstitial_roster");
        co_await UIScreen::PushRoutine(info);
    }

    void OnFocus() override {
        Populate();
        UIScreen::OnFocus();
    }

    void OnFrame() override {
        list->GetComponent<ScrollView>()->SetEnabled(Neighbour<ITutorial>().IsFTUEComplete());
        if (isStale && AcceptsTaps()) Populate();
    }

    std::optional<RosterMenuMode> GetCurrentInventoryMode() const override { return picker->rules.mode; }
    SortTypeEnum GetPrimarySort() const override { return GetCriterion(sort); }
    void FlagForFullRefresh() override { isStale = needsFullRefresh = true; }

    void CheckForEvoAndRefresh() override {
        if (needsFullRefresh) Populate();
    }

    std::vector<WrestlerPtr> GetWrestlerList() const override {
        const bool takesMissing = sort == RosterSortType::CollectionID || sort == RosterSortType::Upgrades;
        std::vector<WrestlerPtr> wrestlers;
        for (const RosterSection& section : listing.sections) {
            for (const auto& [wrestler, kind, isLocked] : section.entries) {
                const bool isMissing = kind == Kind::LootJump || kind == Kind::Greyed;
                if (kind == Kind::Secret || (isMissing && !takesMissing)) continue;
                if (std::ranges::count(wrestlers, wrestler) == 0) wrestlers.push_back(wrestler);
            }
        }
        return wrestlers;
    }

    std::string GetLootIDForGetInLoot(std::string_view groupId) const override {
        const auto found = lootEvents.find(groupId);
        return found == lootEvents.end() ? "" : found->second;
    }

    Ref<SceneObject> GetWrestlerCell(std::string_view wrestlerId) override {
        int item = 0;
        for (const RosterSection& section : listing.sections) {
            // The heading is an item of the list too, and so is a link's crest.
            item += section.link ? 2 : 1;
            for (const RosterEntry& entry : section.entries) {
                if (entry.kind == Kind::Secret ? wrestlerId == "Empty" : wrestlerId == entry.wrestler->Form->ID)
                    return ScrollToTile(item, entry.wrestler);
                ++item;
            }
        }
        return nullptr;
    }

private:
    RosterTab& GetTab() const {
        ChosenTabs& chosen = WorldService<ChosenTabs>();
        return picker->IsTagTeamMatch() ? chosen.tagTeam : chosen.single;
    }

    // A picker cannot sort by number, and leaves that choice to the collection.
    void FillSortDropDown() {
        const auto isOffered = [this](RosterSortType type) {
            return type != RosterSortType::CollectionID || picker->rules.mode == RosterMenuMode::Inventory;
        };
        const RosterSortType saved = GRPlayerData::Current().Settings.rosterSortType;
        sort = isOffered(saved) ? saved : RosterSortType::Stardom;
        sortDropDown->ResetDropDownData();
        for (int index = 0; index <= static_cast<int>(RosterSortType::Upgrades); ++index) {
            const auto type = static_cast<RosterSortType>(index);
            if (!isOffered(type)) continue;
            sortDropDown->DefineDropDownDataItem(
                {.index = index, .textA = GetSortTypeName(type), .isSelected = type == sort});
        }
    }

    RosterQuery MakeQuery() const {
        RosterQuery query{.slot = picker->rules,
                          .tab = GetTab(),
                          .sort = GetCriterion(sort),
                          .isReversed = GRPlayerData::Current().Settings.rosterReverseSort,
                          .upgradesFirst = sort == RosterSortType::Upgrades,
                          .onlyThese = picker->onlyThese,
                          .lootEvents = lootEvents,
                          .activeBoosts = GetActiveBoosts()};
        for (const PosterData* poster : GRResourceData::Current().GetRecruitablePosters())
            query.posterForms.push_back(poster->WrestlerToRecruit);
        return query;
    }

    /// Builds the list anew. It stays scrolled as far as it was.
    void Populate() {
        isStale = needsFullRefresh = false;
        const bool isTutorialOver = Neighbour<ITutorial>().IsFTUEComplete();
        lootEvents = GachaEventDataManager::Instance().GetAvailableCharacterListInLoot(isTutorialOver);
        const RosterQuery query = MakeQuery();
        listing = RosterListing::Build(GRResourceData::Current(), query);
        picker->ShowLineups();
        ShowControls(query);
        list->Clear();
        for (const RosterSection& section : listing.sections) {
            AddHeading(section);
            AddTiles(section);
        }
    }

    void ShowControls(const RosterQuery& query) {
        for (size_t tab = 0; tab < tabs.size(); ++tab)
            GetPlate(*tabs[tab]).SetStyle(static_cast<RosterTab>(tab) == query.tab ? "gold" : "teal");
        GetPlate(*tabs[0]).SetCaption(query.slot.HasRequirement() ? "!!ROSTER_SEC_REQUIRED_CAP"
                                                                  : "!!ROSTER_SEC_AVAILABLE_CAP");
        const bool rises = SortEntry{GetPrimarySort(), query.isReversed}.GetDirection();
        GetPlate(*reversePlate).SetIcon(Sprite::Load(rises ? "icons/sort#rising" : "icons/sort"));
    }

    static Plate& GetPlate(SceneObject& button) { return *button.GetComponentInChildren<Plate>(); }

    /// The whole roster is counted against the collection, and any other section by itself.
    std::string DescribeCount(const RosterSection& section) const {
        if (section.type == SectionType::Section) return "";
        const bool isWhole = &section == &listing.sections.front() && !picker->rules.IsPicking() &&
                             GetTab() == RosterTab::Regular &&
                             (section.type == SectionType::Owned || section.type == SectionType::Available);
        if (!isWhole) return std::to_string(section.entries.size());
        const int owned = GRResourceData::Current().Wrestlers.size();
        return fmt::format("{} / {}", owned, std::max(listing.collectionCount, owned));
    }

    // The list fills its cells from `listing`, and is cleared whenever that is replaced.
    void AddHeading(const RosterSection& section) {
        const std::vector items{&section};
        if (section.type == SectionType::Boost) {
            const auto fill = [](RosterBoostTitleScript& heading, const RosterSection* shown) {
                heading.Populate(*shown);
            };
            return list->Add<RosterBoostTitleScript>(items, fill, {.columns = 1});
        }
        const auto fill = [this](RosterInventorySectionScript& heading, const RosterSection* shown) {
            heading.Populate(*shown, DescribeCount(*shown));
            if (shown->type == SectionType::Owned || shown->type == SectionType::Available)
                heading.ShowTotalTalent(GRResourceData::Current().GetTotalTalentOfAllWrestlers());
        };
        list->Add<RosterInventorySectionScript>(items, fill, {.columns = 1});
    }

    void AddTiles(const RosterSection& section) {
        std::vector<const RosterEntry*> items;
        if (section.link) items.push_back(nullptr);
        for (const RosterEntry& entry : section.entries) items.push_back(&entry);
        if (!section.link) {
            const auto fill = [this](WrestlerTileScript& tile, const RosterEntry* entry) { FillTile(tile, *entry); };
            return list->Add<WrestlerTileScript>(std::move(items), fill);
        }
        const auto fill = [this, &section](RosterInventoryCategoryTileScript& place, const RosterEntry* entry) {
            entry ? FillTile(place.ShowWrestler(), *entry) : place.ShowLink(section);
        };
        list->Add<RosterInventoryCategoryTileScript>(std::move(items), fill);
    }

    void FillTile(WrestlerTileScript& tile, const RosterEntry& entry) {
        const std::string& groupId = entry.wrestler->Form->SSGroupID;
        tile.GetObject().SetName(entry.kind == Kind::Secret ? "Secret" : groupId);
        tile.TileMode = GetTileMode(entry.kind);
        tile.GachaIDToJump = entry.kind == Kind::LootJump ? GetLootIDForGetInLoot(groupId) : "";
        tile.OnClickCallback = {this, [this, entry](Ref<WrestlerTileScript>) { OnTileClicked(entry); }};
        tile.Populate(entry.wrestler);
        if (entry.isLocked || picker->rules.IsPicking()) tile.SetLockStatus(entry.isLocked);
        if (GetTab() == RosterTab::LT_Boost) tile.ShowLTBoostIcon(false);
        if (entry.kind == Kind::Owned) picker->Mark(tile);
    }

    Ref<SceneObject> ScrollToTile(int item, const WrestlerPtr& wrestler) {
        list->ScrollTo(item);
        for (const Ref<WrestlerTileScript>& tile : list->GetTiles<WrestlerTileScript>()) {
            if (tile->Wrestler == wrestler) return tile->GetObject();
        }
        return nullptr;
    }

    void OnClickGroupButton(int index) {
        const auto tab = static_cast<RosterTab>(index);
        if (tab == GetTab()) return;
        if (tab == RosterTab::SS_Link && !picker->IsTagTeamMatch()) {
            SimplePopupController::PlayErrorSound();
            return ToolTip::Explain(*tabs[index], QelLocalization::Get("!!ROSTER_BTN_LINK_WARNING"));
        }
        GetTab() = tab;
        ShowFromTop();
    }

    void OnClickSortType(int index) {
        sort = GRPlayerData::Current().Settings.rosterSortType = static_cast<RosterSortType>(index);
        PlayerInfoScript::SaveGR();
        ShowFromTop();
    }

    void OnClickSortReverseButton() {
        GRPlayerData::Current().Settings.rosterReverseSort ^= true;
        PlayerInfoScript::SaveGR();
        ShowFromTop();
    }

    void ShowFromTop() {
        Populate();
        list->ScrollTo(0);
        refreshTween->Play();
    }

    bool AcceptsTaps() const {
        const UIManager& screens = *UIManager::Instance();
        return !IsClosing() && screens.IsScreenTransitionIdle() && screens.TopScreen().Get() == this;
    }

    void OnTileClicked(RosterEntry entry) {
        if (!AcceptsTaps()) return;
        switch (entry.kind) {
        case Kind::Owned:
            if (!picker->rules.IsPicking()) return OpenHub(entry.wrestler);
            if (picker->Pick(entry.wrestler, entry.isLocked)) CloseScreen();
            return;
        case Kind::GoToManage: return OfferToManageTrainers(entry.wrestler);
        case Kind::New:
            return entry.isLocked ? SimplePopupController::PlayErrorSound() : OfferActivation(*entry.wrestler->Form);
        case Kind::LootJump:
        case Kind::Greyed: return OpenPoster(entry);
        case Kind::Secret: return SimplePopupController::PlayErrorSound();
        }
    }

    // The current wrestler leads the pending team. A member changes places with its leader, so that nobody is lost.
    static void OpenHub(const WrestlerPtr& wrestler) {
        GameStateData::Team& team = GameStateData::Current().PlayerWrestlers;
        const auto place = std::ranges::find(team, wrestler);
        if (place != team.end()) std::swap(*place, team.front());
        GRResourceData::Current().SetCurrentWrestler(wrestler, 0);
        IRosterHub::OpenCharacterHub(wrestler);
    }

    void OfferToManageTrainers(const WrestlerPtr& wrestler) {
        SimplePopupController::Instance()->ShowPrompt(
            {.title = "!!TRAINER_NEEDED_MESSAGE",
             .body = FillText("!!TRAINER_NEEDED_MESSAGE_BODY",
                              {{"trainer_count", picker->rules.trainerCount}, {"ss_name", wrestler->Form->Name()}}),
             .positiveCallback = Callback<>(this, [wrestler] { IRosterHub::OpenCharacterHub(wrestler); }),
             .buttonText = "!!BUTTON_MANAGE",
             .noButtonText = "!!BUTTON_CANCEL"});
    }

    static void OfferActivation(const WrestlerData& form) {
        const GRResourceData& inventory = GRResourceData::Current();
        const bool hasPoster = inventory.GetPosterCount(inventory.GetPosterDataByWresterId(form.ID)) > 0;
        ActivatePromote::Show(hasPoster ? ActivatePromoteMode::PosterActivate : ActivatePromoteMode::Activate, form.ID);
    }

    // In a fight card the greyed tiles are the defeated members of the line-up.
    void OpenPoster(const RosterEntry& entry) {
        const std::string& groupId = entry.wrestler->Form->SSGroupID;
        const PosterData* poster = PosterDataManager::Instance().GetPosterBySSGroupId(groupId);
        if (!poster || (entry.kind == Kind::Greyed && picker->rules.mode == RosterMenuMode::FightCard)) return;
        ScreenInfo info = ScreenInfo().Add("poster", poster);
        if (entry.kind == Kind::LootJump) info.Add("loot_id", GetLootIDForGetInLoot(groupId));
        UIManager::Instance()->QueuePush("frontEnd_poster_detail", info);
    }

    Ref<TileList> list;
    Ref<LineupPicker> picker;
    /// They are in the order of `RosterTab`.
    std::vector<Ref<SceneObject>> tabs;
    Ref<DropDownControllerScript> sortDropDown;
    Ref<SceneObject> reversePlate;
    Ref<UITweenController> refreshTween;

    RosterSortType sort = RosterSortType::Stardom;
    RosterListing listing;
    StringMap<std::string> lootEvents;
    /// Something that the tiles show has changed. That waits until the screen is on top, so that the order through
    /// which the hub browses stays as it is while a wrestler is trained.
    bool isStale = false;
    /// Somebody has joined or left the roster.
    bool needsFullRefresh = false;
};

ScreenInfo MakeRosterInventorySample() {
    SampleRoster::Ensure();
    return {};
}

}  // namespace

SCREEN("frontEnd_roster_default", RosterInventoryController, MakeRosterInventorySample);
MENU(Roster, "frontEnd_roster_default");
