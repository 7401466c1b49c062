#pragma once

#include <functional>
#include <utility>

/// Keeps something in force (a lock, lowered music, a time scale) and undoes it when let go, whoever stopped
/// the work that held it.
class [[nodiscard]] Hold {
public:
    Hold() = default;
    explicit Hold(std::function<void()> undo) : undo(std::move(undo)) {}
    Hold(Hold&& other) noexcept : undo(std::exchange(other.undo, nullptr)) {}
    Hold& operator=(Hold&& other) noexcept {
        const Hold replaced(std::exchange(undo, std::exchange(other.undo, nullptr)));
        return *this;
    }
    ~Hold() { Release(); }

    explicit operator bool() const { return undo != nullptr; }
    /// This mostly runs inside a destructor, so what the undoing throws is logged.
    void Release();

private:
    std::function<void()> undo;
};
