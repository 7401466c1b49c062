#pragma once

#include <string>

#include "core/Neighbour.h"
#include "engine/base/Completion.h"

/// For the component that shows a message with one button above everything else.
class IAlertService {
public:
    static constexpr Presence presence = Presence::Always;

    /// `closed` is done when the player has pressed the button or dismissed the message.
    virtual void ShowAlert(std::string /*title*/, std::string /*body*/, std::string /*buttonText*/,
                           Completion /*closed*/) {}
};
