#pragma once

#include "social/chat/tiles/GXUIChatEntryItem.h"
#include "superstars/rules/IWrestlerOwner.h"

class AllianceHelpChat;
class Image;
class Label;
class MileStoneChatEntry;
class TrainerBuildsChatEntry;

/// An entry in the list of a faction's chat: what a member says, what has happened, or a call for help.
class FactionMessageTileData : public ChatEntryData {
public:
    using ChatEntryData::ChatEntryData;

    std::string_view GetTemplateName() const override;
    void Fill(SceneObject& tile) const override;
};

/// Says what has happened in the faction.
class FactionNoticeTileController : public Component {
public:
    void Describe(Fields& f) override;

    void Populate(const ChatEntryInfo& entry);

private:
    Ref<Label> systemMessage, systemTimeStamp;
};

/// A call for help, with the plate that answers it.
class FactionHelpTileController : public Component {
public:
    void Describe(Fields& f) override;

    void Populate(const std::shared_ptr<const AllianceHelpChat>& newRequest);

private:
    void ShowHearts(bool isPartial);
    void OnClickHelp();

    Ref<Image> helpProfileIcon, helpProgressBar;
    Ref<Label> helpMessage, helpProgress, helpTimeStamp, heartsHeld;
    Ref<SceneObject> helpButtonRoot, helpAcceptedRoot;

    std::shared_ptr<const AllianceHelpChat> request;
};

/// Tells what a member has reached.
class FactionAchievementTileController : public Component {
public:
    void Describe(Fields& f) override;

    void Populate(const MileStoneChatEntry& entry);

private:
    Ref<Image> msSSImage, msIcon;
    Ref<Label> message, timeStamp;
};

/// The trainers that a member has chosen for one of his superstars. A tap tells what they give.
class FactionTrainerShareTileScript : public Component {
public:
    void Describe(Fields& f) override;

    void Populate(const TrainerBuildsChatEntry& build);

private:
    void OnClickInfo();

    Ref<Image> mainSSPortrait;
    std::vector<Ref<Image>> trainerSSPortraits;
    std::vector<Ref<SceneObject>> lockIcons;
    Ref<Label> titleText, userName, timeStamp;

    WrestlerPtr mMainWrestler;
};
