#include "support/TestWindow.h"

#include "engine/graphics/GlContext.h"

void OpenTestWindow() {
    static const GlContext context({.offscreen = true});
}
