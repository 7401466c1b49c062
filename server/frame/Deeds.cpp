/*
 * Hands each deed to the registered listeners in order, before `Tell` returns. Payouts are
 * counted, not flagged, so with two held, the end of one leaves `IsPayingOut` true.
 */
#include "server/frame/Deeds.h"

#include "server/frame/Call.h"

namespace {

struct Payments {
    int running = 0;

    explicit Payments(Call&) {}
};

}  // namespace

void Deeds::Tell(Call& call, const Deed& deed) {
    for (const Listener listener : GetListeners()) listener(call, deed);
}

std::vector<Deeds::Listener>& Deeds::GetListeners() {
    static std::vector<Listener> listeners;
    return listeners;
}

Hold Deeds::PayOut(Call& call) {
    int& running = call.Use<Payments>().running;
    ++running;
    return Hold([&running] { --running; });
}

bool Deeds::IsPayingOut(Call& call) {
    return call.Use<Payments>().running > 0;
}
