#pragma once

#include <string>

/// Shows a web page in the user's browser. Answers false, and logs why, if the address is not http or https
/// or if no browser can be started.
bool OpenInBrowser(const std::string& url);
