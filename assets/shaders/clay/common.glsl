// What all passes over a clay figure share. The attributes are the members of ClayVertex.
#include "scene.glsl"

const vec3 inkColor = vec3(.133, .071, .169);
uniform float pixelsPerUnit;  // at the figure's middle, so that ink keeps its share of his height
uniform float alpha;

#ifdef VERTEX
#include "skin.glsl"

layout(location = 0) in vec4 positionAndSoft;
layout(location = 1) in vec4 normalAndFold;
layout(location = 2) in vec4 calmNormalAndShade;
layout(location = 3) in vec4 lines;  // ink, line, the line's width, paintable
layout(location = 4) in vec4 print;  // u, v, strength, is face
layout(location = 5) in vec4 lightAndCloth;
layout(location = 6) in vec3 dark;
layout(location = 7) in vec4 boneIndices;
layout(location = 8) in vec4 boneWeights;

uniform mat4 squash;
uniform vec3 lag;
uniform float lowest;  // hats and hair are pressed flat where they would go through the floor

invariant gl_Position;

// The vertex as the camera sees it; `turn` brings its normals there.
vec3 placeInView(out mat3 turn) {
    mat4 skin = squash * blendBones(boneIndices, boneWeights);
    vec4 place = skin * vec4(positionAndSoft.xyz, 1.);
    place.xyz += lag * positionAndSoft.w;
    if (lightAndCloth.w > 0.) place.y = max(place.y, 2. + .02 * place.y);
    place.y = max(place.y, lowest + .02 * (place.y - lowest));
    turn = mat3(view) * mat3(model) * mat3(skin);
    return (view * (model * place)).xyz;
}

// Where a place lands on the screen if it steps back from the camera by some of the figure's units.
vec4 projectBehind(vec3 place, float units) {
    vec3 away = projection[3][3] == 1. ? vec3(0., 0., -1.) : normalize(place);
    return projection * vec4(place + away * units * length(model[1].xyz), 1.);
}
#endif
