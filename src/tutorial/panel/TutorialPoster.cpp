#include "tutorial/panel/TutorialPoster.h"

#include "core/text/QelLocalization.h"
#include "engine/base/Clock.h"
#include "engine/canvas/Image.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/audio/SoundEffect.h"
#include "resources/loading/ShowPicture.h"
#include "tutorial/rules/LessonTitle.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(TutorialPoster);

void TutorialPoster::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, root, pictures, header, lesson, flashTween, titleTween, flashSound);
}

void TutorialPoster::ShowPicture(const std::string& path, bool flashes) {
    root->SetActive(true);
    // A step is hidden in the frame in which the next one is shown. Its picture then stays below the new one.
    if (hiddenInFrame != World::GetClock().GetFrame()) pictures[0]->GetObject().SetActive(false);
    std::swap(pictures[0], pictures[1]);
    pictures[0]->GetObject().SetActive(true);
    pictures[0]->GetObject().SetSiblingIndex(1);
    ::ShowPicture(path, pictures[0]);
    if (flashes) flashTween->Play();
    PlaySoundEffect(flashSound);
}

void TutorialPoster::ShowTitle(const std::string& newHeader, const std::string& newLesson) {
    root->SetActive(true);
    for (const Ref<Image> picture : pictures) picture->GetObject().SetActive(false);
    header->SetText(QelLocalization::Get(newHeader));
    lesson->SetText(BreakLessonTitle(QelLocalization::Get(newLesson)));
    titleTween->Play();
}

void TutorialPoster::Hide() {
    root->SetActive(false);
    header->SetText("");
    lesson->SetText("");
    hiddenInFrame = World::GetClock().GetFrame();
}
