#pragma once

#include "engine/base/EnumNames.h"
#include "engine/templates/TemplateRef.h"

class CameraView;
class RingWrestler;

enum class RingSide { Left, Right };
ENUM_NAMES(RingSide, Left, Right);

/// The ring in its theatre, as a part of a screen: the template battle/ring, in a box of any size that is wider than
/// high. It keeps the 3-D set outside the canvas, so the screen may move and scale it like any picture. The sets of
/// two rings would stand in each other, so only one can be active at a time.
class Ring : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnEnable() override { set->SetActive(true); }
    void OnDisable() override;
    void OnRemove() override { Destroy(set); }

    /// `model` is one of the cast in art/wrestlers/figures-3d.json, or empty for nobody. One alone takes the middle.
    void SetWrestler(RingSide side, const std::string& model);
    RingWrestler& GetWrestler(RingSide side) const;
    /// Whether either wrestler is in the middle of a move.
    bool IsBusy() const;

private:
    void PlaceWrestlers();

    TemplateRef<> setTemplate;
    Ref<CameraView> view;
    std::string leftModel;
    std::string rightModel;

    Ref<SceneObject> set;
    std::vector<Ref<RingWrestler>> wrestlers;
};
