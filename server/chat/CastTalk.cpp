#include "server/chat/CastTalk.h"

#include "core/time/LastTime.h"
#include "core/util/QelRandom.h"
#include "server/chat/ChatPosts.h"
#include "server/frame/Handlers.h"
#include "server/players/People.h"
#include "server/realtime/Pushes.h"
#include "social/chat/protocol/ChatEntryInfo.h"
#include "social/chat/tables/ChatChannelData.h"

namespace {

// In seconds.
constexpr int shortestPause = 60;
constexpr int longestPause = 300;
constexpr int quickestAnswer = 4;
constexpr int slowestAnswer = 9;

/// The talk on one channel. Its owner is the channel's name.
struct ChannelTalk {
    static constexpr std::string_view stateKey = "castTalk";
    /// In Unix seconds; 0 before the first word.
    int64_t nextLineAt = 0;
    /// The name of a player who is owed an answer.
    std::string answerTo;
    /// The text keys that were said of late.
    std::vector<std::string> recentLines;

    void Describe(WireFields& f) {
        f("nextLineAt", nextLineAt);
        f("answerTo", answerTo);
        f("recentLines", recentLines);
    }
};

const CastMember& PickSpeaker() {
    const auto& cast = Cast::Instance().GetDatabase();
    return *cast[QelRandom::GetRandomIndex(static_cast<int>(cast.size()))];
}

/// Says something that was not said of late.
void SayLine(Call& call, const std::string& channel, ChannelTalk& talk, DateTime time) {
    constexpr int linesOfEach = 8;
    constexpr int answersOfEach = 2;
    // One line fewer than a speaker knows, so that even a cast of one finds something new to say.
    constexpr int remembered = linesOfEach - 1;
    std::vector<std::string>& recent = talk.recentLines;
    if (std::ssize(recent) > remembered) recent.erase(recent.begin(), recent.end() - remembered);
    const bool isAnswer = !talk.answerTo.empty();
    ChatEntryInfo entry;
    const CastMember* speaker = nullptr;
    do {
        speaker = &PickSpeaker();
        entry.Message = fmt::format("!!CAST_{}_{}_{}", isAnswer ? "REPLY" : "GLOBAL", ToUpper(speaker->Temper),
                                    1 + QelRandom::GetRandomIndex(isAnswer ? answersOfEach : linesOfEach));
    } while (!isAnswer && std::ranges::count(recent, entry.Message) > 0);
    if (isAnswer) entry.CustomData["by"] = std::exchange(talk.answerTo, "");
    recent.push_back(entry.Message);

    ChatPosts::Sign(call, entry, speaker->ID);
    entry.TimeOfSubmission = time;
    Pushes::Post(call, channel, entry.ToJson());
}

/// A new channel begins in the middle of a conversation.
void BeginTalk(Call& call, const std::string& channel, ChannelTalk& talk) {
    for (int minutesAgo : {93, 71, 58, 31, 24, 11, 3})
        SayLine(call, channel, talk, QZUtils::ServerTimeUtc() - std::chrono::minutes(minutesAgo));
}

void TalkOnAllChannels(Call& call) {
    if (Cast::Instance().GetDatabase().empty()) return;
    for (const ChatChannelData* row : ChatChannelDataManager::Instance().GetDatabase()) {
        const std::string channel = row->GetChannelName(1);
        ChannelTalk& talk = call.State<ChannelTalk>(channel);
        if (QZUtils::GetSecondsLeft(talk.nextLineAt, longestPause) > 0) continue;
        if (talk.nextLineAt == 0) {
            BeginTalk(call, channel, talk);
        } else {
            SayLine(call, channel, talk, QZUtils::ServerTimeUtc());
        }
        talk.nextLineAt = QZUtils::EpochTime() + QelRandom::GetValue(shortestPause, longestPause);
    }
}
ON_TICK(TalkOnAllChannels);

}  // namespace

void CastTalk::Hear(Call& call, const std::string& channel, const std::string& playerName) {
    constexpr float chance = 0.4f;
    ChannelTalk& talk = call.State<ChannelTalk>(channel);
    if (talk.nextLineAt == 0 || !talk.answerTo.empty() || QelRandom::GetValue() > chance) return;
    talk.answerTo = playerName;
    talk.nextLineAt = QZUtils::EpochTime() + QelRandom::GetValue(quickestAnswer, slowestAnswer);
}
