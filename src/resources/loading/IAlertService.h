#pragma once

#include <string>

#include "engine/base/Completion.h"

/// For the component that shows a message with one button above everything else.
class IAlertService {
public:
    /// `closed` is done when the player has pressed the button or dismissed the message.
    virtual void ShowAlert(std::string title, std::string body, std::string buttonText, Completion closed) = 0;

protected:
    ~IAlertService() = default;
};
