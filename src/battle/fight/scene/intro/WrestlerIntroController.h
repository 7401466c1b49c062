#pragma once

#include <span>

#include "battle/fight/scene/RingShows.h"
#include "engine/templates/TemplateRef.h"

class CameraView;
class WrestlerModel;

/// Stages one team's entrance before a camera of its own, which the `CameraView` beside it shows. Its 3-D set lives
/// outside the canvas and on a layer of its own, so several of them can be seen at a time.
class WrestlerIntroController : public Component {
public:
    void Describe(Fields& f) override;
    void OnRemove() override { Destroy(set); }

    /// The first of the team stands in front. A low-end device shows only him.
    void Init(PlayerType side, std::span<const Entrant> team);
    bool IsReady() const;
    /// The camera travels in while they perform. It ends with the first one's entrance.
    Routine PlayWrestlerAnims();

private:
    void LoadIntroProp(const Entrant& leader) const;

    TemplateRef<> setTemplate;
    TemplateRef<WrestlerModel> modelTemplate;
    int setLayer = 0;
    /// They are the user's; the opponents' are their mirror images.
    std::vector<Vec3> marks;

    Ref<SceneObject> set;
    std::vector<Ref<WrestlerModel>> models;
};
