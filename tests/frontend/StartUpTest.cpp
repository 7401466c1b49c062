/*
 * Starts the game without its feature gate table and checks that the failure is told, that a
 * restart is offered, and that the entry callback runs only once the table is there.
 */
#include "frontend/StartUp.h"

#include "core/language/Language.h"
#include "engine/templates/Templates.h"
#include "support/LogCapture.h"
#include "support/PlayTest.h"
#include "support/TextTables.h"

namespace {

using StartUpTest = PlayTest;

TEST_F(StartUpTest, AMissingTableIsToldUntilARestartFindsIt) {
    Language::SwitchLanguage(LanguageCode::EN);
    const LogCapture log;
    const auto tables = std::make_shared<TextTables>();
    int entries = 0;
    Instantiate<StartUp>("frontend/start-up")->Begin(tables, [&] {
        EXPECT_FALSE(LoadingManager::Instance());
        ++entries;
    });

    Play(R"(wait exists "text:DATA ERROR"
            tap text:Restart
            wait 2
            expect exists text:Restart)");
    // One error comes from the first load and one from the restart, which found the table still
    // missing.
    EXPECT_THAT(log.errors, testing::AllOf(testing::SizeIs(2), testing::Each(testing::HasSubstr("db_FeatureGates"))));
    EXPECT_EQ(entries, 0);

    tables->files["db_FeatureGates.json"] = "[]";
    Play("tap text:Restart \n wait gone StartUp");
    EXPECT_EQ(entries, 1);
}

}  // namespace
