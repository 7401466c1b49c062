#pragma once

#include "engine/files/TemporaryFolder.h"
#include "net/protocol/Envelope.h"
#include "net/protocol/RequestForm.h"
#include "net/protocol/TestRecords.h"
#include "net/transport/LocalServer.h"

/// A local server with the test controls. `JVSettings` points at it. Each control has taken effect when it returns, and
/// throws when it cannot.
class PrivateServer {
public:
    /// For one test or play: with a fresh folder, always at the same time of the same day.
    PrivateServer();
    /// For a developer, who finds the state of this folder again, and may play with several programs.
    explicit PrivateServer(const std::filesystem::path& folder);
    ~PrivateServer();

    /// The one that lives now. Throws if there is none.
    static PrivateServer& Get();
    static bool Exists();

    /// A second program can play on the same server with this.
    const std::filesystem::path& GetFolder() const { return process.GetFolder(); }

    /// Its state, its clock and its port are the same after the next `Start`.
    void Kill() { process.Kill(); }
    void Start();

    /// The client's copy of the clock follows at once.
    void MoveClock(std::chrono::seconds forward) { Control(MoveClockRequest{static_cast<int>(forward.count())}); }
    void SeedDice(uint32_t seed) { Control(SeedDiceRequest{seed}); }
    /// To the player who is logged in, who hears of it as of a push.
    void Give(std::string itemId, int amount = 1);
    void Spoil(const SpoilRequest& fault) { Control(fault); }
    void StopSpoiling() { Control(SpoilRequest{.times = 0}); }
    DamageRequest::Reply Damage(const DamageRequest& damage) { return Ask(damage); }
    /// Of the player who is logged in.
    ListBelongingsRequest::Reply ListBelongings();

private:
    template <class Request>
    std::string Control(const Request& request) {
        return Post(Request::path, RequestForm::Of(request));
    }
    template <class Request>
    typename Request::Reply Ask(const Request& request) {
        const std::string reply = Control(request);
        return Envelope::Parse(reply).value().Read<typename Request::Reply>();
    }
    std::string Post(std::string_view path, RequestForm form);

    std::optional<TemporaryFolder> temporaryFolder;
    LocalServer process;
};
