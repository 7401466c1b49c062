#include "store/purchase/QelIAPProduct.h"

#include "core/language/Language.h"
#include "core/text/QelLocalization.h"
#include "core/text/TextFormat.h"
#include "core/util/Strings.h"
#include "store/tables/StoreData.h"

namespace {

// Halves go to the even neighbour.
int ToCents(int64_t micros) {
    constexpr int64_t microsPerCent = 10'000;
    const int64_t cents = micros / microsPerCent;
    const int64_t twiceTheRest = micros % microsPerCent * 2;
    return static_cast<int>(cents +
                            (twiceTheRest > microsPerCent || (twiceTheRest == microsPerCent && cents % 2 == 1)));
}

}  // namespace

QelIAPProduct QelIAPProduct::Of(const PlatformStore::ProductDetail& detail) {
    const StoreData* package = StoreDataManager::Instance().GetDataByProductID(detail.productId, false);
    const int cents = ToCents(detail.priceMicros);
    const bool isBlank = Trim(detail.formattedPrice).empty();
    return {.productId = detail.productId,
            .title = detail.title,
            .description = detail.description,
            .priceInCentsUsd = package ? package->PriceInUSD : 0,
            .priceInCents = cents,
            .priceFormatted = isBlank ? QelIAPPriceFormatter::FormatCents(cents) : detail.formattedPrice,
            .currencyCode = detail.currencyCode};
}

std::string QelIAPPriceFormatter::FormatCents(int cents) {
    return fmt::format("${}{}{:02}", QelLocalization::GetFormattedNumber(cents / 100), EngineUtils::GetDecimalMark(),
                       cents % 100);
}

// Blanks may also stand between the digits: "1 234,50 €". Many stores write those that do not break a line.
std::string QelIAPPriceFormatter::changePriceFormat(std::string_view oldFormattedPrice, std::string_view newFormat) {
    constexpr std::string_view digits = "0123456789";
    std::string text(oldFormattedPrice);
    for (const char* unbreakableBlank : {"\u00a0", "\u202f"}) text = ReplaceAll(std::move(text), unbreakableBlank, " ");
    const std::string_view price = text;
    const size_t start = price.find_first_of(digits);
    const bool isFormatValid =
        newFormat.find("<symbol>") != newFormat.npos && newFormat.find("<price>") != newFormat.npos;
    if (start == price.npos || !isFormatValid) return std::string(oldFormattedPrice);

    const size_t end = price.find_last_of(digits) + 1;
    const std::string_view before = Trim(price.substr(0, start));
    const std::string_view after = Trim(price.substr(end));
    if (before.empty() == after.empty()) return std::string(oldFormattedPrice);
    const std::string withSymbol = ReplaceAll(std::string(newFormat), "<symbol>", before.empty() ? after : before);
    return ReplaceAll(withSymbol, "<price>", price.substr(start, end - start));
}

// English has no format of its own, and keeps what the store has written.
std::string QelIAPPriceFormatter::changePriceFormat(std::string_view oldFormattedPrice) {
    if (Language::CurrentLanguage() == LanguageCode::EN) return std::string(oldFormattedPrice);
    return changePriceFormat(oldFormattedPrice, QelLocalization::Get("!!STORE_PRICE_FORMAT"));
}
