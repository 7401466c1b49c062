#pragma once

#include "core/json/Json.h"

/// A template as its files are written: a node's own keys on its first line, and each node below it on a new one.
std::string WriteTemplateText(const JsonObject& root);
