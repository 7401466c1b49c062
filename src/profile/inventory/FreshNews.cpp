#include "profile/inventory/FreshNews.h"

#include "net/api/MessageToken.h"
#include "profile/PlayerInfoScript.h"

COMPONENT(FreshNews);

bool FreshNews::IsFresh(std::string_view subject) {
    const Ref<PlayerInfoScript> player = PlayerInfoScript::Instance();
    Ref<FreshNews> news = player->GetComponent<FreshNews>();
    if (!news) news = player->GetObject().AddComponent<FreshNews>();
    int64_t& newest = news->tokens[std::string(subject)];
    const int64_t token = MessageToken::Get();
    if (token != 0 && token < newest) return false;
    newest = std::max(newest, token);
    return true;
}
