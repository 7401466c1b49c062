/*
 * Taps the plates and tabs of home and checks which screen each leads to, now that empty pages
 * exist for them. Tap returns to home, taps and names the top screen, while LaterFeatures answers
 * home's question about the player's faction.
 */
#include "engine/templates/Fields.h"
#include "frontend/home/LaterScreenList.h"
#include "frontend/navigation/FrontEndTest.h"
#include "social/factions/IFactions.h"

namespace {

struct LaterScreen : UIScreen {};
COMPONENT(LaterScreen);

struct LaterFeatures : Component, IFactions {
    std::string GetPlayerAllianceName() const override { return faction; }

    // Empty means that the player is in no faction.
    std::string faction;
};

/// The home screen in a build that has the screens behind its plates.
class LaterScreensTest : LaterScreenList, public FrontEndTest {
protected:
    /// Taps the thing at home, and returns the screen that it leads to.
    std::string Tap(std::string_view thing) {
        // The previous tap may have left another screen open, so each one starts from the home
        // tab.
        Play(fmt::format("tap HomeTab \n wait 1 \n tap {} \n wait 1", thing));
        return UIManager::Instance()->TopScreen()->GetTemplateShortName();
    }

    static ScreenInfo GetParameters() { return UIManager::Instance()->TopScreen()->GetInfoParam(); }

    Ref<LaterFeatures> features = screen->AddComponent<LaterFeatures>();
};

TEST_F(LaterScreensTest, APlateIsThereOnceItsScreenIs) {
    account.currentLevel = 3;
    Build(R"({"components": ["StoreEntrance"]})");
    OpenHome();
    Play("expect exists Missions \n expect exists Coins/Plus");
    EXPECT_EQ(Tap("Chat"), "frontEnd_chat");
    EXPECT_EQ(Tap("Offer"), "frontEnd_store");
    EXPECT_EQ(GetParameters().Get<int>("tab"), 4);
}

TEST_F(LaterScreensTest, TheFactionTabNeedsANameAndKnowsWhetherThePlayerIsInOne) {
    account.currentLevel = 7;
    account.MultiplayerPlayerName.clear();
    OpenHome();
    EXPECT_EQ(Tap("FactionTab"), "frontend_playernameprompt");
    // The name prompt would otherwise still lie over the tabs at the next tap.
    UIManager::Instance()->TopScreen()->CloseScreen();
    account.MultiplayerPlayerName = "Comet Fan";
    EXPECT_EQ(Tap("FactionTab"), "frontEnd_allianceNoAlliance");
    Play("expect exists FactionTab/chosenLook");
    // The faction changes while home is open, so the tab has to ask at the tap and not keep an
    // earlier answer.
    features->faction = "The Ushers";
    EXPECT_EQ(Tap("FactionTab"), "frontEnd_allianceMain");
}

}  // namespace
