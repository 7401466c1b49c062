#pragma once

#include <array>

#include "engine/base/Color.h"
#include "engine/scene/Component.h"

class Graphic;
class Image;

/// The background of a fight card's or a feud's hub, in the event's own colours and art: `{"use":
/// "campaign/event-background"}`.
class PVEBackgroundScript : public Component {
public:
    /// What the row of a fight card or a feud says of its hub.
    struct Look {
        Color primary1, primary2, secondary1, secondary2;
        /// An empty path hides the picture.
        std::string logoArt = {};
        std::string edgeArt = {};
    };

    void Describe(Fields& f) override;

    /// Also hangs the top section under `topRoot`.
    void Populate(SceneObject& topRoot, const Look& look);

private:
    using Graphics = std::vector<Ref<Graphic>>;

    Ref<SceneObject> topSectionRoot;
    Ref<Image> OTALogoImage;
    std::vector<Ref<Image>> OTAEdges;
    Graphics BGColor1, BGColor2, AccentColor1, AccentColor2;
    /// These are lightened and darkened from the colour that they have once the others have theirs.
    Graphics LightGradients, DarkGradients;
};
