#pragma once

#include "store/purchase/PlatformStore.h"

/// A product of the platform's store, with its price.
struct QelIAPProduct {
    std::string productId;
    std::string title;
    std::string description;
    /// That of the package in the store's table.
    int priceInCentsUsd = 0;
    /// In hundredths of the local currency.
    int priceInCents = 0;
    std::string priceFormatted;
    std::string currencyCode;

    static QelIAPProduct Of(const PlatformStore::ProductDetail& detail);
};

namespace QelIAPPriceFormatter {

/// As in "$1,234.50", with the separators of the player's language.
std::string FormatCents(int cents);
/// Puts the symbol and the number of a price into a format with "<symbol>" and "<price>". The price stays as it is
/// when the format lacks either, or when it has no symbol or one on each side.
std::string changePriceFormat(std::string_view oldFormattedPrice, std::string_view newFormat);
/// The same with the format of the player's language.
std::string changePriceFormat(std::string_view oldFormattedPrice);

}  // namespace QelIAPPriceFormatter
