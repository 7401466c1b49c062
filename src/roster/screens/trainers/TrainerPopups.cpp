// The two popups of the trainers tab.

#include <algorithm>

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/ScrollView.h"
#include "loot/gacha/GachaManager.h"
#include "loot/tables/GachaEventData.h"
#include "profile/SamplePlayer.h"
#include "profile/account/PlayerSettings.h"
#include "profile/inventory/GRResourceData.h"
#include "resources/loading/ShowPicture.h"
#include "roster/UpgradePrompts.h"
#include "roster/rules/TrainerChanges.h"
#include "roster/screens/trainers/RosterSuperstarTrainersSelectController.h"
#include "roster/tiles/TrainerTiles.h"
#include "superstars/rules/TrainerBuffs.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/widgets/DropDownControllerScript.h"

namespace {

using Select = RosterSuperstarTrainersSelectController;

constexpr char onBoardingBlockId[] = "Trainer_Set";
/// They are in the order of `TrainerFilter`.
constexpr std::array filterNames = {"!!TRAINER_SORT_ALL",          "!!TRAINER_SORT_MOVE_GENERATE",
                                    "!!TRAINER_SORT_MOVE_DESTROY", "!!TRAINER_SORT_MOVE_DAMAGE",
                                    "!!TRAINER_SORT_MOVE_CHARGE",  "!!TRAINER_SORT_GEM_MODIFIER",
                                    "!!TRAINER_SORT_GEM_DEFENSE",  "!!TRAINER_SORT_GEM_DAMAGE"};

void MoveToFront(std::vector<TrainerTileData>& entries, std::string_view groupId) {
    const auto entry = std::ranges::find_if(
        entries, [&](const TrainerTileData& candidate) { return candidate.wrestler->Form->SSGroupID == groupId; });
    if (entry != entries.end()) std::rotate(entries.begin(), entry, entry + 1);
}

/// Explains trainers, and lists what those of "wrestler" give him.
class RosterSuperstarTrainersInfoController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, portrait, coachGroup, boostTitle, boosts);
    }

    Routine PushRoutine(ScreenInfo info) override {
        if (const SSGroupData* coach = SSGroupDataManager::Instance().GetData(coachGroup, AllowNull))
            ShowPicture(coach->PortraitTextureBig, portrait);
        // A shared build knows its trainers only by their talent.
        const std::vector<BuffData> buffs = TrainerBuffs::GetFilteredBuff(
            TrainerBuffs::GetActiveBuff(*info.Get<WrestlerPtr>("wrestler"), true), TrainerType::User);
        boostTitle->SetTemplateText(buffs.empty() ? "!!TRAINER_INFO_EMPTY_TITLE" : "!!TRAINER_INFO_TITLE");
        boosts->SetText(ListBuffDescriptions(buffs));
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    Ref<Image> portrait;
    /// The wrestler who does the explaining.
    std::string coachGroup;
    Ref<Label> boostTitle, boosts;
};

ScreenInfo MakeRosterSuperstarTrainersSelectSample() {
    const GRResourceData& inventory = MakeSamplePlayer();
    TrainerChanges{inventory, {{"CH_comet", {"CH_boogie", "CH_diva", ""}}}}.Apply();
    return ScreenInfo()
        .Add("wrestler", inventory.GetWrestler("CH_comet"))
        .Add("trainer", inventory.GetWrestler("CH_diva"));
}

}  // namespace

SCREEN("frontEnd_ss_trainers_select", RosterSuperstarTrainersSelectController, MakeRosterSuperstarTrainersSelectSample);
SCREEN("frontEnd_ss_trainers_info", RosterSuperstarTrainersInfoController, MakeRosterSuperstarTrainersSelectSample);

void Select::Describe(Fields& f) {
    PopupContentScreen::Describe(f);
    FIELDS(f, list, filterDropDown, sortArrow, onboardingGroups);
    ACTIONS(f, OnClickOrder, OnClickTrainerTile);
}

Routine Select::PushRoutine(ScreenInfo info) {
    candidates.trainee = info.Get<WrestlerPtr>("wrestler");
    candidates.current = info.TryGet<WrestlerPtr>("trainer");
    candidates.lootByGroup =
        GachaEventDataManager::Instance().GetAvailableCharacterListInLoot(Neighbour<ITutorial>().IsFTUEComplete());
    onSelected = info.TryGet<Callback<WrestlerPtr>>("onSelected");
    for (int index = 0; index < std::ssize(filterNames); ++index) {
        filterDropDown->DefineDropDownDataItem(
            {.index = index, .textA = filterNames[index], .isSelected = TrainerFilter(index) == filterType});
    }
    filterDropDown->onSelectIndex.Connect(this, &Select::OnClickSortType);
    RefreshTrainerList();
    co_await PopupContentScreen::PushRoutine(info);
}

void Select::OnFrame() {
    list->GetComponent<ScrollView>()->SetEnabled(!Neighbour<ITutorial>().IsAnyTutorialActive());
}

void Select::RefreshTrainerList() {
    candidates.filter = filterType;
    candidates.isReversed = reverseSort;
    std::vector<TrainerTileData> entries = candidates.List();
    if (Neighbour<ITutorial>().IsBlockActive(onBoardingBlockId)) {
        for (const std::string& groupId : onboardingGroups) MoveToFront(entries, groupId);
    }
    list->Show<TrainerTileController>(std::move(entries), &TrainerTileController::Populate);
    list->ScrollTo(0);
    sortArrow->SetLocalScale(Vec3(1, reverseSort ? -1 : 1, 1));
}

void Select::OnClickSortType(int index) {
    filterType = TrainerFilter(index);
    RefreshTrainerList();
}

void Select::OnClickOrder() {
    reverseSort = !reverseSort;
    RefreshTrainerList();
}

void Select::OnClickTrainerTile(Ref<TrainerTileController> tile) {
    const TrainerTileData& entry = tile->GetTrainerData();
    if (entry.state == TrainerState::Loot) {
        return GachaManager::Instance()->OpenGachaDetailMenu(entry.lootId);
    }
    if (entry.state != TrainerState::InTrain) return Choose(entry.wrestler);
    UpgradePrompts::Warn(DisableWarningType::TrainerInActiveContract, "!!TRAINER_ACTIVE_CONTRACT_TITLE",
                         FillText("!!TRAINER_ACTIVE_CONTRACT_DESC",
                                  {{"ss1", candidates.trainee->Form->Name()}, {"ss2", entry.trainee->Form->Name()}}),
                         {this, [this, trainer = entry.wrestler] { Choose(trainer); }});
}

void Select::Choose(const WrestlerPtr& trainer) {
    onSelected(trainer);
    CloseScreen();
}

Ref<TrainerTileController> Select::GetOnBoardingTrainerTarget(std::string_view groupIds) const {
    for (const std::string& groupId : Split(groupIds, ':')) {
        for (const Ref<TrainerTileController>& tile : list->GetTiles<TrainerTileController>()) {
            if (tile->GetTrainerData().wrestler->Form->SSGroupID == groupId) return tile;
        }
    }
    return nullptr;
}
