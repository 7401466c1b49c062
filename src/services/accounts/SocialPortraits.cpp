/*
 * Answers portrait requests from a small cache or through a queue of limited loads. Load queues
 * what Find does not have, BeginLoads starts requests while places are free, and each finished
 * load stores its picture, answers and starts the next.
 */
#include "services/accounts/SocialPortraits.h"

#include "engine/base/Hold.h"
#include "resources/loading/QelResourceManager.h"

COMPONENT(SocialPortraits);

void SocialPortraits::Load(std::string name, Callback<SpritePtr> answer) {
    if (const SpritePtr picture = Find(name)) return answer(picture);
    waiting.push_back({std::move(name), std::move(answer)});
    BeginLoads();
}

void SocialPortraits::BeginLoads() {
    while (loadsUnderWay < mostLoadsAtOnce && !waiting.empty()) {
        const Request request = std::move(waiting.front());
        waiting.pop_front();
        ++loadsUnderWay;
        // A load that is stopped never calls back, so its place is freed when its callback goes.
        const auto place = std::make_shared<Hold>([portraits = Ref(this)] {
            if (portraits) --portraits->loadsUnderWay;
        });
        const auto loaded = [this, request, place](SpritePtr picture) {
            // The running callback still holds its place, so it is released by hand before
            // BeginLoads counts the free ones.
            place->Release();
            if (picture) Keep(request.name, picture);
            request.answer(picture);
            BeginLoads();
        };
        QelResourceManager::Instance()->StartLoadResourceRoutine<SpritePtr>(
            QelResourceManager::MakeLooseRequest("portraits/" + request.name), {this, loaded});
    }
}

SpritePtr SocialPortraits::Find(std::string_view name) {
    const auto found = std::ranges::find(kept, name, &Portrait::name);
    if (found == kept.end()) return nullptr;
    // The hit moves to the front and the others keep their order: from A, B, C, asking for C gives
    // C, A, B.
    std::rotate(kept.begin(), found, found + 1);
    return kept.front().picture;
}

void SocialPortraits::Keep(const std::string& name, SpritePtr picture) {
    // Find has moved an older entry of that name to the front, so this drops exactly that one.
    if (Find(name)) kept.pop_front();
    kept.push_front({name, std::move(picture)});
    if (kept.size() > capacity) kept.pop_back();
}
