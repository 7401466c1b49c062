#pragma once

#include "engine/base/Color.h"
#include "engine/scene/Component.h"

class Image;

/// The emblem of a fight card or a feud, before rays and within a trim in its colours: "fightcards/emblem".
class CardEmblem : public Component {
public:
    void Describe(Fields& f) override;
    void Show(const std::string& picture, Color rayColor, Color groundColor, Color trimColor, Color trimShadeColor);

private:
    Ref<Image> trimShade, trim, ground, rays, emblem;
};
