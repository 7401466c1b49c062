/*
 * Shows the kinds of help that a tutorial panel beside this page can give: text, pointers, a
 * swipe, a dialog and a title. Each action first calls Clear and then asks the panel for what it
 * needs. The panel answers with holds, kept in three fields for text, pointer and restriction, and
 * Clear releases them together. The panel's callbacks lead back to Clear as well, so a lesson can
 * end from either side.
 */
#include "core/tables/ContentFolder.h"
#include "core/tables/Tables.h"
#include "engine/templates/Fields.h"
#include "profile/SamplePlayer.h"
#include "tutorial/ITutorialPanel.h"
#include "tutorial/tables/TutorialState.h"

/// Everything that a lesson can show, one after another.
class LessonsPage : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        ACTIONS(f, ShowTap, ShowList, ShowSwipe, ShowArrows, ShowDialog, ShowTitle, Clear);
    }

    void OnCreate() override {
        Tables::LoadAll(ContentFolder::Demo());
        MakeSamplePlayer();
    }

private:
    using Names = std::vector<std::string>;

    static ITutorialPanel& Panel() { return Neighbour<ITutorialPanel>(); }
    static TutorialTargetsPtr Find(Names names) { return std::make_shared<TutorialTargets>(std::move(names)); }

    void Show(std::string text, TutorialState::PopupTypeEnum type = TutorialState::PopupTypeEnum::Finger) {
        // Starts from an empty step, so that the button or header of the lesson before does not
        // carry over. A Finger step, for instance, ends up with neither.
        step = {};
        step.Text = std::move(text);
        step.ActorGroupID = "SS_oma";
        step.TextSubHeader = "Seventy-five and undefeated";
        step.PopupType = type;
        step.BigPanel = type == TutorialState::PopupTypeEnum::Dialog;
        if (type == TutorialState::PopupTypeEnum::Dialog) step.ButtonText = "Yes, Oma!";
        if (type == TutorialState::PopupTypeEnum::fullScreenText) step.TextHeader = "Lesson 1";
        // A tap elsewhere leaves the lesson standing; any other answer ends it, with pointer and
        // restriction too.
        shown = Panel().Show(step, [this](ITutorialPanel::Answer answer) {
            if (answer != ITutorialPanel::Answer::TapElsewhere) Clear();
        });
    }

    void Clear() {
        // Goes through pointers so that the fields themselves are released and not copies. It runs
        // before each lesson, also when nothing is held yet.
        for (Hold* hold : {&shown, &pointed, &restricted}) hold->Release();
    }

    void PointAt(Names names, ITutorialPanel::Pointer pointer = ITutorialPanel::Pointer::Hand) {
        // Pointer and restriction share one set of targets, so what is pointed at and what the
        // restriction names can't differ.
        const TutorialTargetsPtr things = Find(std::move(names));
        pointed = Panel().PointAt(things, {.pointer = pointer}, [this] { Clear(); });
        restricted = Panel().Restrict(things, nullptr);
    }

    void ShowTap() {
        Clear();
        Show("That plate there, dear. Tap it, and mind your knuckles.");
        PointAt({"Middle"});
    }
    void ShowList() {
        Clear();
        Show("The left one, then the right one. I did both at once in 1971.");
        PointAt({"Left", "Right"});
    }
    void ShowSwipe() {
        Clear();
        // Sets the pointer hold alone: this lesson has no text and no restriction.
        pointed = Panel().ShowSwipe(Find({"Left", "Middle", "Right"}));
    }
    void ShowArrows() {
        Clear();
        PointAt({"Left", "Right"}, ITutorialPanel::Pointer::Arrow);
    }
    void ShowDialog() {
        Clear();
        Show("Stand up straight! A champion is two thirds posture, one third lunch, and the rest is talent.",
             TutorialState::PopupTypeEnum::Dialog);
        // Nothing is pointed at here, so the restriction gets no targets. Its hold is kept all the
        // same, for Clear to release.
        restricted = Panel().Restrict(nullptr, nullptr);
    }
    void ShowTitle() {
        Clear();
        Show("How to hug a very large opponent", TutorialState::PopupTypeEnum::fullScreenText);
        restricted = Panel().Restrict(nullptr, nullptr);
    }

    TutorialState step;
    Hold shown;
    Hold pointed;
    Hold restricted;
};
COMPONENT(LessonsPage);
