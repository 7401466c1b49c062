uniform mat4 bones[48];

mat4 blendBones(vec4 indices, vec4 weights) {
    ivec4 i = ivec4(indices);
    return bones[i.x] * weights.x + bones[i.y] * weights.y + bones[i.z] * weights.z + bones[i.w] * weights.w;
}
