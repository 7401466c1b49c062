/*
 * Refuses hits for one second after a taken press whose position lies within this object's
 * rectangle, unless the press had a target inside this object.
 */
#include "engine/widgets/HasteGuard.h"

#include "engine/input/InputModule.h"
#include "engine/scene/RectTransform.h"

COMPONENT(HasteGuard);

namespace {

constexpr double hasteSeconds = 1;

}  // namespace

bool HasteGuard::AcceptsHits() const {
    const InputModule::TakenPress& last = GetInputModule().GetLastTakenPress();
    if (last.GetAge() > hasteSeconds || (last.target && last.target->IsInside(GetObject()))) return true;
    return !GetObject().GetRect().GetLocalRect().Contains(ScreenToLocalPoint(GetObject(), last.position));
}
