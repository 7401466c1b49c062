/*
 * Keeps the purchases that are still to be awarded as one XML text in the preferences. Each change
 * reads the whole list, alters it and writes it back, for all players together; `ReadOf` only
 * filters what it returns. A text that cannot be read is moved to a second key, so that the next
 * write does not destroy it.
 */
#include "store/purchase/PendingPurchases.h"

#include <pugixml.hpp>
#include <sstream>

#include "engine/base/Log.h"
#include "engine/storage/Preferences.h"

namespace {

constexpr std::string_view listKey = "pendingPurchases";
constexpr std::string_view unreadableKey = "pendingPurchases.unreadable";
// These tags are part of what is stored. With another list tag an existing text would be set aside
// as unreadable, and with another record tag its purchases would be passed over without a warning.
constexpr char listTag[] = "ArrayOfPendingPurchase";
constexpr char recordTag[] = "PendingPurchase";

// Reading and writing share this list of names, so they cannot drift apart. A new field must be
// added here, or it is lost when the list is stored.
void ForEachField(auto& purchase, auto visit) {
    visit("m_ProductID", purchase.m_ProductID);
    visit("m_OfferID", purchase.m_OfferID);
    visit("m_PackageID", purchase.m_PackageID);
    visit("m_Receipt", purchase.m_Receipt);
    visit("m_Signature", purchase.m_Signature);
    visit("m_TransactionID", purchase.m_TransactionID);
    visit("m_CurrencyLocal", purchase.m_CurrencyLocal);
    visit("m_AnalyticsId", purchase.m_AnalyticsId);
    visit("m_AmountLocal", purchase.m_AmountLocal);
    visit("m_AmountUsd", purchase.m_AmountUsd);
    visit("m_PlayerID", purchase.m_PlayerID);
}

void Read(pugi::xml_text text, std::string& value) {
    value = text.as_string();
}

// A field missing from the record reads as 0, and a text as empty, so such a record still loads.
void Read(pugi::xml_text text, int& value) {
    value = text.as_int();
}

bool Write(const std::vector<PendingPurchase>& purchases) {
    pugi::xml_document document;
    pugi::xml_node list = document.append_child(listTag);
    for (const PendingPurchase& purchase : purchases) {
        pugi::xml_node record = list.append_child(recordTag);
        ForEachField(purchase, [&](const char* name, const auto& value) {
            record.append_child(name).text() = fmt::format("{}", value).c_str();
        });
    }
    std::ostringstream text;
    document.save(text, "", pugi::format_raw);
    Preferences::SetString(listKey, text.str());
    return Preferences::Save();
}

void SetAside(const std::string& text) {
    Log::Warning("The list of pending purchases cannot be read, and is kept under \"{}\"", unreadableKey);
    // The text is added to what was set aside earlier, and copied before its key is deleted.
    Preferences::SetString(unreadableKey, Preferences::GetString(unreadableKey) + text + "\n");
    Preferences::DeleteKey(listKey);
    Preferences::Save();
}

}  // namespace

// A receipt must come back byte for byte, so line ends and blanks stay as they are.
std::vector<PendingPurchase> PendingPurchases::ReadAll() {
    // By default the parser turns "\r\n" into "\n" and drops a value made only of blanks. Either
    // would change a signed text, so the first is switched off and such blanks are kept.
    constexpr unsigned verbatim = (pugi::parse_default & ~pugi::parse_eol) | pugi::parse_ws_pcdata_single;
    const std::string text = Preferences::GetString(listKey);
    std::vector<PendingPurchase> purchases;
    if (text.empty()) return purchases;
    pugi::xml_document document;
    if (!document.load_string(text.c_str(), verbatim) || !document.child(listTag)) {
        SetAside(text);
        return purchases;
    }
    for (const pugi::xml_node record : document.child(listTag).children(recordTag))
        ForEachField(purchases.emplace_back(),
                     [&](const char* name, auto& value) { Read(record.child(name).text(), value); });
    return purchases;
}

std::vector<PendingPurchase> PendingPurchases::ReadOf(std::string_view playerId) {
    std::vector<PendingPurchase> purchases = ReadAll();
    std::erase_if(purchases, [playerId](const PendingPurchase& purchase) { return purchase.m_PlayerID != playerId; });
    return purchases;
}

bool PendingPurchases::Add(const PendingPurchase& purchase) {
    // This must be the list of all players: `Write` replaces everything, and a filtered list would
    // erase the others' purchases.
    std::vector<PendingPurchase> purchases = ReadAll();
    // A signature that is already stored keeps its first record. The result tells only whether the
    // list was saved, so a repeated purchase also gives true.
    if (std::ranges::count(purchases, purchase.m_Signature, &PendingPurchase::m_Signature) == 0)
        purchases.push_back(purchase);
    return Write(purchases);
}

void PendingPurchases::Remove(const PendingPurchase& purchase) {
    std::vector<PendingPurchase> purchases = ReadAll();
    // At most one record goes, the first with this receipt; without a match the list is written
    // back as it was.
    const auto found = std::ranges::find(purchases, purchase.m_Receipt, &PendingPurchase::m_Receipt);
    if (found != purchases.end()) purchases.erase(found);
    Write(purchases);
}
