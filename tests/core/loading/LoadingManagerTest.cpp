/*
 * Runs complete loads of a few small tables through a LoadingManager component and checks the
 * order of events, the outcome and the error text. Tables and signal handlers append to one shared
 * list, so a single comparison covers the order across both. The handler for the gates signal also
 * sets the flag that Arenas reads in IsWanted, so what the second stage loads depends on the
 * first. The tables are singletons made on first use, and the fixture destroys them after each
 * test.
 */
#include "core/loading/LoadingManager.h"

#include "core/language/Language.h"
#include "core/params/MiscParams.h"
#include "core/tables/ContentFolder.h"
#include "support/LogCapture.h"
#include "support/SceneTest.h"
#include "support/TextTables.h"

using testing::ElementsAre;

namespace {

std::vector<std::string> steps;
// Must be off again before the next test, or Arenas would be wanted before the gates are in.
bool gateIsOn = false;

template <class Manager>
struct NotedTable : DataManager<Manager, DummyData> {
    explicit NotedTable(std::string fileName, TableOptions options = {})
        : DataManager<Manager, DummyData>(std::move(fileName), options) {}
    void PostLoad() override { steps.push_back(this->GetName()); }

    /// The fixture ends it. Otherwise, later tests would find it among the game's tables.
    static inline std::unique_ptr<Manager> table;
    static Manager& Instance() {
        if (!table) table = std::make_unique<Manager>();
        return *table;
    }
};

struct Gates : NotedTable<Gates> {
    Gates() : NotedTable("db_Gates.json", {.stage = TableStage::FeatureGates}) {}
};
struct Ropes : NotedTable<Ropes> {
    Ropes() : NotedTable("db_Ropes.json", {.required = true}) {}
};
struct Arenas : NotedTable<Arenas> {
    Arenas() : NotedTable("db_Arenas.json") { AddDependency(Ropes::Instance()); }
    bool IsWanted() const override { return gateIsOn; }
};
// Reads Ropes without declaring the dependency. Its PostLoad replaces the one that notes the name,
// so Awards leaves no step of its own.
struct Awards : NotedTable<Awards> {
    Awards() : NotedTable("db_Awards.json") {}
    void PostLoad() override { Ropes::Instance().GetData("top", AllowNull); }
};

// The list holds functions, not tables, so naming a manager here does not itself build it.
template <class... Managers>
Hold RegisterOnly() {
    return Tables::HoldRegistered({[]() -> DataManagerCore& { return Managers::Instance(); }...});
}

class LoadingManagerTest : public SceneTest, public Object {
protected:
    LoadingManagerTest() {
        steps.clear();
        Language::SwitchLanguage(LanguageCode::EN);
        loader->featureGatesLoaded.Connect(this, [] {
            steps.push_back("gates are in");
            gateIsOn = true;
        });
        loader->dataFailed.Connect(this, [](const DataError& error) {
            steps.push_back(fmt::format("{}|{}|{}", error.title, error.body, error.button));
        });
    }
    // Arenas goes before Ropes, so it does not outlive the table it depends on.
    ~LoadingManagerTest() override {
        gateIsOn = false;
        Gates::table.reset();
        Arenas::table.reset();
        Awards::table.reset();
        Ropes::table.reset();
    }

    Completion NoteOutcome() {
        return Completion(this, [this](Outcome how) { outcome = how; });
    }
    bool RunToOutcome() {
        return RunUntil([this] { return outcome.has_value(); });
    }

    // Ropes is not listed. It gets loaded as a dependency of Arenas, ahead of it.
    Hold registered = RegisterOnly<Arenas, Gates>();
    std::shared_ptr<TextTables> source = std::make_shared<TextTables>(
        TextTables::Files{{"db_Gates.json", "[]"}, {"db_Ropes.json", "[]"}, {"db_Arenas.json", "[]"}});
    Ref<LoadingManager> loader = SceneObject::Create("Loader")->AddComponent<LoadingManager>();
    std::optional<Outcome> outcome;
};

TEST_F(LoadingManagerTest, LoadsGatesThenWhatTheyAllowInALaterFrame) {
    loader->LoadAll(source, NoteOutcome());
    // Only Gates counts at first, since Arenas is not wanted until the signal. One frame completes
    // that step, 1 of 1, yet the loader stays busy with the second stage.
    EXPECT_EQ(loader->GetTotalLoadProgress(), 1);
    RunFrames(1);
    EXPECT_EQ(loader->GetLoadProgress(), 1);
    EXPECT_TRUE(loader->IsBusy());

    ASSERT_TRUE(RunToOutcome());
    EXPECT_EQ(outcome, Outcome::Done);
    EXPECT_THAT(steps, ElementsAre("Gates", "gates are in", "Ropes", "Arenas"));
    EXPECT_EQ(loader->GetLoadProgress(), loader->GetTotalLoadProgress());
    EXPECT_TRUE(LoadingManager::IsDoneLoading() && !loader->IsBusy());
    // The fixture's pointer is the last one left, so the loader has let go of its share of the
    // source.
    EXPECT_EQ(source.use_count(), 1);
}

TEST_F(LoadingManagerTest, TableLoadedBeforehandIsNotLoadedAgain) {
    loader->LoadOneDirect(Ropes::Instance(), source);
    loader->LoadAll(source, NoteOutcome());
    ASSERT_TRUE(RunToOutcome());
    EXPECT_THAT(steps, ElementsAre("Ropes", "Gates", "gates are in", "Arenas"));
}

TEST_F(LoadingManagerTest, MissingRequiredTableEndsInTheDataError) {
    const LogCapture log;
    source->files.erase("db_Ropes.json");
    loader->LoadAll(source, NoteOutcome());
    ASSERT_TRUE(RunToOutcome());
    // More frames after the failure show that the error is not reported twice and that Arenas does
    // not follow.
    RunFrames(10);
    EXPECT_EQ(outcome, Outcome::Failed);
    EXPECT_THAT(steps,
                ElementsAre("Gates", "gates are in", "DATA ERROR|Failed to Parse\nBlueprints/db_Ropes.json|Restart"));

    outcome.reset();
    // No frame runs between this call and the check: a direct load reports its outcome before it
    // returns.
    loader->LoadOneDirect(Ropes::Instance(), source, NoteOutcome());
    EXPECT_EQ(outcome, Outcome::Failed);
}

TEST_F(LoadingManagerTest, SourceThatCannotBeReadEndsInTheDataError) {
    // Gates is not marked as required, but a read that throws fails the load all the same, unlike
    // a file that is merely absent.
    struct DamagedArchive : TableSource {
        std::optional<std::string> ReadTable(std::string_view) const override { Throw("bad checksum"); }
    };
    const LogCapture log;
    loader->LoadAll(std::make_shared<DamagedArchive>(), NoteOutcome());
    ASSERT_TRUE(RunToOutcome());
    EXPECT_EQ(outcome, Outcome::Failed);
    EXPECT_THAT(steps, ElementsAre("DATA ERROR|Failed to Parse\nBlueprints/db_Gates.json|Restart"));
}

TEST_F(LoadingManagerTest, ReadingATableBeforeItsTurnIsAnError) {
    const LogCapture log;
    // Awards stands first and declares no dependency, so its PostLoad runs while Ropes is still
    // waiting for its turn.
    const Hold withoutDependency = RegisterOnly<Awards, Ropes>();
    source->files["db_Awards.json"] = "[]";
    loader->LoadAll(source, NoteOutcome());
    ASSERT_TRUE(RunToOutcome());
    EXPECT_THAT(log.errors, ElementsAre(testing::HasSubstr("db_Awards.json reads db_Ropes.json")));
}

TEST_F(LoadingManagerTest, InterruptedLoadTellsItsCaller) {
    loader->LoadAll(source, NoteOutcome());
    // One frame is enough for the gates but not for the second stage, so the interruption comes
    // before Arenas.
    RunFrames(1);
    loader->InterruptLoadingData();
    ASSERT_TRUE(RunToOutcome());
    EXPECT_EQ(outcome, Outcome::Dropped);
    EXPECT_FALSE(Arenas::Instance().IsLoaded());
}

TEST(DemoContent, LoadsWithoutAnError) {
    const TextTables cleanUp;
    Tables::LoadAll(ContentFolder::Demo());
    // A rarity that lacks a power key gets no range, so equal counts mean that the content has a
    // range for each rarity.
    EXPECT_EQ(static_cast<int>(MiscParams::Power_RangeForMove().size()), MiscParams::WrestlerRarityMax());
    EXPECT_GT(MiscParams::DamageMultiplierHighHealth(), 0);
}

}  // namespace
