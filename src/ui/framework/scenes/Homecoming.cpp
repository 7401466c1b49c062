/*
 * Keeps one pending destination in a world service; taking it leaves a default one, whose NotSet
 * location makes IsOver true.
 */
#include "ui/framework/scenes/Homecoming.h"

#include <utility>

#include "engine/scene/World.h"

void Homecoming::Set(Destination to) {
    WorldService<Destination>() = std::move(to);
}

const Destination& Homecoming::Get() {
    return WorldService<Destination>();
}

Destination Homecoming::Take() {
    return std::exchange(WorldService<Destination>(), {});
}

bool Homecoming::IsOver() {
    return Get().location == ReturnLocation::NotSet;
}
