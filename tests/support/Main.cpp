#include <gmock/gmock.h>

#include "engine/base/Log.h"

int main(int argc, char** argv) {
    testing::InitGoogleMock(&argc, argv);
    Log::Redirect([](Log::Level level, std::string_view text) {
        if (level == Log::Level::Error) ADD_FAILURE() << "Logged error: " << text;
        if (level == Log::Level::Warning) fmt::print(stderr, "warning: {}\n", text);
    });
    return RUN_ALL_TESTS();
}
