/*
 * Plays the part of a store with a product table, a dialog and a JSON file. `PurchaseProduct`
 * shows a `LocalTill` and waits for a button; only a paid choice writes a signed receipt to the
 * file. `QueryInventory` reads the file back, so a purchase is reported as owned, in later runs
 * too, until `Consume` takes it out. The dialog holds only the choice, and the routine that opened
 * it acts on it.
 */
#include "store/purchase/LocalStore.h"

#include "core/json/FieldReaders.h"
#include "core/util/Guid.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/ReadFile.h"
#include "engine/routines/Waits.h"
#include "engine/storage/UserFolder.h"
#include "engine/templates/Fields.h"
#include "engine/templates/Templates.h"
#include "engine/text/Label.h"
#include "net/transport/JVSettings.h"
#include "store/purchase/QelIAPProduct.h"
#include "store/rules/Receipt.h"
#include "store/tables/StoreData.h"
#include "ui/framework/input/BackButtonManager.h"
#include "ui/framework/input/InputLock.h"

namespace {

using Payment = PlatformStore::Payment;

constexpr std::string_view ownedFile = "local_store.json";
// Prices in the table are in cents, and a unit of currency has a million micros: 499 cents become
// 4,990,000. The 64 bits keep the product from overflowing for high prices.
constexpr int64_t microsPerCent = 10'000;

/// The stand-in's dialog. It lies above everything, and takes input although the game has locked it.
class LocalTill : public Component {
public:
    // Empty until the player decides; the purchase routine looks at it once a frame.
    std::optional<Payment::Result> choice;

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, title, price);
        ACTIONS(f, OnClickBuy, OnClickCancel, OnClickFail);
    }

    // The back key counts as a cancel, so the dialog can be left without finding its button.
    void Show(const PlatformStore::ProductDetail& product) {
        title->SetText(product.title);
        price->SetText(QelIAPPriceFormatter::changePriceFormat(product.formattedPrice));
        bypass.emplace();
        BackButtonManager::SetTakesBackKey({this, &LocalTill::OnClickCancel}, true);
    }

    // The bypass must not outlast the dialog, or input would keep getting past the game's lock.
    void OnDisable() override { bypass.reset(); }

private:
    // The first choice stands. If Buy and the back key arrive before the routine looks, the
    // purchase is still paid.
    void Choose(Payment::Result result) { choice = choice.value_or(result); }
    void OnClickBuy() { Choose(Payment::Result::Paid); }
    void OnClickCancel() { Choose(Payment::Result::Canceled); }
    void OnClickFail() { Choose(Payment::Result::Failed); }

    Ref<Label> title, price;
    std::optional<InputLock::Bypass> bypass;
};

// Rows of the table may lack a product id, so an empty search gives nothing even if it matches
// such a row.
std::optional<PlatformStore::ProductDetail> FindProduct(std::string_view productId) {
    const StoreData* package = StoreDataManager::Instance().GetDataByProductID(productId, false);
    if (!package || productId.empty()) return std::nullopt;
    return PlatformStore::ProductDetail{.productId = package->ProductID_Google,
                                        .title = package->Name,
                                        .description = package->Description,
                                        .formattedPrice = QelIAPPriceFormatter::FormatCents(package->PriceInUSD),
                                        .currencyCode = "USD",
                                        .priceMicros = package->PriceInUSD * microsPerCent};
}

// The whole list is replaced at once, so a write that breaks off leaves the earlier file and its
// purchases in place.
bool WriteOwned(const std::vector<PlatformStore::Purchase>& owned) {
    JsonArray list;
    for (const auto& [receipt, signature] : owned)
        list.push_back(JsonObject{{"receipt", receipt}, {"signature", signature}});
    return WriteFileAtomically(UserFolder::Locate(ownedFile), WriteJson(list));
}

// Paid is returned only once the purchase is in the file; a failed write gives just the error. The
// new id in each receipt makes two purchases of one product differ, and with them the signatures
// by which `Consume` finds them.
Payment TakePayment(const std::string& productId, const std::string& developerPayload) {
    const std::string receipt = Receipt{NewGuid(), JVSettings::bundleIdentifier, productId, developerPayload}.ToText();
    std::vector<PlatformStore::Purchase> owned = LocalStore::ReadOwned();
    owned.push_back({receipt, Receipt::Sign(receipt, JVSettings::storeKey)});
    if (!WriteOwned(owned)) return {.error = "The purchase cannot be stored"};
    return {Payment::Result::Paid, owned.back()};
}

}  // namespace

COMPONENT(LocalStore);
COMPONENT(LocalTill);

// A missing file, broken JSON or anything but an array counts as owning nothing. Entries that are
// no objects are skipped, and a missing text is read as empty.
std::vector<PlatformStore::Purchase> LocalStore::ReadOwned() {
    std::vector<Purchase> owned;
    const std::optional<JsonValue> list = ParseJson(ReadWholeFile(UserFolder::Locate(ownedFile)).value_or("[]"));
    if (!list || !list->is_array()) return owned;
    for (const JsonValue& entry : list->get_array()) {
        if (const JsonObject* purchase = entry.if_object())
            owned.push_back(
                {QZUtils::LoadString(*purchase, "receipt", ""), QZUtils::LoadString(*purchase, "signature", "")});
    }
    return owned;
}

// Like a real store, it never answers within the frame in which it was asked.
Routine LocalStore::QueryInventory(std::vector<std::string> productIds, Inventory* inventory) {
    co_await NextFrame();
    inventory->owned = ReadOwned();
    // Ids that the table does not have are left out of the details without an error.
    for (const std::string& productId : productIds) {
        if (const auto product = FindProduct(productId)) inventory->details.push_back(*product);
    }
}

// The player may take as long as he likes, so this is no `Until`, which would tell the log.
Routine LocalStore::PurchaseProduct(std::string productId, std::string developerPayload, Payment* payment) {
    const std::optional<ProductDetail> product = FindProduct(productId);
    if (!product) {
        payment->error = "The store has no such product";
        co_return;
    }
    const Ref<LocalTill> till = Instantiate("store/local-till", GetObject())->GetComponent<LocalTill>();
    // The hold also removes the dialog if the routine is stopped while it waits. The test is there
    // because the dialog may be gone by then.
    Hold shown([till] {
        if (till) Destroy(till->GetObject());
    });
    till->Show(*product);
    while (!till->choice) co_await NextFrame();

    if (till->choice == Payment::Result::Paid) {
        *payment = TakePayment(productId, developerPayload);
    } else {
        *payment = {.result = *till->choice, .error = "Chosen in the stand-in's dialog"};
    }
    // The dialog goes before the last wait, so it is no longer asked for anything when the caller
    // gets the result.
    shown.Release();
    co_await NextFrame();
}

Routine LocalStore::Consume(Purchase purchase) {
    co_await NextFrame();
    // The list is read after the wait and written without another, so a purchase added in the
    // meantime is not lost. Consuming the same purchase twice finds nothing the second time and
    // leaves the file alone.
    std::vector<Purchase> owned = ReadOwned();
    if (std::erase_if(owned, [&](const Purchase& other) { return other.signature == purchase.signature; }) > 0)
        WriteOwned(owned);
    co_await NextFrame();
}
