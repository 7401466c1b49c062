#pragma once

#include <functional>
#include <optional>

class CurrencyData;

/// What a player does with an item outside a fight: the plate's caption, a text key, and the way there.
struct ItemUse {
    const char* caption;
    std::function<void()> go;

    /// None for what is only spent where its price stands, such as coins.
    static std::optional<ItemUse> Find(const CurrencyData& currency);
};
