/*
 * Collects a factory for each kind of save part, and makes a fresh set of parts from them in the
 * order of their registration.
 */
#include "profile/save/SavePart.h"

namespace {

std::vector<SavePart::Factory>& GetFactories() {
    // A static local is created on first use, so Register also works while other globals are still
    // being initialised.
    static std::vector<SavePart::Factory> factories;
    return factories;
}

}  // namespace

size_t SavePart::Register(Factory make) {
    GetFactories().push_back(make);
    // Factories are only ever appended, so this index is also the part's place in the vector from
    // MakeAll.
    return GetFactories().size() - 1;
}

std::vector<std::unique_ptr<SavePart>> SavePart::MakeAll() {
    std::vector<std::unique_ptr<SavePart>> parts;
    for (const Factory make : GetFactories()) parts.push_back(make());
    return parts;
}
