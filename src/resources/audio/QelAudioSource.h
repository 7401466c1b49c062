#pragma once

#include "engine/base/EnumNames.h"
#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"

/// The sound of a template: its clip or one of the alternatives, at a chance pitch. By default it plays when its
/// object first appears.
class QelAudioSource : public Component {
public:
    enum class PlayType { PlayOnPuzzleBoard, PlayOnSelf, PlayOnObject, PlayAsGUISound, PlayAsMusic };

    void Describe(Fields& f) override;
    void OnEnable() override;

    void Play();

private:
    AudioClip ChooseClip() const;

    AudioClip clip;
    std::vector<AudioClip> additionalClips;
    PlayType playType = PlayType::PlayOnPuzzleBoard;
    Ref<SceneObject> playOnObject;
    bool playOnAwake = true;
    bool oneShot = false;
    float minPitch = 1;
    float maxPitch = 1;
    bool dontPlayIfAlreadyPlaying = false;

    bool hasAppeared = false;
};
ENUM_NAMES(QelAudioSource::PlayType, PlayOnPuzzleBoard, PlayOnSelf, PlayOnObject, PlayAsGUISound, PlayAsMusic);
