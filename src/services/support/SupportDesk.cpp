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
    void ShowQuestions(const Asker&) override { UIManager::Instance()->QueuePush("frontEnd_help"); }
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

/// Lists the questions, with the answer to one of them.
class HelpScreen : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, list);
        ACTIONS(f, OnClickQuestion);
    }

    Routine PushRoutine(ScreenInfo info) override {
        ShowQuestions();
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    void ShowQuestions() {
        list->Show<QuestionTile>(QuestionDataManager::Instance().GetDatabase(),
                                 [this](QuestionTile& tile, const QuestionData* row) { tile.Show(row, row == open); });
    }

    void OnClickQuestion(Ref<QuestionTile> tile) {
        open = open == tile->row ? nullptr : tile->row;
        ShowQuestions();
    }

    Ref<TileList> list;
    const QuestionData* open = nullptr;
};

void FillQuestionSample(QuestionTile& tile) {
    tile.Show(QuestionDataManager::Instance().GetDatabase().front(), true);
}

}  // namespace

SCREEN("frontEnd_help", HelpScreen);
SCREEN("frontEnd_help_question", QuestionTile, FillQuestionSample);
