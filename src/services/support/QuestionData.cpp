#include "services/support/QuestionData.h"

#include "core/json/FieldReaders.h"

TABLE(QuestionDataManager);

void QuestionData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID", "");
    Question = QZUtils::LoadString(row, "Question", "");
    Answer = QZUtils::LoadString(row, "Answer", "");
}
