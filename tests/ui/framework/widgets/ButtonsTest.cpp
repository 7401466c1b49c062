#include "engine/canvas/Image.h"
#include "engine/input/InputModule.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/text/TextLanguage.h"
#include "support/PlayTest.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/framework/widgets/QelButton.h"
#include "ui/framework/widgets/UIButtonArtSpawner.h"
#include "ui/framework/widgets/UIButtonScale.h"
#include "ui/framework/widgets/UISpawnVFXOnClick.h"

// Writes down the letters passed to Note, so that the order and number of gestures can be compared
// as one string.
class GestureLog : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        // Makes Note callable by name, as the "Note(T)" entries in the button's JSON do.
        ACTIONS(f, Note);
    }
    void Note(std::string letter) { text += letter; }

    std::string text;
};
COMPONENT(GestureLog);

// Answers with a path made from the id: "coin" gives "currency/coin", the sprite the icon test
// waits for.
class TestCurrencies : public Component, public ICurrencyIcons {
public:
    std::string GetIconTexture(std::string_view id) const override { return fmt::format("currency/{}", id); }
};
COMPONENT(TestCurrencies);

// Puts the effect under its own object and ignores the second argument, so the path of the new
// object tells who spawned it.
class TestEffectCanvas : public Component, public IEffectCanvas {
public:
    Ref<SceneObject> SpawnVFX(SceneObject& effect, Ref<SceneObject>) override {
        return Instantiate(effect, GetObject());
    }
};
COMPONENT(TestEffectCanvas);

namespace {

class ButtonsTest : public PlayTest {
protected:
    /// It notes T for a tap, D for a double tap, H for a hold and R for a refusal.
    Ref<SceneObject> ShowGestureButton(std::string_view keys) {
        // The json delimiter is needed because "Note(T)" contains a bracket followed by a quote,
        // which would end a plain raw string.
        return Show(fmt::format(R"json({{"name": "b", "image": "", "box": 200, "components": ["GestureLog"], {},
            "on": "Note(T)", "onDoubleTap": "Note(D)", "onHold": "Note(H)", "onRefused": "Note(R)"}})json",
                                keys));
    }

    template <class T>
    static Ref<T> Get(std::string_view name) {
        // Searches from the root of the world, so objects outside the screen are found too.
        return World::GetRoot().FindByName(name)->GetComponent<T>();
    }
};

TEST_F(ButtonsTest, TellsGesturesApartEvenWhileTheGameIsPaused) {
    // Gesture times must run on while the game's time stands still, or none of the waits below
    // would count.
    const Hold pause = World::GetClock().HoldTimeScale(0);
    const char* plain = R"("class": "QelButton")";
    const char* repeating = R"("class": "QelButton", "repeatHoldTimeRange": 0.2)";
    // A lone tap is still undecided after 0.15 seconds, as a second may follow, and is a T by 0.3.
    // The press moved away after 0.2 seconds counts for nothing, and its time is not added to the
    // 0.4 of the next, which stays a tap. Repeating every 0.2 seconds, three holds fit into one
    // second and the release adds a T. A tap followed by a hold inside the double tap range gives
    // only the H. Without double taps there is nothing to wait for. A drag of 19 still taps, one
    // of 25 does not.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {plain, "tap b \n wait 0.15", ""},
        {plain, "tap b \n wait 0.3", "T"},
        {plain, "tap b \n tap b \n wait 1", "D"},
        {plain, "tap b \n wait 0.15 \n hold b 0.2 \n wait 1", "TT"},
        {plain, "hold b 1.2 \n wait 1", "H"},
        {plain, "press b \n wait 0.2 \n move by 300 0 in 0.1 \n release \n hold b 0.4 \n wait 1", "T"},
        {repeating, "hold b 1 \n wait 1", "HHHT"},
        {R"("class": "QelButton", "doubleTapTimeRange": 1)", "tap b \n hold b 0.6 \n wait 2", "H"},
        {R"("class": "QelButton", "allowDoubleTap": false)", "tap b \n tap b", "TT"},
        {R"("class": "QelButton", "allowHold": false)", "hold b 1 \n wait 1", "T"},
        {R"("class": "QelButton", "repeatHoldTimeRange": 0.1, "interactable": false)", "hold b 1 \n wait 1", "R"},
        {R"("class": "MB_QelButton")", "drag b by 25 0 in 0.1 \n wait 1", ""},
        {R"("class": "MB_QelButton")", "drag b by 19 0 in 0.1 \n wait 1", "T"},
    };
    for (const auto& [keys, script, expected] : cases) {
        const Ref<SceneObject> button = ShowGestureButton(keys);
        Play(script);
        EXPECT_EQ(button->GetComponent<GestureLog>()->text, expected) << keys << '\n' << script;
        // The next case shows another button named "b", so this one has to go first.
        Destroy(button);
    }
}

TEST_F(ButtonsTest, APressThatMeetsTheClosedGateNeverBecomesAHold) {
    const Ref<SceneObject> button = ShowGestureButton(R"("class": "QelButton")");
    Play("press b");
    // The gate closes while the finger is down. The wait of a second is longer than a hold takes,
    // so a press left running would write an H; a T or R would show as well.
    GetInputModule().isBlocked = [] { return true; };
    Play("release \n wait 1");
    EXPECT_EQ(button->GetComponent<GestureLog>()->text, "");
}

TEST_F(ButtonsTest, APressScalesFromTheRestScalesAndAlwaysGivesThemBack) {
    const auto scaler = Show(R"({"name": "b", "button": true, "box": 200, "scale": 2, "class": "UIButtonScale"})")
                            ->GetComponent<UIButtonScale>();
    Transform& poster = Show(R"({"scale": 3})")->GetTransform();
    // Compares the button's own scale first and the poster's second; their rest scales are 2 and
    // 3.
    const auto expectScales = [&](float own, float other) {
        EXPECT_FLOAT_EQ(scaler->GetTransform().GetLocalScale().x, own);
        EXPECT_FLOAT_EQ(poster.GetLocalScale().x, other);
    };
    Play("press b \n wait 0.12");
    // Pressed means nine tenths of the rest scale: 2 * 0.9 = 1.8. The poster is not yet known to
    // the scaler.
    expectScales(1.8f, 3);
    // Objects added during a press shrink at once, 3 * 0.9 = 2.7, and a null in the list is passed
    // over.
    scaler->SetAdditionalScaleObjects({nullptr, poster});
    expectScales(1.8f, 2.7f);
    Play("release \n wait 0.12");
    expectScales(2, 3);

    Play("press b \n wait 0.12");
    // Disabling in the middle of a press gives both rest scales back without waiting for a release
    // or a frame.
    scaler->SetEnabled(false);
    expectScales(2, 3);
    scaler->SetEnabled(true);
    Get<Button>("b")->SetInteractable(false);
    // The release ends the press from before; the new one meets a button that takes no input and
    // must not scale.
    Play("release \n press b \n wait 0.12");
    expectScales(2, 3);
}

TEST_F(ButtonsTest, ColoursFollowTheButtonAndTheGroupAroundIt) {
    const Ref<SceneObject> group = Show(R"({"groupAlpha": 1, "interactable": false, "children": [
        {"name": "b", "button": true, "image": "", "components": [{"class": "ButtonColorController", "button": ".",
         "graphics": ["."], "normalColor": "#fff", "disabledColor": "#000"}]}]})");
    const Ref<Image> image = Get<Image>("b");
    // The button itself is not switched off, the group around it is, and the first colour is there
    // without a fade.
    EXPECT_EQ(image->GetColor(), Color::Black());
    group->GetComponent<CanvasGroup>()->SetInteractable(true);
    RunFrames(6);
    // Part of the way from black to white; a jump would already show 1 here.
    EXPECT_NEAR(image->GetColor().r, 0.707f, 0.1f);
    RunSeconds(0.15);
    EXPECT_EQ(image->GetColor(), Color::White());
}

TEST_F(ButtonsTest, AnEffectComesWithAClickOrWithTweensAndPrefersTheEffectCanvas) {
    Show(R"({"name": "b", "button": true, "box": 100, "on": "OnClick", "components": ["UITweenController",
        {"class": "UISpawnVFXOnClick", "vfxTemplate": {"name": "spark"}, "spawnPoint": ".", "playsWith": "."}]})");
    // With no effect canvas in the world, the spark appears under its spawn point, the button
    // itself.
    Play("tap b \n expect exists b/spark");
    Show(R"({"name": "effects", "class": "TestEffectCanvas"})");
    // Playing the tweens is enough to spawn the effect, without a tap, and now that a canvas
    // exists the spark goes there.
    Get<UITweenController>("b")->Play();
    Play("expect exists effects/spark");
}

TEST_F(ButtonsTest, APurchaseButtonShowsWhatItWasToldBeforeItExisted) {
    // Gives "Heal" for any key, so seeing that word proves the name went through the language.
    WorldService<TextLanguage>().Set("en", [](const std::string&) { return "Heal"; });
    // The setters are called on the template itself, before the copy is made, and the copy has to
    // show what they were told.
    const auto prototype = Templates::Get("ui/purchase-button").GetComponent<UIButtonArtSpawner>();
    prototype->UpdateButtonName("!!HEAL");
    prototype->UpdateButtonPriceText("50");
    prototype->UpdateButtonPriceIcon(Sprite::Load("currency/coin"));
    prototype->UpdateButtonBackground(UIButtonAction::Positive);
    const auto spawner = Instantiate(*prototype, screen);
    Play("expect text buttonName Heal \n expect text purchaseCost 50 \n expect exists purchaseIcon");
    EXPECT_EQ(Get<Image>("PlateMetal")->GetSprite()->GetName(), "shapes/plate-green");

    spawner->UpdateButtonBackground(static_cast<UIButtonAction>(9));
    // An action cast from a bare 9 gets the paper plate, and the price takes the colour of the
    // caption.
    EXPECT_EQ(Get<Image>("PlateMetal")->GetSprite()->GetName(), "shapes/plate-paper");
    EXPECT_EQ(Get<Label>("purchaseCost")->GetColor(), Get<Label>("Caption")->GetColor());
}

TEST_F(ButtonsTest, ACurrencyIconStillOnItsWayGivesWayToALaterChoice) {
    Show(R"({"class": "TestCurrencies"})");
    const auto spawner =
        Show(R"({"use": "ui/purchase-button", "currencyId": "coin"})")->GetComponent<UIButtonArtSpawner>();
    const Ref<Image> icon = Get<Image>("purchaseIcon");
    // The icon arrives some frames later; going on without it would make the rest of the test
    // pointless, hence the assert.
    ASSERT_TRUE(RunUntil([&] { return icon->GetSprite() == Sprite::Load("currency/coin"); }));

    // The id is known at once, while its picture may still be on the way.
    spawner->UpdateButtonPriceIconByCurrencyData("diamond");
    EXPECT_EQ(spawner->GetCurrencyId(), "diamond");
    spawner->UpdateButtonPriceIconByCurrencyData("");
    // The empty choice came last. The second of waiting gives the diamond time to arrive, and it
    // must not bring the icon back.
    Play("wait 1 \n expect gone purchaseIcon");
}

TEST_F(ButtonsTest, ADisabledActionButtonDimsAndHidesWhatInvitesATap) {
    Show(R"({"children": [{"name": "glow"},
        {"name": "b", "use": "ui/action-button", "buttonNameText": "Go", "interactiveObjects": ["glow"]}]})");
    // The glow is a sibling of the button, tied to it only by the name in interactiveObjects.
    Get<UIButtonArtSpawner>("b")->UpdateButtonInteractivity(false);
    Play("expect gone glow \n expect value b interactable false \n expect text b Go");
    // Only the alpha of the tint is lowered, and enabling the button has to bring it back to
    // exactly 1.
    EXPECT_EQ(Get<Label>("Caption")->GetTint().a, 0.75f);
    Get<UIButtonArtSpawner>("b")->UpdateButtonInteractivity(true);
    Play("expect exists glow");
    EXPECT_EQ(Get<Label>("Caption")->GetTint().a, 1);
}

}  // namespace
