#pragma once

#include "engine/base/Log.h"
#include "engine/storage/Preferences.h"
#include "net/protocol/WireFields.h"
#include "profile/account/OfPlayer.h"

/// A request that must reach the server even if the game ends before. It is kept on this device until it is forgotten.
/// Several accounts may play here, and none may send the request of another, so each has its own.
template <class Request>
class KeptRequest {
public:
    explicit constexpr KeptRequest(std::string_view name) : name(name) {}

    /// Takes the place of an earlier one.
    void Keep(const Request& request) const {
        Preferences::SetString(GetKey(), WriteJson(ToWire(request)));
        Preferences::Save();
    }

    bool Exists() const { return Preferences::HasKey(GetKey()); }

    /// Forgets one that cannot be read.
    std::optional<Request> Find() const {
        if (!Exists()) return std::nullopt;
        try {
            return FromWire<Request>(ParseJsonOrThrow(Preferences::GetString(GetKey())));
        } catch (const std::exception& error) {
            Log::Warning("The stored request {} cannot be read: {}", GetKey(), error.what());
            Forget();
            return std::nullopt;
        }
    }

    void Forget() const {
        Preferences::DeleteKey(GetKey());
        Preferences::Save();
    }

private:
    std::string GetKey() const { return OfPlayer(name); }

    std::string_view name;
};
