#include "battle/board/view/hud/GoalCard.h"

#include "battle/board/rules/flow/PZGame.h"
#include "core/json/FieldReaders.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"

COMPONENT(GoalCard);

namespace {

constexpr const char* scorePicture = "icons/trophy";

template <class Template>
std::string GetPictureOf(const Template* form) {
    if (!form) return scorePicture;
    return QZUtils::LoadString(form->keys, "goalPicture", form->GetPicture(form->model->GetLook()));
}

const BlockTemplate* FindPiece(const BoardContent& content, const GoalInfo& goal) {
    if (goal.gemType != GemType::Obstacle) return content.FindGemTemplate(goal.gemType);
    const auto found = std::ranges::find(content.GetBlockTemplates(), goal.obstacleType, &BlockTemplate::obstacleType);
    return found == content.GetBlockTemplates().end() ? nullptr : &*found;
}

GemType GetExample(PowerPieceType type) {
    if (type == PowerPieceType::LineClear) return GemType::Power_ClearHorizontal;
    return type == PowerPieceType::AreaClear ? GemType::Power_ClearArea : GemType::Power_ClearPurple;
}

std::string GetPictureName(const DWGameBoard& board, int goalIndex) {
    const GoalInfo& goal = board.GetGoals()[goalIndex];
    const BoardContent& content = board.GetContent();
    switch (goal.goalType) {
    case GoalType::ClearPieces: return GetPictureOf(FindPiece(content, goal));
    case GoalType::UsePowerPieces: return GetPictureOf(content.FindGemTemplate(GetExample(goal.powerPieceType)));
    case GoalType::ClearTiles: return GetPictureOf(content.FindTileTemplate(goal.tileName));
    case GoalType::AssemblePieces: {
        if (goal.assembledPieces.empty()) break;
        const int last = static_cast<int>(goal.assembledPieces.size()) - 1;
        return GetPictureOf(
            goal.assembledPieces[std::min(board.GetCurrentAssembledPieceIndex(goalIndex), last)].blockTemplate);
    }
    case GoalType::ScorePoints: break;
    }
    return scorePicture;
}

}  // namespace

SpritePtr GoalCard::GetPicture(const PZGame& game, int goalIndex) {
    return Sprite::Load(GetPictureName(game.GetBoard(), goalIndex));
}

void GoalCard::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, body, icon, count, check);
}

void GoalCard::OnFrame() {
    body->SetLocalScale(Vec3(gesture.GetPose(World::GetClock().GetTime()).scale, 1));
}

void GoalCard::SetPicture(SpritePtr sprite) {
    icon->SetSprite(std::move(sprite));
}

void GoalCard::SetRemaining(int newCount) {
    newCount = std::max(newCount, 0);
    if (std::exchange(remaining, newCount) == newCount) return;
    count->SetText(QelLocalization::GetFormattedNumber(remaining));
    count->GetObject().SetActive(remaining > 0);
    check->SetActive(remaining == 0);
}

void GoalCard::Bump() {
    gesture = Gesture::Start(Gesture::Kind::Bump, World::GetClock().GetTime());
}

Vec2 GoalCard::GetTarget() const {
    return icon->GetTransform().GetPosition();
}
