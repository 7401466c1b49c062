#include "tutorial/PopupTipsController.h"

#include "engine/base/WhenDone.h"
#include "profile/save/Saved.h"
#include "tutorial/tables/PopupTipsData.h"
#include "ui/framework/notices/UIScreenNoticeNode.h"

namespace {

struct ViewedTips {
    static constexpr std::string_view saveKey = "PVEProgressionData";

    std::vector<std::string> ids;

    void Describe(WireFields& f) { f("popupTips", ids); }
};

}  // namespace

const std::vector<std::string>& PopupTipsController::ViewedList() {
    return Saved<ViewedTips>().ids;
}

bool PopupTipsController::IsViewed(std::string_view id) {
    return std::ranges::count(ViewedList(), id) > 0;
}

void PopupTipsController::ViewPopupTip(std::string_view id) {
    Saved<ViewedTips>().ids.emplace_back(id);
    PlayerInfoScript::SaveGR();
}

void PopupTipsController::ClearSave() {
    Saved<ViewedTips>().ids.clear();
    PlayerInfoScript::SaveGR();
}

void PopupTipsController::TipEvent(std::string_view code, int value) {
    const PopupTipsData* tip = PopupTipsDataManager::Instance().Find(
        [&](const PopupTipsData& row) { return row.TipCode == code && row.TipValue == value; });
    if (!tip || IsViewed(tip->ID)) return;
    const Completion closed = WhenDone([id = tip->ID] { ViewPopupTip(id); });
    constexpr const char* screen = "general_popuptip";
    UIScreenNoticeNode::CreateUIScreenNotice(screen + tip->ID, ScreenInfo().Add("TIP_ID", tip->ID), closed, screen);
}
