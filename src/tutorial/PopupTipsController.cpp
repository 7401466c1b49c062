#include "tutorial/PopupTipsController.h"

#include "profile/PlayerInfoScript.h"

const std::vector<std::string>& PopupTipsController::ViewedList() {
    return PlayerInfoScript::Instance()->SaveData.PVEProgressionData.viewedPopupTips;
}

bool PopupTipsController::IsViewed(std::string_view id) {
    return std::ranges::count(ViewedList(), id) > 0;
}

void PopupTipsController::ViewPopupTip(std::string_view id) {
    PlayerInfoScript::Instance()->SaveData.PVEProgressionData.viewedPopupTips.emplace_back(id);
    PlayerInfoScript::SaveGR();
}
