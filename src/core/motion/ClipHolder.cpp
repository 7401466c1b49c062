#include "core/motion/ClipHolder.h"

#include "engine/animation/AnimationClip.h"
#include "engine/templates/Fields.h"

void ClipHolder::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, clips);
}
COMPONENT(ClipHolder);

void SingleAnimationSet::Describe(Fields& f) {
    FIELDS(f, Char, Cam);
}
