#pragma once

#include <string>

#include "engine/base/Hold.h"

/// Shows a web page in the user's browser. Answers false, and logs why, if the address is not http or https
/// or if no browser can be started. An empty address is that of a page that the game does not have: nothing happens.
bool OpenInBrowser(const std::string& url);

/// While this is held, addresses are only logged, so that a robot's tap opens nothing on the developer's desktop.
Hold KeepBrowserClosed();
