/*
 * Runs badge widgets from JSON templates on a test screen and checks what a player would see of
 * them. Tests set a count or text on the spawner, let simulated time pass so that tweens settle,
 * then read the alpha and label of its children. Others check which tween is playing right after a
 * change, which of two badges carries the count, and how an image reacts to a global event.
 */
#include "core/events/GlobalEvent.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "support/PlayTest.h"
#include "ui/framework/menus/StackBubble.h"
#include "ui/framework/menus/UiBadgeImage.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

class BadgeTest : public PlayTest {
protected:
    /// What can be read once it is at rest; empty when it is hidden.
    std::string Read() {
        // A badge counts as shown at any alpha above 0, so one halfway through its pop down would
        // still read as visible without this wait.
        RunSeconds(0.3);
        const bool isShown = spawner->GetComponentInChildren<CanvasGroup>()->GetAlpha() > 0;
        return isShown ? spawner->GetComponentInChildren<Label>()->GetText() : "";
    }
    bool Plays(std::string_view tween) {
        return screen->FindByName(tween)->GetComponent<UITweenController>()->IsPlaying();
    }

    Ref<StackBubbleSpawner> spawner = Show(R"({"use": "ui/badge-spot"})")->GetComponent<StackBubbleSpawner>();
};

TEST_F(BadgeTest, ShowsCountsAndTexts) {
    // One spawner runs through all the cases, so each also tests the step from the one before: 0
    // must hide the badge that showed 2. A count of 6 is capped to " 5+" with a leading space, and
    // -1 gives "!".
    const std::pair<int, const char*> cases[] = {{2, "2"}, {0, ""}, {1, "1"}, {5, "5"}, {6, " 5+"}, {-1, "!"}};
    for (const auto& [count, text] : cases) {
        spawner->SetCount(count);
        EXPECT_EQ(Read(), text);
    }
    spawner->SetCountString("New");
    EXPECT_EQ(Read(), "New");
    spawner->SetCountString("0");
    EXPECT_EQ(Read(), "");
}

TEST_F(BadgeTest, MovesOnlyForAChangeAndEndsAsItWasLastTold) {
    RunFrames();
    EXPECT_FALSE(Plays("popDownTween"));
    spawner->SetCount(3);
    EXPECT_TRUE(Plays("popUpTween"));
    Read();
    spawner->SetCount(3);
    // Read() let the first pop finish, so nothing may be playing after the same 3 again. A 4 on a
    // visible badge attracts instead of popping up anew.
    EXPECT_FALSE(Plays("popAttractTween"));
    spawner->SetCount(4);
    EXPECT_TRUE(Plays("popAttractTween"));

    // No frame runs between the two calls, so the hiding begun for 0 must give way to the 2.
    spawner->SetCount(0);
    spawner->SetCount(2);
    EXPECT_EQ(Read(), "2");
}

TEST_F(BadgeTest, NewsMayHaveABadgeOfTheirOwn) {
    const auto both = Show(R"({"use": "ui/badge-spot", "newsTemplateName": "frontEnd_newsBadge"})");
    const auto isShown = [&](int index) {
        RunSeconds(0.3);
        return both->GetComponentsInChildren<CanvasGroup>().at(index)->GetAlpha() > 0;
    };
    both->GetComponent<StackBubbleSpawner>()->SetCount(StackBubbleController::attention);
    EXPECT_TRUE(!isShown(0) && isShown(1));
    both->GetComponent<StackBubbleSpawner>()->SetCount(2);
    EXPECT_TRUE(isShown(0) && !isShown(1));
}

TEST_F(BadgeTest, ACompendiumBadgeFollowsItsTab) {
    struct Compendium : Component, ICompendiumBadges {
        BadgeTabType news = BadgeTabType::Friends;
        bool HasBadge(BadgeTabType type) const override { return type == news; }
    };
    const Ref<Compendium> compendium = screen->AddComponent<Compendium>();
    const auto image = Show(R"({"class": "UiBadgeImage", "badgeType": "Quests", "image": ""})")->GetComponent<Image>();
    RunFrames();
    EXPECT_FALSE(image->IsEnabled());
    compendium->news = BadgeTabType::Quests;
    // No frame runs between the event and the check, so the image has to ask for its badge within
    // the call.
    GlobalEvent::Invoke("CHECK_BADGES");
    EXPECT_TRUE(image->IsEnabled());
}

}  // namespace
