#include "net/features/GameFeature.h"

#include "app/session/SessionManager.h"
#include "core/tables/DataManager.h"
#include "engine/scene/ComponentClass.h"
#include "net/features/GameFeatureServerController.h"
#include "support/LaunchTest.h"
#include "support/LogCapture.h"

namespace {

using testing::ElementsAre;

/// The features below are off for every other test.
bool areFeaturesOn = false;
std::vector<std::string> steps;

class CapeTable : public DataManager<CapeTable, DummyData> {
public:
    CapeTable() : DataManager("db_Tips.json") {}
};

struct CapeFeature : GameFeature {
    static bool IsFeatureActive() { return areFeaturesOn; }
    std::string_view GetFeatureId() const override { return "capes"; }
    Tables::List GetDataManagers() const override { return {&CapeTable::Instance()}; }
    std::vector<LoadStep> GetServerLoadSteps() override {
        return {[](Completion done) {
            steps.emplace_back("capes");
            steps.size() < 3 ? done.Fail() : done.Done();
        }};
    }
};
GAME_FEATURE(CapeFeature);

struct MaskFeature : GameFeature {
    static bool IsFeatureActive() { return areFeaturesOn; }
    std::string_view GetFeatureId() const override { return "masks"; }
    int LoadingPriority() const override { return 5; }
    std::vector<LoadStep> GetServerLoadSteps() override {
        return {[](Completion done) {
            steps.emplace_back("masks");
            done.Done();
        }};
    }
};
GAME_FEATURE(MaskFeature);

struct CapeSewnMessage {
    static constexpr MessageType type = "capes/sewn";
    int length = 0;

    void Describe(WireFields& f) { f("length", length); }
};

struct CapeController : GameFeatureServerController {
    explicit CapeController(const GameFeature& feature) : GameFeatureServerController(feature) {
        AddMessageHandler(&CapeController::OnSewn);
        AddMessageHandler(&CapeController::OnSewn);
    }
    void OnSewn(const CapeSewnMessage& message) { lengths.push_back(message.length); }

    std::vector<int> lengths;
};

class GameFeatureTest : public LaunchTest {
protected:
    GameFeatureTest() {
        areFeaturesOn = true;
        steps.clear();
    }
    ~GameFeatureTest() override { areFeaturesOn = false; }
};

TEST_F(GameFeatureTest, TheStartUpLoadsTheirTablesAndRunsTheirStepsByPriorityUntilTheySucceed) {
    const LogCapture log;
    Launch();
    Play("wait reachable text:Retry");
    EXPECT_THAT(steps, ElementsAre("masks", "capes"));
    EXPECT_FALSE(SessionManager::IsReady());

    Play("tap text:Retry");
    AwaitArrival();
    EXPECT_THAT(steps, ElementsAre("masks", "capes", "capes"));
    EXPECT_GT(CapeTable::Instance().GetDataCount(), 0);
    EXPECT_THAT(log.errors, testing::IsEmpty());
}

TEST_F(GameFeatureTest, AControllerHearsEachGoodMessageOnceAndKnowsOfARefusal) {
    const LogCapture log;
    GameFeatureManager::Instance()->Initialize();
    const CapeController controller(*GameFeatureManager::Find<CapeFeature>());

    YKMultiplayer::Instance()->UpdateMessagesHandler(R"(["capes/sewn", 0, 3])");
    EXPECT_FALSE(controller.CheckMessageResponseError(CapeSewnMessage::type));
    YKMultiplayer::Instance()->UpdateMessagesHandler(R"(["capes/sewn", -3, 4])");
    EXPECT_TRUE(controller.CheckMessageResponseError(CapeSewnMessage::type));
    EXPECT_THAT(controller.lengths, ElementsAre(3));
}

}  // namespace
