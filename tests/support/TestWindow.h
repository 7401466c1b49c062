#pragma once

/// For tests and benchmarks that draw: opens an offscreen window of 640 x 1138 pixels, once for the whole process.
void OpenTestWindow();
