#include "roster/screens/trainers/RosterSuperstarTrainersController.h"

#include <algorithm>
#include <cmath>

#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/time/LastTime.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "icons/SharedSpritesHolderDW.h"
#include "net/transport/Session.h"
#include "profile/PlayerInfoScript.h"
#include "profile/SamplePlayer.h"
#include "resources/audio/SoundEffect.h"
#include "roster/screens/trainers/RosterSuperstarTrainerTileController.h"
#include "roster/tiles/TrainerTiles.h"
#include "services/platform/IAgeGate.h"
#include "social/factions/IFactions.h"
#include "social/factions/protocol/TrainerBuildsChatEntry.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/layout/PackCards.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/overlays/ToastController.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

using Tab = RosterSuperstarTrainersController;

AbilityPreviewState Compare(int value, int before) {
    if (value == before) return AbilityPreviewState::NO_CHANGE;
    return value > before ? AbilityPreviewState::UP : AbilityPreviewState::DOWN;
}

/// The colour compares the figure with that of no trainers at all.
std::string WriteFigure(int value, int plain, std::string_view pattern) {
    const char* color = value == plain ? "ink" : value > plain ? "greenShade" : "red";
    return fmt::format("<color={}>{}</color>", color, FillText(pattern, {value}));
}

int ToPercent(float fraction) {
    return static_cast<int>(std::lround(fraction * 100));
}

/// The equipped moves come first.
std::vector<AbilityPtr> GetKnownMoves(const WrestlerItem& wrestler) {
    std::vector<AbilityPtr> moves = wrestler.moves.AbilitySet;
    for (const AbilityPtr& move : wrestler.moves.InnateCards) {
        if (std::ranges::count(moves, move) == 0) moves.push_back(move);
    }
    std::erase(moves, nullptr);
    return moves;
}

ScreenInfo MakeRosterSuperstarTrainersSample() {
    const GRResourceData& inventory = MakeSamplePlayer();
    TrainerChanges{inventory, {{"CH_comet", {"CH_boogie", "CH_diva", ""}}}}.Apply();
    return ScreenInfo().Add("wrestler", inventory.GetWrestler("CH_comet"));
}

}  // namespace

SCREEN("frontEnd_ss_trainers", RosterSuperstarTrainersController, MakeRosterSuperstarTrainersSample);

void Tab::GemStats::Describe(Fields& f) {
    FIELDS(f, gem, offense, defense, offenseMark, defenseMark);
}

void Tab::Describe(Fields& f) {
    WrestlerTab::Describe(f);
    FIELDS(f, slotTemplate, trainerTileGroup, gems, moveList, btnShare, confirmSound);
    ACTIONS(f, OnClickShareBuilds, OnShareRefused, OnClickTrainersInfo);
}

void Tab::OnFrame() {
    btnShare->SetInteractable(CanShare());
}

void Tab::OnWrestlerChosen() {
    btnShare->GetObject().SetActive(!Neighbour<IAgeGate>().IsSocialNetworkLocked());
    choices = std::make_shared<TrainerChoices>(wrestler);
    while (std::ssize(trainerTiles) < choices->GetSlotCount())
        trainerTiles.push_back(slotTemplate.Instantiate(trainerTileGroup));
    PackCards(*trainerTileGroup, 12, 0.5f);
}

void Tab::Refresh() {
    choices->DropConfirmed();
    for (int slot = 0; slot < choices->GetSlotCount(); ++slot)
        trainerTiles[slot]->Populate(choices, slot, {this, &Tab::OnSlotChanged});
    PackCards(*trainerTileGroup, 12, 0.5f);
    const std::vector<BuffData> buffsNow = choices->GetSetBuffs();
    const std::vector<BuffData> buffsNew = choices->GetSelectedBuffs();
    PopulateGems(buffsNow, buffsNew);
    PopulateMoves(buffsNow, buffsNew);
}

void Tab::OnSlotChanged(bool isConfirmed) {
    Refresh();
    if (!isConfirmed) return;
    PlaySoundEffect(confirmSound);
    // A new build may be shared at once.
    GRPlayerData::Current().Social.TrainerBuildShared = 0;
}

void Tab::PopulateGems(BuffSpan buffsNow, BuffSpan buffsNew) {
    const TrainerChoices::GemFigures now = choices->GetGemFigures(buffsNow);
    const TrainerChoices::GemFigures next = choices->GetGemFigures(buffsNew);
    for (size_t index = 0; index < gems.size(); ++index) {
        const GemStats& labels = gems[index];
        const int defense = ToPercent(next[index].defense);
        labels.gem->SetSprite(SharedSpritesHolderDW::Instance()->GetGemSprite(statColors[index]));
        labels.offense->SetText(WriteFigure(next[index].value, wrestler->GetStatForGemType(statColors[index]), "{0}"));
        labels.defense->SetText(WriteFigure(defense, 0, "!!PERCENT"));
        labels.offenseMark->Show(Compare(next[index].value, now[index].value));
        labels.defenseMark->Show(Compare(defense, ToPercent(now[index].defense)));
    }
}

void Tab::PopulateMoves(const std::vector<BuffData>& buffsNow, const std::vector<BuffData>& buffsNew) {
    const std::vector<AbilityPtr> moves = GetKnownMoves(*wrestler);
    moveList->Show<TrainerMoveTileController>(moves, [=](TrainerMoveTileController& tile, const AbilityPtr& move) {
        tile.Populate(move, buffsNow, buffsNew);
    });
    const auto changed = std::ranges::find_if(moves, [&](const AbilityPtr& move) {
        const auto preview = move->GetParsedPreviewDescription({.buffsNow = buffsNow, .buffsNew = buffsNew});
        return preview.state != AbilityPreviewState::NO_CHANGE;
    });
    moveList->ScrollTo(changed == moves.end() ? 0 : static_cast<int>(changed - moves.begin()));
}

Ref<SceneObject> Tab::GetTrainerSlotObject(int slot) const {
    return slot >= 0 && slot < std::ssize(trainerTiles) ? trainerTiles[slot]->emptySlotButton : nullptr;
}

Ref<SceneObject> Tab::GetTrainerSetObject(int slot) const {
    return slot >= 0 && slot < std::ssize(trainerTiles) ? trainerTiles[slot]->setButton : nullptr;
}

std::vector<Ref<SceneObject>> Tab::GetBuffedObject() const {
    std::vector<Ref<SceneObject>> labels;
    const TrainerChoices::GemFigures figures = choices->GetGemFigures(choices->GetSelectedBuffs());
    for (size_t index = 0; index < gems.size(); ++index) {
        if (figures[index].value > wrestler->GetStatForGemType(statColors[index]))
            labels.push_back(gems[index].offense->GetObject());
        if (figures[index].defense > 0) labels.push_back(gems[index].defense->GetObject());
    }
    if (labels.empty()) labels.push_back(gems[GetGemSlot(GemType::Red)].defense->GetObject());
    return labels;
}

bool Tab::CanShare() const {
    const int64_t sinceShared = QZUtils::GetSecondsSince(GRPlayerData::Current().Social.TrainerBuildShared);
    return wrestler->GetTrainerCount() > 0 && sinceShared >= int64_t{60} * MiscParams::TrainerBuildShareBlockMin();
}

void Tab::OnClickShareBuilds() {
    if (Neighbour<IFactions>().GetPlayerAllianceName().empty())
        return ToastController::ShowSimpleText("!!TRAINERS_SHARE_REQUIREMENT");

    Neighbour<IFactions>().PublishToFaction(TrainerBuildsChatEntry(*wrestler));
    GRPlayerData::Current().Social.TrainerBuildShared = QZUtils::EpochTime();
    PlayerInfoScript::SaveGR();
    ToastController::ShowSimpleText(FillText("!!TRAINER_COMBINATION_SHARED", {{"SS_Name", wrestler->Form->Name()}}));
}

void Tab::OnShareRefused() {
    ToolTip::Explain(btnShare->GetObject(),
                     wrestler->GetTrainerCount() > 0 ? "!!TRAINERS_SHARE_WAIT" : "!!TRAINERS_SHARE_NOBODY");
}

void Tab::OnClickTrainersInfo() {
    UIManager::Instance()->QueuePush("frontEnd_ss_trainers_info", ScreenInfo().Add("wrestler", wrestler));
}
