#pragma once

#include <string>

#include "engine/base/Event.h"

/// Announces a line of a story: the speaker, and the translated line.
using ShowDialogEvent = Event<const std::string&, const std::string&>;
