#pragma once

#include <array>

#include "engine/scene/Component.h"
#include "superstars/rules/IWrestlerOwner.h"

class CharacterLoader;
class Image;

/// Two wrestlers who size each other up in the arena of the coming fight: `{"use": "prematch/face-off"}`.
class FaceOff : public Component {
public:
    void Describe(Fields& f) override;

    /// An unknown arena looks like the theatre.
    void ShowArena(std::string_view arenaId);
    /// Either may be null. Whoever is new in his corner shows off.
    void Show(const WrestlerPtr& player, const WrestlerPtr& opponent);

private:
    Routine ShowBackdrop(std::string arenaId);

    Ref<Image> backdrop;
    std::array<Ref<CharacterLoader>, 2> figures;
    Ref<SceneObject> versus;
    RoutineHandle loading;
};
