#pragma once

#include "core/tables/DataManager.h"

/// A language in which players chat. Its speakers are spread over a few global channels.
class ChatChannelData : public LoadableData {
public:
    /// The name of a `LanguageCode`. An empty one stands for all languages without a row.
    std::string LanguageCode;
    int SubChannelCount = 1;
    /// A text key for what its speakers call it; empty for the language's usual name.
    std::string NativeNameOverride;

    /// From 1 to `SubChannelCount`.
    std::string GetChannelName(int number) const;
    void Populate(const JsonObject& row) override;
};

class ChatChannelDataManager : public DataManager<ChatChannelDataManager, ChatChannelData> {
public:
    ChatChannelDataManager() : DataManager("db_ChatChannels.json") {}

    /// In any letter case. Null if there is not even a row for all other languages.
    const ChatChannelData* GetDataByLanguageCode(std::string_view languageCode) const;
    /// One of the global channels for that language, at random.
    std::string PickChannelName(std::string_view languageCode) const;
};
