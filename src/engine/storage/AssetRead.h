#pragma once

#include <future>
#include <optional>
#include <string>
#include <string_view>

/// An asset being read on a worker thread: `co_await Until([&] { return read.IsDone(); });`
class [[nodiscard]] AssetRead {
public:
    explicit AssetRead(std::string_view path);

    /// Never in the frame in which it began, so the caller always has time to note that it is waiting.
    bool IsDone() const;
    /// None for a file that is missing or cannot be read. Throws before the read is done.
    const std::optional<std::string>& GetBytes() const;

private:
    uint64_t startFrame;
    std::shared_future<std::optional<std::string>> bytes;
};
