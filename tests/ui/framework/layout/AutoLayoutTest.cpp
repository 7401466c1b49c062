/*
 * Checks the layout that is made from nothing but the fields and actions a component describes.
 * ShopScreen has fields of many kinds and writes its clicks into a list, so a test can tap a
 * widget and see which action it reached. It is opened through UIManager by its registered name,
 * or built from JSON that places some parts by hand. Gaps then tells what was left empty.
 */
#include "ui/framework/layout/AutoLayout.h"

#include "engine/canvas/Image.h"
#include "engine/files/Assets.h"
#include "engine/rendering/Camera.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/ScrollView.h"
#include "support/PlayTest.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/layout/FieldNodes.h"
#include "ui/framework/layout/Gaps.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// A component within a component: the layout has to go on into its fields and fill price as well.
struct PricePanel : Component {
    Ref<Label> price;

    void Describe(Fields& f) override { FIELDS(f, price); }
};

// The field names are test data, because the layout groups by them. offerTimeText and offerIcon
// are expected inside offerRoot, and buyText inside buttonBuyObject, while bodyText stays outside.
// Renaming a field can change what the tests find.
struct ShopScreen : UIScreen {
    Ref<Label> titleText, bodyText, offerTimeText, buyText, footnote;
    Ref<Image> offerIcon;
    Ref<SceneObject> offerRoot, buttonBuyObject;
    std::vector<Ref<Button>> slotButtons;
    std::array<Ref<SceneObject>, 5> marks;
    Ref<PricePanel> panel;
    Ref<ScrollView> stock;
    Ref<UITweenController> shake;
    Ref<Transform> spawnPoint;
    Ref<Camera> uiCamera;
    TemplateRef<> glow;
    std::vector<SpritePtr> icons;
    std::vector<std::string> heard;

    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, titleText, bodyText, offerTimeText, buyText, footnote, offerIcon, offerRoot, buttonBuyObject);
        FIELDS(f, slotButtons, marks, panel, stock, shake, spawnPoint, uiCamera, glow, icons);
        ACTIONS(f, OnClickHelp, OnClickBuy, OnClickSlot, OnStockChanged);
    }
    void OnClickHelp() { heard.push_back("help"); }
    void OnClickBuy() { heard.push_back("buy"); }
    void OnClickSlot(int index) { heard.push_back(fmt::format("slot {}", index)); }
    // This action is no click, so it must neither get a button nor be listed as a gap.
    void OnStockChanged() {}
};
// The footnote is expected to stay null without counting as a gap.
MAY_BE_LEFT_OUT(ShopScreen, footnote);

// Holds a component of its own class, so laying it out would never come to an end. Generate has to
// refuse it.
struct Snake : Component {
    Ref<Snake> tail;

    void Describe(Fields& f) override { FIELDS(f, tail); }
};

}  // namespace

// The registry test also finds this line by reading the sources as text. It has to start in the
// first column with the name right after the bracket, or test_shop would count as a screen without
// a source line.
SCREEN("test_shop", ShopScreen);

namespace {

class AutoLayoutTest : public PlayTest {
protected:
    // The services bring the UIManager that OpenShop asks for.
    AutoLayoutTest() { Build(R"({"use": "ui/services"})"); }

    static Ref<ShopScreen> OpenShop() {
        UIManager::Instance()->QueuePush("test_shop");
        // The push is only queued, so the screen exists after some time has run and not right
        // after the call.
        RunSeconds(0.5);
        return UIManager::Instance()->GetScreen<ShopScreen>();
    }

    static std::vector<std::string> ListGaps(Component& component) {
        std::vector<std::string> names;
        for (const Gap& gap : Gaps::FindFields(component)) names.push_back(gap.path);
        for (const Action& action : Gaps::FindActions(component)) {
            if (Gaps::IsClick(action)) names.emplace_back(action.name);
        }
        return names;
    }

    static Vec2 GetPlace(SceneObject& object) { return object.GetTransform().GetPosition(); }
};

TEST(StemTest, NamesOfOneThingMeet) {
    // The spellings differ in prefix, suffix, plural, case and underscores, and all come down to
    // the same stem.
    for (const char* name : {"OnClickBuyPack", "mButtonBuyPack", "buyPackObject", "BuyPacks", "m_buy_pack_root"}) {
        EXPECT_TRUE(Stem(name) == Stem("buyPack")) << name;
    }
    EXPECT_FALSE(Stem("buy") == Stem("buyPack"));
    EXPECT_EQ(Stem("SSPreview5Button").ToCaption(), "Ss preview 5");
    // Here the word that is otherwise dropped is the whole name, so it has to stay or the caption
    // would be empty.
    EXPECT_EQ(Stem("button").ToCaption(), "Button");
}

TEST_F(AutoLayoutTest, ActionsGoToTheirStemOrGetAPlate) {
    const Ref<ShopScreen> shop = OpenShop();
    // OnClickBuy and OnClickSlot go to the fields that share their stem. OnClickHelp has no such
    // field and gets a plate of its own. Captions count from 1 and indices from 0, so "Slot 3" is
    // heard as "slot 2".
    Play("tap buttonBuyObject \n tap \"text:Slot 3\" \n tap text:Help \n expect gone OnStockChanged");
    EXPECT_THAT(shop->heard, ElementsAre("buy", "slot 2", "help"));

    // Collects the buttons that wear the gold plate, to show that one alone stands out.
    std::vector<std::string> goldPlates;
    for (const Ref<Image> image : shop->GetObject().GetComponentsInChildren<Image>()) {
        if (image->GetSprite() != Sprite::Load("shapes/plate-gold")) continue;
        goldPlates.push_back(image->GetComponentInParents<Button>()->GetObject().GetName());
    }
    EXPECT_THAT(goldPlates, ElementsAre("buttonBuyObject"));

    Play("tap Back \n wait gone test_shop");
}

TEST_F(AutoLayoutTest, EveryKindOfFieldIsFilled) {
    // The camera has to be there before the shop opens, since the layout takes uiCamera from the
    // scene and does not make one.
    const Ref<SceneObject> camera = Build(R"({"components": ["Camera", "FrontEndCameraController"]})");
    const Ref<ShopScreen> shop = OpenShop();
    EXPECT_THAT(ListGaps(*shop), IsEmpty());
    EXPECT_THAT(shop->hideFocusRoots, IsEmpty());
    EXPECT_FALSE(shop->footnote);
    EXPECT_EQ(shop->slotButtons.size(), 3u);
    EXPECT_EQ(shop->titleText->GetText(), "Shop");
    EXPECT_EQ(shop->buyText->GetText(), "Buy");
    EXPECT_TRUE(shop->buyText->GetObject().IsInside(*shop->buttonBuyObject));
    EXPECT_TRUE(shop->offerTimeText->GetObject().IsInside(*shop->offerRoot));
    EXPECT_TRUE(shop->offerIcon->GetObject().IsInside(*shop->offerRoot));
    EXPECT_FALSE(shop->bodyText->GetObject().IsInside(*shop->offerRoot));
    EXPECT_TRUE(shop->panel->price);
    EXPECT_EQ(shop->uiCamera, camera->GetComponent<Camera>());
    EXPECT_NE(shop->icons.at(0), shop->icons.at(1));
    EXPECT_TRUE(shop->glow.Instantiate(shop->spawnPoint->GetObject()));

    shop->shake->Play();
    EXPECT_TRUE(shop->shake->IsPlaying());
    // The made tween must not lock input while it plays.
    EXPECT_FALSE(InputLock::IsLocked());
    EXPECT_TRUE(RunUntil([&] { return !shop->shake->IsPlaying(); }, 0.2));
}

TEST_F(AutoLayoutTest, WhatIsEmptyOrSwitchedOffTakesNoRoom) {
    const Ref<ShopScreen> shop = OpenShop();
    // Makes the change, gives the layout three frames and returns the height of the column. The
    // changes add up from call to call, so the order of the checks matters.
    const auto measureAfter = [&](const std::function<void()>& change) {
        change();
        RunFrames(3);
        return shop->GetObject().FindByName("Column")->GetRect().GetSize().y;
    };
    const float empty = measureAfter([] {});
    const float withText = measureAfter([&] { shop->bodyText->SetText("Fresh capes"); });
    EXPECT_GT(withText, empty);
    EXPECT_GT(measureAfter([&] { shop->offerIcon->SetSprite(Sprite::Load("gems/red")); }), withText + 60);
    // Undoing the changes one by one has to give back exactly the earlier heights, so a hidden or
    // empty part leaves no spacing behind.
    EXPECT_EQ(measureAfter([&] { shop->offerRoot->SetActive(false); }), withText);
    EXPECT_EQ(measureAfter([&] { shop->bodyText->SetText(""); }), empty);

    // A hundred line breaks make the text far taller than the screen. The list must still keep its
    // room and the buy button must stay within reach.
    measureAfter([&] { shop->bodyText->SetText(std::string(100, '\n') + "The small print"); });
    EXPECT_GE(shop->stock->GetRect().GetSize().y, 300) << "A long text must leave room for the list";
    Play("tap buttonBuyObject");

    // With the slots and the help plate gone, the buy button is alone in its row and has to move
    // to the middle.
    for (const Ref<Button> slot : shop->slotButtons) slot->GetObject().SetActive(false);
    measureAfter([&] { shop->GetObject().FindByName("OnClickHelp")->SetActive(false); });
    EXPECT_NEAR(GetPlace(*shop->buttonBuyObject).x, 0, 0.01f);
}

TEST_F(AutoLayoutTest, TheWordAutoPlacesOnlyWhatAFileLeftOut) {
    // The doubled braces are for fmt and come out single. The one plain pair at the end is the gap
    // that is filled with an empty node first and with the word auto after that.
    constexpr std::string_view file = R"json({{"class": "ShopScreen", "anchor": "fill", "col": [
        {{"id": "bodyText", "label": "By hand"}}, {{"id": "slotButtons", "button": "Only", "on": "OnClickSlot(7)"}}, {}]}})json";
    const Ref<ShopScreen> bare = Show(fmt::format(file, "{}"))->GetComponent<ShopScreen>();
    EXPECT_THAT(ListGaps(*bare), testing::IsSupersetOf({"titleText", "marks", "glow", "icons", "OnClickBuy"}));
    // Both shops contain a button "Only", so the first has to go before the second is tapped.
    Destroy(bare->GetObject());

    const Ref<ShopScreen> shop = Show(fmt::format(file, R"({"auto": "rest"})"))->GetComponent<ShopScreen>();
    EXPECT_THAT(ListGaps(*shop), ElementsAre("uiCamera"));
    EXPECT_EQ(shop->bodyText->GetText(), "By hand");
    // The button placed by hand counts as the whole list. Nothing is added to reach the three that
    // a full layout makes, and its own argument, 7, is what the action gets.
    EXPECT_EQ(shop->slotButtons.size(), 1u);
    Play("tap text:Only \n tap buttonBuyObject \n expect gone OnClickSlot");
    EXPECT_THAT(shop->heard, ElementsAre("slot 7", "buy"));
}

TEST_F(AutoLayoutTest, AFileCanStartFromTheAutomaticLayout) {
    // The generated layout is used like a template file, and its parts can be overridden by their
    // field names.
    const Ref<ShopScreen> shop =
        Build(R"({"use": "auto/test_shop", "bodyText.text": "Sale"})")->GetComponent<ShopScreen>();
    EXPECT_EQ(shop->bodyText->GetText(), "Sale");
}

TEST_F(AutoLayoutTest, WhatCannotBeLaidOutIsRefused) {
    const auto throwsWith = [](const char* text) { return testing::ThrowsMessage<std::exception>(HasSubstr(text)); };
    EXPECT_THAT([] { AutoLayout::Write("nowhere"); }, throwsWith("nowhere"));
    EXPECT_THAT([] { AutoLayout::Generate(ComponentClass::Of<Snake>()); }, throwsWith("hold itself"));
    // Here no registered screen surrounds the word auto, so there are no fields to lay out. The
    // message has to point to the SCREEN line.
    EXPECT_THAT([] { Build(R"({"auto": "rest"})"); }, throwsWith("SCREEN line"));
}

TEST_F(AutoLayoutTest, EveryRowOfTheListMakesWhatItIsFor) {
    const JsonDocument rows = Assets::ReadJson("auto-layout.json");
    for (const JsonView row : rows.GetRoot().GetElements()) {
        const std::string_view className = row["for"].AsText();
        SCOPED_TRACE(className);
        // A row without a "when" is tried with the neutral name "thing". If no node is found,
        // value() throws and the test fails.
        FieldNode node = FindFieldNode(className, Stem(row["when"].AsText("thing"))).value();
        // A plate that does not use another template gets the button key here, so that the node
        // makes a button when shown by itself.
        if (node.zone == Zone::Plate && !node.json.contains("use")) node.json["button"] = "";
        const Ref<SceneObject> made = Show(fmt::format(R"({{"name": "Room", "col": [{}]}})", WriteJson(node.json)));
        const ComponentClass* wanted = ComponentClass::Find(className);
        // For a name that is no component class, and for Image, it is enough that the node could
        // be shown.
        if (!wanted || wanted == &ComponentClass::Of<Image>()) continue;
        // The made node is the first child of Room. The class has to be the very same one, so a
        // derived component would not do.
        EXPECT_TRUE(std::ranges::any_of(made->GetChildren()[0]->GetAllComponents(),
                                        [&](const auto& component) { return &component->GetClass() == wanted; }));
    }
}

}  // namespace
