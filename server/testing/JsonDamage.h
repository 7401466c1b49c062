#pragma once

#include <random>
#include <string>

#include "core/json/Json.h"

/// Spoils one value anywhere in `json` and describes it, as in `[Q_Book_1_A_004].a0 = null`. The same dice spoil the
/// same place. Nothing happens to an empty list or object.
std::string DamageJson(JsonValue& json, std::mt19937& dice);
