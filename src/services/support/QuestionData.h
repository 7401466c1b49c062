#pragma once

#include "core/tables/DataManager.h"

/// A question that players ask, and its answer. Both are text keys.
class QuestionData : public LoadableData {
public:
    std::string Question;
    std::string Answer;
    /// The segmentation labels of the players who see it; everybody does if there are none.
    std::vector<std::string> Labels;

    void Populate(const JsonObject& row) override;
};

class QuestionDataManager : public DataManager<QuestionDataManager, QuestionData> {
public:
    QuestionDataManager() : DataManager("db_Questions.json") {}
};
