/*
 * Forwards each request to the scene's UIToolTipController with a Config of its own, because
 * showing a tip writes the chosen direction back into it.
 */
#include "ui/framework/overlays/ToolTip.h"

#include "engine/scene/RectTransform.h"
#include "ui/framework/overlays/UIToolTipController.h"

using enum UIToolTipController::TailDirection;

void ToolTip::Show(SceneObject& target, std::string text, float maxWidth) {
    UIToolTipController::Config config{.tailDirection = AutoUpDown};
    // The centre of the rectangle, so that the tip points at the middle wherever the pivot lies;
    // ShowTemplate and ShowBelow pass the object and so get its transform position.
    const Vec2 middle = target.GetRect().GetWorldRect().GetCenter();
    UIToolTipController::Instance()->Show(Vec3(middle, 0), config, std::move(text), maxWidth);
}

void ToolTip::Explain(SceneObject& target, std::string_view text) {
    Show(target, std::string(text), 400);
}

void ToolTip::ShowTemplate(SceneObject& target, std::string_view templateName, const ScreenInfo& info) {
    UIToolTipController::Config config{.tailDirection = AutoUpDown};
    UIToolTipController::Instance()->ShowTemplate(target, config, templateName, info);
}

void ToolTip::ShowBelow(SceneObject& target, std::string text, float maxWidth) {
    UIToolTipController::Config config{.tailDirection = Up};
    UIToolTipController::Instance()->Show(target, config, std::move(text), maxWidth);
}
