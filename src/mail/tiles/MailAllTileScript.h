#pragma once

#include <array>

#include "engine/scene/Component.h"
#include "mail/MailData.h"

class Image;
class Label;
class StackBubbleSpawner;

/// What a letter brings, small, with a check once the player has it.
class MailItemPreviewTile : public Component {
public:
    void Describe(Fields& f) override;
    void Populate(const RewardEntry& reward, bool isClaimed);

private:
    Ref<Image> ItemIcon;
    Ref<SceneObject> CheckMark;
    Ref<Label> text;
};

/// One letter in the list of the mail screen, which hears of a tap on the letter and on its check box.
class MailAllTileScript : public Component {
public:
    MailPtr mail;

    void Describe(Fields& f) override;
    void OnFrame() override;
    void Populate(const MailPtr& shown, bool isSelected);

private:
    Ref<Image> paper;
    Ref<Label> TitleText;
    Ref<Label> DescriptionText;
    Ref<Label> TimeText;
    Ref<SceneObject> SelectedCheck;
    Ref<StackBubbleSpawner> unreadMark;
    std::array<Ref<MailItemPreviewTile>, 3> previews;
    /// Counts the rewards that have no preview.
    Ref<Label> moreText;
    int64_t shownMinute = 0;
};
