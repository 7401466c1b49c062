#pragma once

#include "core/tables/DataManager.h"

/// A question that players ask, and its answer. Both are text keys.
class QuestionData : public LoadableData {
public:
    std::string Question;
    std::string Answer;

    void Populate(const JsonObject& row) override;
};

class QuestionDataManager : public DataManager<QuestionDataManager, QuestionData> {
public:
    QuestionDataManager() : DataManager("db_Questions.json") {}
};
