/*
 * Keeps the member list and each member's owner pointer in step, raising an event after each
 * change.
 */
#include "profile/inventory/Roster.h"

#include "superstars/rules/WrestlerItem.h"

Roster::~Roster() {
    for (const Member& member : members) member->SetOwner(nullptr);
}

void Roster::Add(Member wrestler) {
    wrestler->SetOwner(&owner);
    members.push_back(wrestler);
    added.Raise(wrestler);
}

void Roster::Remove(Member wrestler) {
    if (std::erase(members, wrestler) == 0) return;
    wrestler->SetOwner(nullptr);
    removed.Raise(wrestler);
}

void Roster::Become(const std::vector<Member>& wanted) {
    // Walks a copy, since Remove erases from the list itself.
    for (const Member& member : std::vector(members)) {
        if (std::ranges::find(wanted, member) == wanted.end()) Remove(member);
    }
    for (int to = 0; to < std::ssize(wanted); ++to) {
        // Everything before `to` already matches. A missing member is appended at `from`, then
        // rotated into place like any other: A B C becomes C A B with one move from 2 to 0.
        const int from = static_cast<int>(std::find(members.begin() + to, members.end(), wanted[to]) - members.begin());
        if (from == size()) Add(wanted[to]);
        if (from == to) continue;
        std::rotate(members.begin() + to, members.begin() + from, members.begin() + from + 1);
        moved.Raise(from, to);
    }
}
