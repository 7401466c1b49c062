/*
 * Fills the tiles of the trainer screens: a candidate with his state and buffs, a move as new
 * buffs would change it, and the buffs that come with a talent score. The candidate and skill
 * tiles share ListBuffDescriptions for their text, while the move tile hands the direction of the
 * change to a TrainerChangeMark, which shows its arrow after a short random wait. The candidate
 * tile keeps a copy of its data, which GetTrainerData gives back to callers.
 */
#include "roster/tiles/TrainerTiles.h"

#include "battle/rules/tables/AbilityData.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/util/QelRandom.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "profile/SamplePlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "roster/tiles/WrestlerTileScript.h"
#include "roster/tiles/moves/MoveTileScript.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

constexpr size_t buffsOnTile = 2;

std::string DescribeState(const TrainerTileData& candidate) {
    switch (candidate.state) {
    case TrainerState::Available: return QelLocalization::Get("!!TRAINER_AVAILABLE");
    case TrainerState::NoEffect: return QelLocalization::Get("!!TRAINER_NO_EFFECT");
    case TrainerState::Loot: return QelLocalization::Get("!!TRAINER_IN_LOOT");
    // The remaining states name the wrestler being trained, so their candidate must come with a
    // trainee.
    default: return FillText("!!TRAINER_IN_TRAIN", {{"ss_name", candidate.trainee->Form->Name()}});
    }
}

const char* GetGround(TrainerState state) {
    switch (state) {
    case TrainerState::Current: return "shapes/plate-gold";
    case TrainerState::Available:
    case TrainerState::InTrain: return "shapes/plate-paper";
    // Candidates from loot and those without effect both get the dull plate.
    default: return "shapes/plate-off";
    }
}

void FillTrainerSample(TrainerTileController& tile) {
    tile.Populate(TrainerCandidates{.trainee = MakeSamplePlayer().GetWrestler("CH_comet")}.List().front());
}

void FillMoveSample(TrainerMoveTileController& tile) {
    tile.Populate(MakeSamplePlayer().GetWrestler("CH_oma")->moves.AbilitySet[0]);
}

void FillSkillSample(TrainerSkillTileController& tile) {
    tile.Populate(TrainerBuffs::GetTrainerBuffList(WrestlerItem("CH_oma"), TrainerType::User).back());
}

}  // namespace

COMPONENT(TrainerChangeMark);
SCREEN("frontEnd_ss_trainer_tile", TrainerTileController, FillTrainerSample);
SCREEN("frontEnd_ss_trainer_move_tile", TrainerMoveTileController, FillMoveSample);
SCREEN("frontEnd_ss_trainer_skill_tile", TrainerSkillTileController, FillSkillSample);

void TrainerChangeMark::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, arrows, up, down, showTween);
}

void TrainerChangeMark::Show(AbilityPreviewState change) {
    // An arrow still waiting from the last call is stopped first, or it would hop in for a change
    // that no longer holds.
    appearing.Stop();
    arrows->SetActive(false);
    // The state is tested as flags, so a move that is raised in one way and lowered in another can
    // light both arrows.
    up->SetActive(SharesFlag(change, AbilityPreviewState::UP));
    down->SetActive(SharesFlag(change, AbilityPreviewState::DOWN));
    // Without a change nothing more happens, and the arrows just switched off stay off. The same
    // goes for a mark that is hidden when Show is called.
    if (change != AbilityPreviewState::NO_CHANGE && GetObject().IsActiveInHierarchy())
        appearing = StartRoutine(Appear());
}

// Each mark waits for a time of its own, so that several of them come one after another.
Routine TrainerChangeMark::Appear() {
    // The wait comes to between 0.28 and 0.55 seconds.
    co_await Seconds(0.25f + QelRandom::GetValue(0.03f, 0.3f));
    showTween->Play();
}

void TrainerTileController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, wrestlerTile, ground, trainerName, status, buffs);
}

void TrainerTileController::Populate(const TrainerTileData& candidate) {
    data = candidate;
    const bool isPreview = data.state == TrainerState::Loot;
    // The mode is set before the tile is filled and the greying comes after, so that filling works
    // with the new mode and can't undo the greying.
    wrestlerTile->TileMode = isPreview ? WrestlerTileMode::TrainerPreview : WrestlerTileMode::TrainerSelect;
    wrestlerTile->Populate(data.wrestler);
    wrestlerTile->SetPortraitGreyed(isPreview);
    ground->SetSprite(Sprite::Load(GetGround(data.state)));
    trainerName->SetText(data.wrestler->Form->Name());
    status->SetText(DescribeState(data));
    // The limit is needed because first() must not ask for more than the span holds: one buff
    // gives one line, and five give the first two.
    buffs->SetText(ListBuffDescriptions(BuffSpan(data.buffs).first(std::min(data.buffs.size(), buffsOnTile))));
}

void TrainerMoveTileController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, tileScript, description, changeMark);
}

void TrainerMoveTileController::Populate(const AbilityPtr& move, BuffSpan buffsNow, BuffSpan buffsNew) {
    tileScript->Populate(move);
    // The move is parsed twice for two purposes. The text is made with no present buffs to compare
    // against, and the arrow's state below comes from comparing the present buffs with the new
    // ones.
    const std::string text = move->GetParsedPreviewDescription({.buffsNow = {}, .buffsNew = buffsNew}).text;
    description->SetText(fmt::format("<color=gold>{}</color> {}", move->Form->Name, text));
    changeMark->Show(move->GetParsedPreviewDescription({.buffsNow = buffsNow, .buffsNew = buffsNew}).state);
}

void TrainerSkillTileController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, textTalentScore, textDesc);
}

void TrainerSkillTileController::Populate(const TrainerBuffs::Band& band) {
    textTalentScore->SetText(QelLocalization::GetFormattedNumber(band.Talent));
    textDesc->SetText(ListBuffDescriptions(band.Buffs));
}

std::string ListBuffDescriptions(BuffSpan buffs) {
    std::string lines;
    // The line break goes before each description but the first, so the text has none at its end.
    // An empty list gives an empty text.
    for (const BuffData& buff : buffs) lines += (lines.empty() ? "" : "\n") + buff.Desc;
    return lines;
}
