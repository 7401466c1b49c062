#pragma once

#include "core/QelSingleton.h"
#include "loot/evolution/ActivatePromote.h"
#include "ui/framework/notices/UIScreenNoticeNode.h"

/// Offers the popup for one superstar when its turn in the notice queue has come, if the offer still applies then. It
/// lasts until the player has left all that the popup leads to, so that no other notice comes before the ceremony.
class ActivatePromoteNoticeNode : public UIScreenNoticeNode {
public:
    const ActivatePromoteMode mode;
    const std::string wrestlerID;

    ActivatePromoteNoticeNode(ActivatePromoteMode mode, std::string_view wrestlerId);

    void Queue(GameNoticeTriggerContext context);
    bool VerifyShowNotice() override;
    bool LetsScreensIn() const override { return true; }
    bool LastsWithScreen(std::string_view) const override { return true; }
};

/// Keeps the latest offer that came up in a battle or during the start-up, until the player is at home.
class HeldActivatePromoteOffer : public QelSingleton<HeldActivatePromoteOffer> {
public:
    std::shared_ptr<ActivatePromoteNoticeNode> notice;

    void OnSceneLoaded() override;
};
