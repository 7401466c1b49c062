/*
 * Compares the current message's token with the highest one seen for the same id.
 */
#include "profile/inventory/NewestAmounts.h"

#include "net/api/MessageToken.h"
#include "profile/PlayerInfoScript.h"

COMPONENT(NewestAmounts);

bool NewestAmounts::IsNews(const std::string& itemId) {
    const Ref<PlayerInfoScript> player = PlayerInfoScript::Instance();
    Ref<NewestAmounts> amounts = player->GetComponent<NewestAmounts>();
    if (!amounts) amounts = player->GetObject().AddComponent<NewestAmounts>();
    int64_t& newest = amounts->tokens[itemId];
    const int64_t token = MessageToken::Get();
    // Equal tokens pass, and so does 0, which leaves the stored one as it is. After 7, a 5 is
    // refused.
    if (token != 0 && token < newest) return false;
    newest = std::max(newest, token);
    return true;
}
