#include "engine/animation/StateBehaviour.h"

#include <map>

#include "engine/base/JsonView.h"
#include "engine/base/Log.h"

namespace {

std::map<std::string_view, StateBehaviour::Factory>& GetFactories() {
    static std::map<std::string_view, StateBehaviour::Factory> factories;
    return factories;
}

}  // namespace

bool StateBehaviour::Register(std::string_view name, Factory factory) {
    return GetFactories().emplace(name, factory).second;
}

std::shared_ptr<StateBehaviour> StateBehaviour::Create(JsonView json) {
    const std::string_view name = (json.IsText() ? json : json["class"]).AsText();
    const auto found = GetFactories().find(name);
    if (found == GetFactories().end()) Throw("There is no state behaviour \"{}\"", name);
    const std::shared_ptr<StateBehaviour> behaviour = found->second();
    if (json.IsObject()) behaviour->Read(json);
    return behaviour;
}
