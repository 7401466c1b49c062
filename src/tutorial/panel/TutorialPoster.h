#pragma once

#include <array>

#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"

class Image;
class Label;
class UITweenController;

/// What a lesson shows over the whole screen: a picture, or its title in large letters.
class TutorialPoster : public Component {
public:
    void Describe(Fields& f) override;

    /// The next picture fades in over the present one.
    void ShowPicture(const std::string& path, bool flashes);
    void ShowTitle(const std::string& header, const std::string& lesson);
    void Hide();

private:
    Ref<SceneObject> root;
    std::array<Ref<Image>, 2> pictures;
    Ref<Label> header;
    Ref<Label> lesson;
    Ref<UITweenController> flashTween;
    Ref<UITweenController> titleTween;
    /// Comes with each picture.
    AudioClip flashSound;

    uint64_t hiddenInFrame = 0;
};
