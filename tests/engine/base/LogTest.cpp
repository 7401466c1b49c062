/*
 * Logs to a full disk in a child process, which must live on to exit with code 0.
 */
#include "engine/base/Log.h"

#include <gtest/gtest.h>

TEST(LogTest, ALineThatCannotBeWrittenEndsNothing) {
    const auto writeToFullDisk = [] {
        Log::Redirect({});
        if (!std::freopen("/dev/full", "w", stderr)) std::_Exit(1);
        // Without a buffer the write fails inside the warning, not later.
        std::setbuf(stderr, nullptr);
        Log::Warning("lost");
        std::_Exit(0);
    };
    EXPECT_EXIT(writeToFullDisk(), testing::ExitedWithCode(0), "");
}
