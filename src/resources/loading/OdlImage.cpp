#include "resources/loading/OdlImage.h"

#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "resources/loading/ShowPicture.h"

COMPONENT(OdlImage);

void OdlImage::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, odlPath);
}

void OdlImage::OnFirstFrame() {
    const Ref<Image> image = GetComponent<Image>();
    if (image && !odlPath.empty()) ShowPicture(odlPath, image);
}
