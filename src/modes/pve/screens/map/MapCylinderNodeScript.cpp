/*
 * Shows one quest's ring on the map and decides whether the poster or the opponents' cards stand
 * in it. Populate ties the object to its node and must come first, since the other methods read
 * the state through MapNodeData. RefreshOverlay, SetSelected and UpdateVisibility each take in one
 * kind of change and end in RefreshPortraitTile, which weighs state, selection and visibility
 * together. The node does not watch its data, so RefreshOverlay has to follow a change of the
 * state or stars.
 */
#include "modes/pve/screens/map/MapCylinderNodeScript.h"

#include "engine/canvas/Image.h"
#include "engine/effects/Effect.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "modes/fightcards/IFightCards.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/QuestScreens.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pve/tiles/MapNodeTiles.h"
#include "roster/tiles/Portraits.h"

COMPONENT(MapCylinderNodeScript);

void MapCylinderNodeScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, StarScript, ring, poster, posterPortrait, posterFrame, lockMark, clearedMark, cantPlayMark, spotlight,
           effects, PortraitScript, lockedTint);
}

void MapCylinderNodeScript::Populate(LeagueMap::Node& node, int index, Color color) {
    MapNodeData = &node;
    linearIndex = index;
    effectColor = color;
    GetObject().SetName(node.quest->ID);
    // This is settled once here, not in RefreshOverlay, so a win shows as crossed off only after
    // the map is built anew.
    isCrossedOff = node.quest->League->IsFightCard &&
                   Campaign::Progress().GetQuestStarCount(node.quest->Difficulty, node.quest) > 0;
    const std::vector<WrestlerPtr> opponents = QuestScreens::GetOpponents(*node.quest);
    PortraitScript->Populate(opponents, isCrossedOff);
    if (!opponents.empty()) ShowPortrait(posterPortrait, *opponents.front());
}

void MapCylinderNodeScript::RefreshOverlay() {
    const MapProgression state = MapNodeData->ProgressionStatus;
    const bool isLocked = state == MapProgression::Locked;
    for (const Ref<Image> picture : {ring, posterFrame}) {
        picture->SetEffect(isLocked ? PictureEffect::Grey : PictureEffect::None);
        picture->SetTint(isLocked ? lockedTint : Color::White());
    }
    lockMark->SetActive(isLocked);
    clearedMark->SetActive(state == MapProgression::Completed);
    cantPlayMark->SetActive(state == MapProgression::UnlockedCantPlay);

    const QuestData& quest = *MapNodeData->quest;
    if (const auto card = Neighbour<IFightCards>().GetStanding(quest.League->ID)) {
        // A fight card shows no stars. If the next index is 3, nodes 0 to 3 show their LevelName
        // and later ones only their LevelNo.
        StarScript->Populate(card->nextUnlockedQuestIndex >= linearIndex ? quest.LevelName : quest.LevelNo, {});
    } else {
        StarScript->Populate(quest.LevelNo, MapNodeData->StarCount);
    }
    RefreshPortraitTile();
}

void MapCylinderNodeScript::SetSelected(bool selected) {
    isSelected = selected;
    RefreshPortraitTile();
}

void MapCylinderNodeScript::UpdateVisibility(PortraitShowStatus status) {
    // Stay keeps whatever the node showed before; only Show and the remaining case decide anew.
    // The exchange then stores the result and stops here if nothing has changed.
    const bool inView = status == PortraitShowStatus::Stay ? isInView : status == PortraitShowStatus::Show;
    if (std::exchange(isInView, inView) == inView) return;
    StarScript->SetShown(isInView);
    RefreshPortraitTile();
}

void MapCylinderNodeScript::RefreshPortraitTile() {
    const MapProgression state = MapNodeData->ProgressionStatus;
    const bool isOpen = state != MapProgression::Locked;
    const bool isWaiting = state != MapProgression::Completed || isCrossedOff;
    // A completed quest shows its cards only while selected, but a crossed-off one keeps them
    // without that. A locked quest keeps its poster even when selected.
    PortraitScript->SetShown(isInView && isOpen && (isWaiting || isSelected));
    poster->SetActive(!PortraitScript->IsShown());
    spotlight->SetShown(isSelected && !isCrossedOff);
}

void MapCylinderNodeScript::PlayEffect(std::string_view name) {
    if (IsActiveAndEnabled())
        Effect::Spawn(name, effects, effects->GetTransform().GetPosition())->SetColor(effectColor);
}
