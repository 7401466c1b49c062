/*
 * Writes a light into the next free slot of a draw context, and does nothing once all slots are
 * taken, so the order of the calls decides which lights count.
 */
#include "engine/rendering/Light.h"

#include "engine/rendering/DrawContext.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"

COMPONENT(Light);

void Light::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, color, intensity, range);
}

void Light::AddTo(DrawContext& context) const {
    if (context.lightCount == DrawContext::mostLights) return;
    const Transform& transform = GetTransform();
    const int index = context.lightCount++;
    // Local +z is opposite to the way the light shines, and so points towards it.
    context.lightPlaces[index] =
        range > 0 ? Vec4(transform.GetPosition(), 1) : Vec4(transform.TransformDirection({0, 0, 1}), 0);
    context.lightColors[index] = Vec4(Vec3(color.r, color.g, color.b) * intensity, range > 0 ? range : 1);
}
