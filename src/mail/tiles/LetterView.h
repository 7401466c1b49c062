#pragma once

#include "engine/scene/Component.h"
#include "mail/MailData.h"

class Label;
class RewardList;

/// An open letter: who has written it and when, what it says, and what lies in it.
class LetterView : public Component {
public:
    void Describe(Fields& f) override;
    void OnFrame() override;

    void Show(MailPtr letter);
    const MailPtr& GetMail() const { return mail; }
    /// Takes what lies in the letter, and presents it. At the end, coins and diamonds fly to their counters.
    Routine Claim();

private:
    void ShowTime();

    Ref<Label> senderText;
    Ref<Label> timeText;
    Ref<Label> bodyText;
    Ref<SceneObject> RewardsGroup;
    Ref<RewardList> rewardGrid;

    MailPtr mail;
    int64_t shownMinute = 0;
};
