#include "services/support/QuestionData.h"

#include "core/json/FieldReaders.h"

TABLE(QuestionDataManager);

void QuestionData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID", "");
    Question = QZUtils::LoadString(row, "Question", "");
    Answer = QZUtils::LoadString(row, "Answer", "");
    Labels = QZUtils::TryLoadList<std::string>(row, "Labels").value_or(Labels);
}
