#pragma once

#include <vector>

#include "engine/scene/Component.h"

class Image;
class PhotoData;

/// A small print of a photo. A tap opens it.
class PhotosItem : public Component {
public:
    /// All photos that the player has, the newest first.
    static std::vector<const PhotoData*> CollectAll();

    void Describe(Fields& f) override;
    void OnCreate() override;

    void Show(const PhotoData* newData);

private:
    void RefreshBadge();
    void OnClick();

    Ref<Image> photo;
    Ref<SceneObject> badgeGroup;
    const PhotoData* data = nullptr;
};
