#pragma once

/// The lock files in a local server's folder, by which the server and its games know of each other.
namespace ServerFolder {
/// The running server has it.
inline constexpr char serverLock[] = "server.lock";
/// All games share it. The server ends when it can have it for itself.
inline constexpr char gamesLock[] = "games.lock";
/// A game has it while it looks for the server and starts one.
inline constexpr char startLock[] = "start.lock";
}  // namespace ServerFolder
