/*
 * Empties the undo step before running it, so a repeated release does nothing.
 */
#include "engine/base/Hold.h"

#include "engine/base/Guard.h"

void Hold::Release() {
    if (undo) Guarded(nullptr, "Letting go of a hold", std::exchange(undo, nullptr));
}
