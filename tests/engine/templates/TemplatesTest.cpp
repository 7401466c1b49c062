/*
 * Builds components from JSON templates and checks their fields, links, actions and error
 * messages. A template is defined as text under a path and turned into a prototype outside the
 * scene, which Instantiate copies. Describe tells which fields and actions can be reached by name:
 * ids of child nodes fill the links, and a tile's call finds its action on the shop above it.
 * Faults in a template are logged instead of thrown, so the tests capture the log.
 */
#include "engine/files/Assets.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Calls.h"
#include "engine/templates/Fields.h"
#include "support/LogCapture.h"
#include "support/SceneTest.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

enum class Mood { Calm, Wild };
ENUM_NAMES(Mood, Calm, Wild);

struct SampleTile : Component {
    int price = 0;
    ActionCall on;

    void Describe(Fields& f) override { FIELDS(f, price, on); }
    void Click() { on.Invoke(GetObject()); }
};
COMPONENT(SampleTile);

struct SampleShop : Component {
    struct Row {
        Ref<SceneObject> icon;
        Color tint;
        void Describe(Fields& f) { FIELDS(f, icon, tint); }
    };

    Mood mood = Mood::Calm;
    Ref<SampleTile> featured;
    std::vector<Ref<SampleTile>> tiles;
    std::vector<Row> rows;
    TemplateRef<SampleTile> spare;
    // Left out of FIELDS, so templates cannot set it; it records in which order the actions ran.
    std::vector<int> bought;

    void Describe(Fields& f) override {
        FIELDS(f, mood, featured, tiles, rows, spare);
        ACTIONS(f, Buy, BuyTile, BuyLater);
    }
    void Buy(int slot) { bought.push_back(slot); }
    void BuyTile(Ref<SampleTile> tile) { bought.push_back(tile->price); }
    Routine BuyLater() {
        co_await NextFrame();
        bought.push_back(-1);
    }
};
COMPONENT(SampleShop);

namespace Market {
struct SampleStall : Component {
    // From here on the name means the field inside this struct, which FIELDS and COMPONENT must
    // cope with.
    Ref<SampleTile> SampleTile;

    void Describe(Fields& f) override { FIELDS(f, SampleTile); }
};
}  // namespace Market
COMPONENT(Market::SampleStall);

class TemplatesTest : public SceneTest {
protected:
    TemplatesTest() {
        Define("sample/tile", R"({"class": "SampleTile", "price": 5, "box": [80, 60]})");
        // rows[1] makes the list two long, and featured.price wins over the 3 in the child. The
        // children end up as featured, icon and two tiles, with $i being 0 and 1. The delimiter
        // json is needed because the text itself contains a closing bracket followed by a quote.
        Define("sample/shop", R"json({"class": "SampleShop", "mood": "Wild", "rows[1].tint": "#ff000080",
            "spare": {"use": "sample/tile", "price": 7}, "featured.price": 99, "children": [
              {"id": "featured", "use": "sample/tile", "price": 3, "on": "BuyTile($self)"},
              {"id": "rows[1].icon"},
              {"repeat": 2, "id": "tiles", "use": "sample/tile", "on": "Buy($i)"}]})json");
    }

    static void Define(std::string path, std::string text) {
        Templates::AddGenerator(std::move(path), [text] { return JsonDocument::Parse(text); });
    }
};

TEST_F(TemplatesTest, CopyHasTheFieldsAndItsLinksPointIntoIt) {
    // Made first, so that links pointing into the wrong copy would show.
    const auto other = Instantiate<SampleShop>("sample/shop");
    const auto shop = Instantiate<SampleShop>("sample/shop");
    SceneObject& object = shop->GetObject();
    EXPECT_EQ(object.GetName(), "shop");
    EXPECT_EQ(shop->mood, Mood::Wild);
    EXPECT_EQ(shop->featured->price, 99);
    EXPECT_EQ(shop->featured->GetRect().GetSize(), Vec2(80, 60));
    EXPECT_EQ(shop->rows.at(1).icon, object.GetChildren()[1].get());
    EXPECT_EQ(shop->rows.at(1).tint, (Color{1, 0, 0, 128 / 255.f}));
    EXPECT_EQ(&shop->tiles.at(1)->GetObject(), object.GetChildren()[3].get());
    EXPECT_EQ(shop->spare.Instantiate(object)->price, 7);

    shop->featured = other->featured;
    EXPECT_EQ(Instantiate(*shop)->featured, other->featured) << "a link out of the tree stays as it is";
}

TEST_F(TemplatesTest, PrototypeIsOutsideTheSceneAndPassesChangesOn) {
    // Changes the shared prototype, so copies made later start with 6 instead of 5.
    Templates::Get("sample/tile").GetComponent<SampleTile>()->price = 6;
    EXPECT_FALSE(FindFirst<SampleTile>());
    EXPECT_EQ(Instantiate<SampleTile>("sample/tile")->price, 6);
}

TEST_F(TemplatesTest, ActionsAreReachedByName) {
    const auto shop = Instantiate<SampleShop>("sample/shop");
    shop->tiles[1]->Click();
    shop->featured->Click();
    EXPECT_TRUE(SendMessage(shop->GetObject(), "BuyLater"));
    BroadcastMessage("Buy", 4);
    RunFrames();
    // Tile 1 passes its index, featured its price. BuyLater is started before the broadcast of 4
    // but waits a frame, so its -1 comes last.
    EXPECT_THAT(shop->bought, ElementsAre(1, 99, 4, -1));

    LogCapture log;
    EXPECT_FALSE(CallByName(*shop, "Steal"));
    // A known action with an unfit argument is an error, an unknown name just a warning.
    CallByName(*shop, "Buy", std::string("no number"));
    EXPECT_THAT(log.warnings, ElementsAre(HasSubstr("Steal")));
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("needs an argument")));
}

TEST_F(TemplatesTest, ComponentMayStandInANamespaceAndNameAFieldLikeItsType) {
    Define("sample/stall", R"({"class": "Market::SampleStall",
        "children": [{"id": "SampleTile", "use": "sample/tile"}]})");
    EXPECT_EQ(Instantiate<Market::SampleStall>("sample/stall")->SampleTile->price, 5);
}

TEST_F(TemplatesTest, AFaultCostsOnlyItselfAndIsNamedWithTemplateNodeAndKey) {
    const std::pair<std::string, std::string> cases[] = {
        {R"({"name": "n", "class": "Nobody"})", "bad/n, class"},
        {R"({"name": "n", "class": "SampleTile", "prize": 1})", "bad/n, prize"},
        {R"({"name": "n", "class": "SampleTile", "price": "1"})", "bad/n, price: Expected a whole number"},
        {R"({"id": "featured"})", "bad/featured, id: It has no SampleTile"},
        {R"({"id": "nowhere"})", "bad/nowhere, id"},
        {R"({"name": "n", "use": "sample/bad"})", "uses itself"},
        {R"({"name": "n", "style": "unheard-of"})", "bad/n, style"},
    };
    for (const auto& [node, message] : cases) {
        // Behind the faulty node stands a sound one, which must come out whole; the log must hold
        // exactly one error per case.
        Define("sample/bad", R"({"class": "SampleShop", "children": [)" + node + R"(, {"use": "sample/tile"}]})");
        const LogCapture log;
        SceneObject& shop = Templates::Get("sample/bad");
        EXPECT_THAT(log.errors, ElementsAre(AllOf(HasSubstr("sample/bad"), HasSubstr(message))));
        EXPECT_EQ(shop.GetChildren()[1]->GetComponent<SampleTile>()->price, 5);
        // The next round defines the same path anew, so the prototype of this one has to go.
        Destroy(shop);
    }
}

TEST_F(TemplatesTest, WhatItsCodeCountsOnIsThereEvenIfAnotherTemplateIsMissing) {
    // While this hold lives, the file reads as JSON that breaks off.
    const Hold damage = Assets::Damage("templates/sample/torn.json", "{\"class\"");
    Define("sample/poor", R"({"class": "SampleShop", "children": [
        {"id": "featured", "use": "sample/torn", "price": 3, "box": [80, 60]}]})");
    const LogCapture log;
    // The link needs a SampleTile, so the node gets one although its template is broken, and its
    // own price 3 is applied.
    EXPECT_EQ(Instantiate<SampleShop>("sample/poor")->featured->price, 3);
    EXPECT_THAT(log.warnings, ElementsAre(HasSubstr("sample/torn.json"), HasSubstr("sample/poor")));

    Define("sample/bare", R"({"class": "SampleShop", "featured": "Tile", "children": [
        {"name": "Tile", "use": "sample/torn"}]})");
    EXPECT_EQ(Instantiate<SampleShop>("sample/bare")->featured->price, 0);
    // Even the broken template itself yields a shop with a tile, whose price stays at the default
    // 0.
    EXPECT_EQ(Instantiate<SampleShop>("sample/torn")->featured->price, 0);
}

}  // namespace
