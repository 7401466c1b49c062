#pragma once

#include "engine/scene/Component.h"

/// For an image with lettering in it: shows "localized/<language code>/<sprite>" in place of its sprite, in the
/// languages that have such a picture.
class LocalizedAsset : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override { ChangedLanguage(); }

private:
    void ChangedLanguage();
};
