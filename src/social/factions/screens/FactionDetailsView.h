#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "social/factions/rules/AllianceData.h"

class Button;
class FactionRosterController;
class Image;
class Label;

/// All about one faction, with the plates for what the player may do there: those of a member in his own, and that of a
/// newcomer in any other. It follows what changes.
class FactionDetailsView : public Component {
public:
    /// Shows no plates, whoever looks.
    bool isViewOnly = false;
    /// Shows the message of the day in place of the one to newcomers.
    bool isForMembers = false;
    /// Raised when the faction has let the player in, or has got his application.
    Event<> joined;

    void Describe(Fields& f) override;
    void OnCreate() override;

    void Populate(AlliancePtr newFaction);

private:
    bool IsOwnFaction() const;
    void Refresh();
    void ShowMessage();
    void ShowTrophy();
    void ShowMemberPlates();
    void ShowJoinPlate();

    void OnClickJoin();
    void SayWhyNotToJoin();
    void OnClickEditMessage();
    void OnClickMassMessage();
    void OnClickEdit();
    void OnClickSearch();
    void OnClickQuit();
    void OnClickPerks();

    Ref<Label> factionName, factionType, currentLevel, xpProgress, onlineCount, helps, message;
    Ref<Image> logo, xpProgressImage, feudTrophyImage;
    Ref<Label> trophyHelpText;
    Ref<SceneObject> feudTrophyObject, messageRoot, messageButton, buttonParent, goEditButton, goMassMessageButton;
    Ref<Button> joinButton;
    Ref<FactionRosterController> rosterController;

    AlliancePtr faction;
    /// A text key; empty while the player can join.
    std::string whyNotToJoin;
};
