#include "server/frame/Deeds.h"

void Deeds::Tell(Call& call, const Deed& deed) {
    for (const Listener listener : GetListeners()) listener(call, deed);
}

std::vector<Deeds::Listener>& Deeds::GetListeners() {
    static std::vector<Listener> listeners;
    return listeners;
}
