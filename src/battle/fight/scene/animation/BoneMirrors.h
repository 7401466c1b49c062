#pragma once

#include <optional>

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

/// Turns the bones below its object into their mirror image, after whatever poses them. A `Figure` can mirror its own
/// poses; these are for rigs that are moved by tracks, and for mirrors through another plane.
class BoneMirror : public Component {
public:
    /// It comes after the figures.
    static constexpr int executionOrder = 200;

    void OnLateFrame() override;
    void OnDisable() override { Restore(); }

protected:
    struct LocalPose {
        Vec3 position{0};
        Quat rotation = noRotation;
        Vec3 scale{1};
    };
    struct Bone {
        Ref<Transform> transform;
        /// Its own index where it has no counterpart on the other side.
        size_t partner = 0;
        LocalPose animated{};
        std::optional<LocalPose> written{};
    };

    virtual bool IsMirroring() const = 0;
    virtual LocalPose GetMirrored(const Bone& bone, const Bone& partner) const = 0;

private:
    void FindBones();
    /// Takes back what it wrote where nothing has posed the bone since, or a pose that stands still would flip every
    /// frame.
    void Restore();

    std::vector<Bone> bones;
};

/// Swaps the rotations of left and right bones, and reflects each through the XY or the YZ plane.
class SimpleMirrorAnimation : public BoneMirror {
public:
    struct BoneSetting {
        std::string name;
        /// Degrees that are added to its rotation.
        Vec3 offset{1};
        /// Off, this bone is reflected through the YZ plane even under `mirrorXY`.
        bool mirrorXY = true;

        void Describe(Fields& f);
    };

    bool mirrorXY = false;
    bool mirrorYZ = false;
    /// For the bones that differ from the usual setting.
    std::vector<BoneSetting> settings;

    void Describe(Fields& f) override;

private:
    bool IsMirroring() const override { return mirrorXY || mirrorYZ; }
    LocalPose GetMirrored(const Bone& bone, const Bone& partner) const override;
    const BoneSetting& GetSetting(const Bone& bone) const;
};

/// Swaps left and right bones, reflects their rotations by a factor for each axis, and can mirror their places too.
class AnimMirrorScript : public BoneMirror {
public:
    struct MirrorOffsetUnit {
        std::string _name;
        Vec3 _offset{0};

        void Describe(Fields& f);
    };

    bool mirrorXY = false;
    bool mirrorPos = false;
    Vec3 mirrorAxis{-1, 1, 1};
    /// Degrees that are added to the rotation of each bone that `OffsetList` does not name.
    Vec3 Offset{1};
    std::vector<MirrorOffsetUnit> OffsetList;
    Vec3 FlipAxisForGlobal{-1, -1, 1};
    Vec3 FlipAxisForPuppet{-1, -1, 1};
    Vec3 FlipAxisForPelvis{-1, -1, 1};
    Vec3 DefaultFlipAxis{-1, -1, 1};

    void Describe(Fields& f) override;

private:
    bool IsMirroring() const override { return mirrorXY; }
    LocalPose GetMirrored(const Bone& bone, const Bone& partner) const override;
    Vec3 GetFlipAxis(std::string_view bone) const;
};
