#include <gmock/gmock.h>

#include "social/chat/tables/ChatChannelData.h"

namespace {

TEST(ChatChannel, EachLanguageHasItsOwnAndAllOthersShareOne) {
    ChatChannelDataManager channels;
    EXPECT_EQ(channels.PickChannelName("EN"), "ChatGlobal");
    channels.LoadText(R"([{"ID": "EN", "LanguageCode": "EN"}, {"ID": "INT", "SubChannelCount": 1}])");
    EXPECT_THAT(channels.PickChannelName("en"), testing::MatchesRegex("ChatGlobal_EN[1-9]"));
    EXPECT_EQ(channels.PickChannelName("FR"), "ChatGlobal_INT1");
}

}  // namespace
