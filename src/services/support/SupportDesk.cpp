#include "core/text/QelLocalization.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "services/platform/ISupport.h"
#include "services/support/QuestionData.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Stands in for a customer support: it answers the usual questions from a list.
class SupportDesk : public Component, public ISupport {
public:
    bool IsOffered() const override { return true; }
    void ShowQuestions(const Asker& asker) override {
        UIManager::Instance()->QueuePush("frontEnd_help", ScreenInfo().Add("labels", asker.labels));
    }
};
COMPONENT(SupportDesk);

/// A question. A tap unfolds its answer.
class QuestionTile : public Component {
public:
    const QuestionData* row = nullptr;

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, question, answer, arrow);
    }

    void Show(const QuestionData* shown, bool isOpen) {
        row = shown;
        question->SetText(QelLocalization::Get(row->Question));
        answer->SetText(QelLocalization::Get(row->Answer));
        answer->GetObject().SetActive(isOpen);
        arrow->GetTransform().SetLocalEulerAngles({0, 0, isOpen ? 180 : 0});
    }

private:
    Ref<Label> question;
    Ref<Label> answer;
    Ref<SceneObject> arrow;
};

/// Lists the questions for players with these "labels", and the answer to one of them.
class HelpScreen : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, list);
        ACTIONS(f, OnClickQuestion);
    }

    Routine PushRoutine(ScreenInfo info) override {
        const auto labels = info.TryGet<std::vector<std::string>>("labels");
        questions = QuestionDataManager::Instance().FindAll([&](const QuestionData& row) {
            return row.Labels.empty() || std::ranges::find_first_of(row.Labels, labels) != row.Labels.end();
        });
        ShowQuestions();
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    void ShowQuestions() {
        list->Show<QuestionTile>(questions,
                                 [this](QuestionTile& tile, const QuestionData* row) { tile.Show(row, row == open); });
    }

    void OnClickQuestion(Ref<QuestionTile> tile) {
        open = open == tile->row ? nullptr : tile->row;
        ShowQuestions();
    }

    Ref<TileList> list;
    std::vector<const QuestionData*> questions;
    const QuestionData* open = nullptr;
};

void FillQuestionSample(QuestionTile& tile) {
    tile.Show(QuestionDataManager::Instance().GetDatabase().front(), true);
}

}  // namespace

SCREEN("frontEnd_help", HelpScreen);
SCREEN("frontEnd_help_question", QuestionTile, FillQuestionSample);
