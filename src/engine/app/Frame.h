#pragma once

#include <functional>

/// Runs one frame of the world, `realSeconds` after the last. `draw` may be empty.
void RunFrame(double realSeconds, const std::function<void()>& draw = {});
