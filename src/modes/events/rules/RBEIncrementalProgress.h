#pragma once

#include <map>
#include <string>

#include "engine/base/Callback.h"
#include "engine/base/Log.h"

/// Lets parts of the game follow what scores in the running events as soon as the server has counted it, each by the
/// id of a point method.
class RBEIncrementalProgress {
public:
    /// Gets the id of the method, and how many more of its actions have counted.
    using Handler = Callback<const std::string&, int>;

    /// A method has one handler. Throws while it has another.
    void RegisterIncrementalProgressHandler(const std::string& methodId, Handler handler) {
        Handler& known = handlers[methodId];
        if (known) Throw("The point method \"{}\" has a handler already", methodId);
        known = std::move(handler);
    }
    void Handle(const std::string& methodId, int amountAdded) const {
        const auto handler = handlers.find(methodId);
        if (handler != handlers.end() && amountAdded > 0) handler->second(methodId, amountAdded);
    }

private:
    std::map<std::string, Handler> handlers;
};
