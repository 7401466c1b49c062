#include "social/chat/tables/ChatChannelData.h"

#include "core/util/QelRandom.h"
#include "core/util/Strings.h"
#include "net/protocol/Channels.h"

TABLE(ChatChannelDataManager);

void ChatChannelData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID", "");
    LanguageCode = QZUtils::LoadString(row, "LanguageCode", "");
    NativeNameOverride = QZUtils::LoadString(row, "NativeNameOverride", "");
    SubChannelCount = std::max(QZUtils::LoadInt(row, "SubChannelCount", 9), 1);
}

std::string ChatChannelData::GetChannelName(int number) const {
    return fmt::format("{}_{}{}", Channels::global, ID, number);
}

const ChatChannelData* ChatChannelDataManager::GetDataByLanguageCode(std::string_view languageCode) const {
    const auto find = [this](std::string_view code) {
        return Find([code](const ChatChannelData& row) { return EqualsIgnoringCase(row.LanguageCode, code); });
    };
    const ChatChannelData* row = find(languageCode);
    return row ? row : find("");
}

std::string ChatChannelDataManager::PickChannelName(std::string_view languageCode) const {
    const ChatChannelData* row = GetDataByLanguageCode(languageCode);
    return row ? row->GetChannelName(1 + QelRandom::GetRandomIndex(row->SubChannelCount))
               : std::string(Channels::global);
}
