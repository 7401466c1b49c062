#pragma once

#include "ui/framework/notices/BasicNoticeNode.h"
#include "ui/framework/screens/ScreenInfo.h"

/// A notice that opens a screen and lasts until that screen leaves the stack. Screens that are asked for while it
/// stands there open on top of it.
class UIScreenNoticeNode : public BasicNoticeNode {
public:
    UIScreenNoticeNode() = default;
    UIScreenNoticeNode(std::string templateName, ScreenInfo info) : templateName(std::move(templateName)), info(info) {}

    /// For popups that come by themselves: it always waits its turn. Without a `templateName` the screen's is used.
    static void CreateUIScreenNotice(std::string screenName, ScreenInfo info = {}, Completion done = {},
                                     std::string templateName = {});
    static std::string GetNoticeID(std::string_view screenName);

    bool VerifyShowNotice() override;
    bool LetsScreensIn() const override;
    bool LastsWithScreen(std::string_view shortName) const override { return shortName == templateName; }

private:
    void WriteOwnKeys(JsonObject& json) const override;
    void ReadOwnKeys(const JsonObject& json) override;

    std::string templateName;
    ScreenInfo info;
};
