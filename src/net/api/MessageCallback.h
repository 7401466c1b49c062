#pragma once

#include <functional>

#include "core/json/Json.h"

/// Called after all messages of a reply were applied. `data` is the dictionary of a `ResultMessage`, or the fields of
/// a reply that is no message. From a component, pass a `Callback<bool, const JsonObject&>`.
using MessageCallback = std::function<void(bool success, const JsonObject& data)>;
