#pragma once

/// While it lives, looking up `host` hangs, as on a network that has just gone away; but for ten seconds at most.
class SlowNameServer {
public:
    static constexpr const char* host = "slow.invalid";

    SlowNameServer();
    ~SlowNameServer();

    /// Whether a look-up is hanging right now.
    bool IsAsked() const;
};
