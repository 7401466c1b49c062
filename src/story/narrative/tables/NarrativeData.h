#pragma once

#include "core/tables/DataManager.h"

/// One scene of the story: which screen presents it, and before which background.
class NarrativeData : public LoadableData {
public:
    /// The short name of the screen.
    std::string Template;
    /// The path of the picture; it may be empty.
    std::string Background;
    // Tags that come before the screen opens, before its first line, and when it closes.
    std::vector<std::string> EntryFunctionCalls;
    std::vector<std::string> DisplayFunctionCalls;
    std::vector<std::string> ExitFunctionCalls;

    void Populate(const JsonObject& row) override;
};

class NarrativeDataManager : public DataManager<NarrativeDataManager, NarrativeData> {
public:
    NarrativeDataManager() : DataManager("db_Narrative.json") {}
};

/// What is said and done in a scene, for `Story`. docs/stories.md describes the format.
class NarrativeScriptData : public LoadableData {
public:
    JsonObject content;

    void Populate(const JsonObject& row) override;
};

class NarrativeScriptDataManager : public DataManager<NarrativeScriptDataManager, NarrativeScriptData> {
public:
    NarrativeScriptDataManager() : DataManager("db_NarrativeScripts.json") {}
};
