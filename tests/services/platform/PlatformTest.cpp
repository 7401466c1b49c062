/*
 * Checks the rotated log file and the crash reporter through the files they leave in the user
 * folder. To get a real crash, the fixture forks a child that installs the reporter and aborts,
 * while the test process waits for it and then reads the report.
 */
#include <sys/wait.h>

#include <csignal>

#include "engine/files/ReadFile.h"
#include "engine/storage/UserFolder.h"
#include "services/platform/CrashReporter.h"
#include "services/platform/RotatedFile.h"
#include "support/PlayTest.h"
#include "ui/framework/popups/SimplePopupController.h"

namespace {

class PlatformTest : public PlayTest {
protected:
    static std::string Read(std::string_view name) { return ReadWholeFile(UserFolder::Locate(name)).value_or("none"); }

    /// Lets a copy of this process abort, and gives its exit status.
    int Crash() {
        // Asked for before the fork, so that the child writes into the folder where the parent
        // will look.
        UserFolder::GetPath();
        const pid_t child = fork();
        if (child == 0) {
            // Has to be set before Install, because the reporter passes the signal on to the
            // handler it found. The status 42 proves that this handler was reached, and _exit
            // leaves the exit handlers copied from the parent alone.
            std::signal(SIGABRT, [](int) { _exit(42); });
            reporter.Install();
            reporter.SetUserMetadata("player_id", "17");
            std::abort();
        }
        int status = 0;
        waitpid(child, &status, 0);
        return WEXITSTATUS(status);
    }

    CrashReporter& reporter = CrashReporter::Instance();
};

TEST_F(PlatformTest, ARotatedFileKeepsOneOlderFileAlsoAcrossRuns) {
    // A file that has reached 8 bytes takes no further line. "one" and "two" fill it exactly,
    // "three" and "four" bring the next to 11, and "five" starts a third, by which time the first
    // is gone. A new object for each line stands for a new run.
    for (const char* line : {"one", "two", "three", "four", "five"}) RotatedFile("log/a", 8).AppendLine(line);
    EXPECT_EQ(Read("log/a"), "five\n");
    EXPECT_EQ(Read("log/a.1"), "three\nfour\n");
}

TEST_F(PlatformTest, ACrashLeavesAReportAndStillReachesTheEarlierHandler) {
    EXPECT_EQ(Crash(), 42);
    const std::vector<CrashReport> reports = reporter.GetKeptReports();
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_THAT(reports[0].text, testing::MatchesRegex("Aborted.*player_id: 17.*\\[0x.*"));
}

TEST_F(PlatformTest, ThePlayerIsAskedOnceAboutACrashAndCanDeleteItsReport) {
    Build(R"({"use": "ui/services"})");
    const Ref<SimplePopupController> popups = SimplePopupController::Instance();
    Crash();
    // Delivery removes the report from the kept ones, but the file about the last crash stays for
    // the question to the player.
    reporter.MarkDelivered(reporter.GetKeptReports().at(0));
    EXPECT_THAT(reporter.GetKeptReports(), testing::IsEmpty());

    reporter.OfferLastCrash();
    // The second offer must not open another popup: a single No below leaves none active.
    reporter.OfferLastCrash();
    RunSeconds(1);
    EXPECT_THAT(Read("crashes/last-crash.txt"), testing::StartsWith("Aborted"));
    popups->OnClickNo();
    RunSeconds(1);
    EXPECT_EQ(Read("crashes/last-crash.txt"), "none");
    EXPECT_FALSE(popups->IsActive());
}

}  // namespace
