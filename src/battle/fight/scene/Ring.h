#pragma once

#include "engine/base/Color.h"
#include "engine/canvas/Sprite.h"
#include "engine/templates/TemplateRef.h"

class CameraBlits;
class CameraView;
class Crowd;
class Image;
class OSPBattleBGModel;
class RingCamera;
class RingMat;
class RingRopes;

/// The ring in its arena, as a part of a screen: the template battle/ring, in a box of any size that is wider than
/// high. It keeps the 3-D set outside the canvas, so the screen may move and scale it like any picture. The sets of
/// two rings would stand in each other, so only one can be active at a time.
class Ring : public Component {
public:
    /// The parts of the 3-D set. They are all empty if its template is missing.
    struct Set {
        Ref<SceneObject> root;
        Ref<RingCamera> camera;
        Ref<RingRopes> ropes;
        Ref<RingMat> mat;
        Ref<Crowd> crowd;
        Ref<SceneObject> wrestlers;
        /// It is drawn after the one who is hit and before the one who hits.
        Ref<SceneObject> effects;
    };

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnRemove() override { Destroy(set.root); }

    const Set& GetSet() const { return set; }
    /// Downloads an arena that the program lacks. An empty name stands for the default.
    static Routine DownloadArena(std::string name);
    /// The picture behind an arena. Empty for one that is unknown or not loaded.
    static SpritePtr FindBackdrop(std::string_view name);
    /// `name` is a folder of the templates in BattleBG/, or a path that ends in one. Any other gives the default.
    void LoadArena(std::string_view name);
    /// Empty before the first frame, unless one was loaded.
    Ref<OSPBattleBGModel> GetArena() const { return arena; }

    /// Rays of this colour turn behind the ring. A clear colour takes them away.
    void ShowSpeedLine(Color color) { speedLineColor = color; }
    /// The picture flashes red, and clears within `seconds`.
    void ApplyRedToCam(float seconds);
    /// Takes the colours out of the hall.
    void ApplyGreyScale(bool isGrey);
    void DimBackgroundDefeat(bool dim);

private:
    void FadeSpeedLines();

    TemplateRef<> setTemplate;
    std::string defaultArena;
    /// A low-end device draws the hall only once in so many frames.
    int lowEndHallFrames = 2;
    Ref<CameraView> view;
    Ref<CameraView> hallView;
    Ref<Image> speedLines;
    Ref<Image> redFlash;
    Ref<Image> curtain;

    Set set;
    Ref<CameraBlits> hallBlits;
    Ref<OSPBattleBGModel> arena;
    Color speedLineColor = Color::Clear();
    float redFadePerSecond = 1;
    bool isDim = false;
};
