#include <gmock/gmock.h>

#include "core/text/CurrentTexts.h"
#include "core/text/LocalizationData.h"
#include "core/time/ServerClock.h"
#include "social/factions/protocol/AllianceHelpChat.h"
#include "social/factions/protocol/FactionChatEntry.h"
#include "social/factions/protocol/MileStoneChatEntry.h"
#include "support/TextTables.h"

namespace {

template <class Entry>
Entry Read(const std::string& json, std::string_view readerId = "1001") {
    Entry entry;
    entry.Deserialize(ParseJsonOrThrow(json).as_object(), readerId);
    return entry;
}

TEST(FactionChatEntryTest, ArrivesAsItWasSent) {
    MileStoneChatEntry sent;
    sent.UDID = "1002";
    sent.UserName = "Ann";
    sent.Message = "!!MILESTONE";
    sent.Type = ChatEntryInfo::EType::MileStone_PVE;
    sent.SSIDs = {"CH_oma", "", "CH_comet"};
    sent.Score = 12;
    const auto read = Read<MileStoneChatEntry>(sent.Serialize(), "1002");
    EXPECT_TRUE(read.Equals(sent));
    EXPECT_TRUE(read.isUser);
    EXPECT_EQ(read.Type, sent.Type);
    EXPECT_FALSE(read.Equals(Read<ChatEntryInfo>(sent.Serialize())));
}

TEST(FactionChatEntryTest, FactionNoticesBecomeSentences) {
    constexpr const char* texts = R"(<entries>
        <entry name="!!FACTION_SYS_MES_KICKED">&lt;member_name> was sent away by &lt;member_name_by></entry>
        <entry name="!!FACTION_SYS_MES_PROMOTED">&lt;member_name> is &lt;role> now, says &lt;member_name_by></entry>
        <entry name="!!FACTION_SYS_MES_LEVELUP">&lt;faction_name> has reached level &lt;faction_level></entry>
        </entries>)";
    TextTables tables;
    LocalizationDataManager::Instance().LoadText(
        WriteJson(JsonArray{JsonObject{{"ID", "EN_Chat"}, {"XMLString", texts}}}));
    const struct {
        const char* rest;
        const char* text;
    } cases[] = {
        {R"("Message": "!!FACTION_SYS_MES_KICKED")", "Ann was sent away by member"},
        {R"("Message": "!!FACTION_SYS_MES_PROMOTED", "CustomData": {"new_rank": "Cook", "by": "Bo"})",
         "Ann is Cook now, says Bo"},
        {R"("Message": "!!FACTION_SYS_MES_LEVELUP", "CustomData": {"faction_level": 4})", "Capes has reached level 4"},
        {R"("Message": "!!OTHER")", "!!OTHER"},
        {R"("Message": "Hm, !!FACTION_SYS_MES_KICKED")", "Hm, !!FACTION_SYS_MES_KICKED"},
    };
    for (const auto& [rest, text] : cases) {
        const std::string json = fmt::format(R"({{"UserName": "Ann", "TargetAlliance": "Capes", {}}})", rest);
        EXPECT_EQ(Read<FactionChatEntry>(json).Message, text);
    }
    // In the chat of all players, the cast answers somebody by his name.
    constexpr const char* answer =
        R"({"UserName": "Ann", "Message": "!!FACTION_SYS_MES_KICKED", "CustomData": {"by": "Bo"}})";
    EXPECT_EQ(Read<ChatEntryInfo>(answer).Message, "Ann was sent away by Bo");
    LocalizationDataManager::Instance().Unload();
    CurrentTexts::Load(LanguageCode::EN);
}

TEST(FactionChatEntryTest, HelpIsWantedFromOthersUntilItIsDoneOrOver) {
    AllianceHelpChat help;
    help.ProgressMax = 3;
    EXPECT_FALSE(help.CanClick()) << "it has no end";
    help.TimeExpire = QZUtils::ServerTimeUtc() + std::chrono::minutes(5);
    EXPECT_TRUE(help.CanClick());

    AllianceHelpChat own = help, done = help, helped = help;
    own.isUser = true;
    done.ProgressCurrent = 3;
    helped.SelfClicked = true;
    EXPECT_TRUE(own.IsActive() && !own.CanClick());
    EXPECT_FALSE(done.IsActive() || helped.IsActive());
    EXPECT_FALSE(done.Equals(help));
}

}  // namespace
