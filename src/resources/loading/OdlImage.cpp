/*
 * Settles on a path once, on the first frame, and leaves the loading to `ShowPicture`.
 */
#include "resources/loading/OdlImage.h"

#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "resources/bundles/ODLMiscData.h"
#include "resources/loading/ShowPicture.h"

COMPONENT(OdlImage);

void OdlImage::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, odlPath, odlId);
}

void OdlImage::OnFirstFrame() {
    const Ref<Image> image = GetComponent<Image>();
    // An id wins over a path from the template. If the path is empty after this, the image is left
    // as it is.
    if (!odlId.empty()) odlPath = ODLMiscDataManager::Instance().GetODLPath(odlId);
    if (image && !odlPath.empty()) ShowPicture(odlPath, image);
}
