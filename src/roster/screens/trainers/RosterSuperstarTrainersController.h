#pragma once

#include <array>
#include <vector>

#include "engine/sound/AudioClip.h"
#include "engine/templates/TemplateRef.h"
#include "roster/rules/TrainerChoices.h"
#include "roster/screens/WrestlerTab.h"

class Button;
class Image;
class Label;
class RosterSuperstarTrainerTileController;
class TileList;
class TrainerChangeMark;

/// The hub's trainers tab: the wrestler's trainer slots, and below them his gems and moves as the trainers in those
/// slots would make them. A trainer who is only chosen is a preview until the player confirms him.
class RosterSuperstarTrainersController : public WrestlerTab {
public:
    void Describe(Fields& f) override;
    void OnFrame() override;
    bool CloseScreen() override { return !AnyTrainerUnset(); }

    /// Whether a trainer is chosen and not confirmed.
    bool AnyTrainerUnset() const { return choices && choices->AnyUnconfirmed(); }

    // The tutorial points at these. A slot that does not exist gives nothing.
    Ref<SceneObject> GetTrainerSlotObject(int slot) const;
    Ref<SceneObject> GetTrainerSetObject(int slot) const;
    /// The gem figures that the selected trainers raise, or else the defence against red gems.
    std::vector<Ref<SceneObject>> GetBuffedObject() const;

private:
    /// The figures of one colour.
    struct GemStats {
        Ref<Image> gem;
        Ref<Label> offense, defense;
        Ref<TrainerChangeMark> offenseMark, defenseMark;

        void Describe(Fields& f);
    };

    void OnWrestlerChosen() override;
    void Refresh() override;
    void OnSlotChanged(bool isConfirmed);
    void PopulateGems(BuffSpan buffsNow, BuffSpan buffsNew);
    void PopulateMoves(const std::vector<BuffData>& buffsNow, const std::vector<BuffData>& buffsNew);
    bool CanShare() const;
    void OnClickShareBuilds();
    void OnShareRefused();
    void OnClickTrainersInfo();

    TemplateRef<RosterSuperstarTrainerTileController> slotTemplate;
    Ref<SceneObject> trainerTileGroup;
    /// They are in the order of `statColors`.
    std::array<GemStats, statColors.size()> gems;
    Ref<TileList> moveList;
    Ref<Button> btnShare;
    AudioClip confirmSound;

    std::shared_ptr<TrainerChoices> choices;
    std::vector<Ref<RosterSuperstarTrainerTileController>> trainerTiles;
};
