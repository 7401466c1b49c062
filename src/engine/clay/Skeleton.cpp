/*
 * Looks up bones by name and chains their rest transforms; a bone's index is its place in `bones`.
 */
#include "engine/clay/Skeleton.h"

#include <algorithm>

#include "engine/base/Log.h"

int Skeleton::Find(std::string_view name) const {
    const auto found = std::ranges::find(bones, name, &Bone::name);
    return found == bones.end() ? none : static_cast<int>(found - bones.begin());
}

int Skeleton::Get(std::string_view name) const {
    const int bone = Find(name);
    if (bone == none) Throw("The skeleton has no bone \"{}\"", name);
    return bone;
}

// Climbs to the root, whose missing parent ends the recursion with the identity; parents multiply
// from the left.
Mat4 Skeleton::GetRestMatrix(int bone) const {
    if (bone == none) return Mat4(1);
    return GetRestMatrix(bones[bone].parent) * MakeJointMatrix(bones[bone].offset, bones[bone].rest);
}
