#pragma once

#include <filesystem>

#include "engine/base/Hold.h"

// Locks between processes. The system lets go of a lock when its process ends, however that happens. The file is made
// if need be; these throw when it cannot be.

enum class LockMode { Shared, Exclusive };

/// Waits until the lock can be had.
Hold LockFile(const std::filesystem::path& file, LockMode mode);
/// An exclusive lock, or an empty hold while somebody else has any lock on the file.
Hold TryLockFile(const std::filesystem::path& file);
