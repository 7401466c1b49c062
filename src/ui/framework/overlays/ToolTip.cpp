#include "ui/framework/overlays/ToolTip.h"

#include "ui/framework/overlays/UIToolTipController.h"

using enum UIToolTipController::TailDirection;

void ToolTip::Show(SceneObject& target, std::string text, float maxWidth) {
    UIToolTipController::Config config{.tailDirection = AutoUpDown};
    UIToolTipController::Instance()->Show(target, config, std::move(text), maxWidth);
}

void ToolTip::ShowTemplate(SceneObject& target, std::string_view templateName, const ScreenInfo& info) {
    UIToolTipController::Config config{.tailDirection = AutoUpDown};
    UIToolTipController::Instance()->ShowTemplate(target, config, templateName, info);
}

void ToolTip::ShowBelow(SceneObject& target, std::string text, float maxWidth) {
    UIToolTipController::Config config{.tailDirection = Up};
    UIToolTipController::Instance()->Show(target, config, std::move(text), maxWidth);
}
