#include "tutorial/panel/TutorialPoster.h"

#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/loading/ShowPicture.h"
#include "tutorial/rules/LessonTitle.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(TutorialPoster);

void TutorialPoster::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, root, pictures, header, lesson, flashTween, titleTween);
}

void TutorialPoster::ShowPicture(const std::string& path, bool flashes) {
    root->SetActive(true);
    std::swap(pictures[0], pictures[1]);
    pictures[0]->GetObject().SetActive(true);
    pictures[0]->GetObject().SetSiblingIndex(1);
    ::ShowPicture(path, pictures[0]);
    if (flashes) flashTween->Play();
}

void TutorialPoster::ShowTitle(const std::string& newHeader, const std::string& newLesson) {
    root->SetActive(true);
    header->SetText(QelLocalization::Get(newHeader));
    lesson->SetText(BreakLessonTitle(QelLocalization::Get(newLesson)));
    titleTween->Play();
}

void TutorialPoster::Hide() {
    root->SetActive(false);
    header->SetText("");
    lesson->SetText("");
    for (const Ref<Image> picture : pictures) picture->GetObject().SetActive(false);
}
