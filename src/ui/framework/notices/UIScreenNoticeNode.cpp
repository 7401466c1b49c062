/*
 * Makes a notice out of a screen: its turn pushes the screen through `UIManager`, and screens that
 * are claimed under it keep it going. The template name and the screen info are written to JSON
 * and read back, so that a restored notice can open the same screen.
 */
#include "ui/framework/notices/UIScreenNoticeNode.h"

#include "core/json/FieldReaders.h"
#include "ui/framework/screens/UIManager.h"

NOTICE_KIND(UIScreenNoticeNode);

void UIScreenNoticeNode::CreateUIScreenNotice(std::string screenName, ScreenInfo info, Completion done,
                                              std::string templateName) {
    const auto node = std::make_shared<UIScreenNoticeNode>(templateName.empty() ? screenName : templateName, info);
    node->PopulateAndContinue({.ID = GetNoticeID(screenName), .onNoticeComplete = std::move(done)});
}

std::string UIScreenNoticeNode::GetNoticeID(std::string_view screenName) {
    return std::string(screenName) + "_Display";
}

bool UIScreenNoticeNode::VerifyShowNotice() {
    UIManager::Instance()->QueuePush(templateName, info, true);
    // False when the push has left no screen claimed under this notice; the notice manager then
    // completes it at once.
    return HasScreens();
}

bool UIScreenNoticeNode::LetsScreensIn() const {
    return UIManager::Instance()->IsOpen(templateName);
}

void UIScreenNoticeNode::WriteOwnKeys(JsonObject& json) const {
    json["UIPrefabName"] = templateName;
    json["ScreenInfoDict"] = info.ToJson();
}

void UIScreenNoticeNode::ReadOwnKeys(const JsonObject& json) {
    templateName = QZUtils::LoadString(json, "UIPrefabName", "");
    if (const JsonObject* saved = QZUtils::TryLoadDict(json, "ScreenInfoDict")) info = ScreenInfo::FromJson(*saved);
}
