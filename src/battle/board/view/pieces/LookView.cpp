#include "battle/board/view/pieces/LookView.h"

#include "battle/board/rules/level/BoardTemplate.h"
#include "battle/board/view/BoardGeometry.h"
#include "engine/canvas/Image.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"

void LookView::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, image);
}

void LookView::SetLook(const BoardLook& value) {
    if (look == value) return;
    look = value;
    ShowPicture();
}

std::string LookView::GetPicture() const {
    return look.boardTemplate->GetPicture(look);
}

void LookView::ShowPicture() {
    image->SetSprite(Sprite::Load(GetPicture()));
}

void LookView::Pose(const BoardGeometry& geometry, Vec2 place, float scale, double time) {
    const GesturePose pose = gesture.GetPose(time);
    const Vec2 size = BoardGeometry::GetSpan(look.boardTemplate) * geometry.GetCellSize();
    const float radians = glm::radians(pose.degrees + static_cast<float>(look.degrees));
    GetRect().SetSizeDelta(size);
    GetRect().SetAnchoredPosition(geometry.GetPoint(place, look.boardTemplate) + pose.offset * size.y);
    GetTransform().SetLocalScale(Vec3(pose.scale * scale, 1));
    GetTransform().SetLocalRotation(glm::angleAxis(radians, Vec3(0, 0, 1)));
    image->SetFlash(pose.flash);
}
