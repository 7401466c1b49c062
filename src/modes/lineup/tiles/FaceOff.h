#pragma once

#include <array>
#include <vector>

#include "engine/scene/Component.h"
#include "superstars/rules/IWrestlerOwner.h"

class CharacterLoader;

/// Two wrestlers who size each other up in the arena of the coming fight: `{"use": "prematch/face-off"}`.
class FaceOff : public Component {
public:
    void Describe(Fields& f) override;

    /// An unknown arena looks like the theatre.
    void ShowArena(std::string_view arenaId);
    /// Either may be null. Whoever is new in his corner shows off.
    void Show(const WrestlerPtr& player, const WrestlerPtr& opponent);

private:
    /// Each is named after its arena.
    std::vector<Ref<SceneObject>> backdrops;
    std::array<Ref<CharacterLoader>, 2> figures;
    Ref<SceneObject> versus;
};
