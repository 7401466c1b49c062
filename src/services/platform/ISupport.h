#pragma once

#include <string>
#include <vector>

#include "core/Neighbour.h"

/// The customer support: its list of questions, and the answers that wait for the player.
class ISupport {
public:
    static constexpr Presence presence = Presence::Sometimes;

    /// What the support is told about who asks.
    struct Asker {
        std::string id;
        std::string name;
        std::vector<std::string> labels;
    };

    virtual bool IsOffered() const { return false; }
    virtual void ShowQuestions(const Asker&) {}
    virtual int GetUnreadAnswerCount() const { return 0; }
};
