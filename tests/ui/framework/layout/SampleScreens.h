#pragma once

#include "ui/framework/screens/UITemplates.h"

// The tests and the gallery share these. SampleScreens.cpp also has a few screens without a template file.

/// Pushes a screen with its sample parameters. A widget is pushed on a screen that shows nothing else.
void OpenSample(const UITemplates::Registration& registration);
/// The registered component of what was opened; empty until the push is done.
Ref<Component> FindOpenSample();
