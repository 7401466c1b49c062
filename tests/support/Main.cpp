#include <gmock/gmock.h>

#include "core/text/CurrentTexts.h"
#include "engine/base/Log.h"

namespace {

/// Texts outlive their table, so a suite would otherwise find those that an earlier one in its process has loaded.
class TextReset : public testing::EmptyTestEventListener {
    void OnTestSuiteEnd(const testing::TestSuite&) override { CurrentTexts::Load(LanguageCode::EN); }
};

}  // namespace

int main(int argc, char** argv) {
    testing::InitGoogleMock(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new TextReset);
    Log::Redirect([](Log::Level level, std::string_view text) {
        if (level == Log::Level::Error) ADD_FAILURE() << "Logged error: " << text;
        if (level == Log::Level::Warning) fmt::print(stderr, "warning: {}\n", text);
    });
    return RUN_ALL_TESTS();
}
