#pragma once

#include <memory>
#include <vector>

#include "engine/base/Event.h"

class IWrestlerOwner;
class WrestlerItem;

/// The player's superstars in display order. Screens follow its changes one by one, so they need not rebuild.
class Roster {
public:
    using Member = std::shared_ptr<WrestlerItem>;

    Event<const Member&> added;
    Event<const Member&> removed;
    /// With the old and the new position.
    Event<int, int> moved;

    /// A superstar belongs to `owner` for as long as it is a member.
    explicit Roster(const IWrestlerOwner& owner) : owner(owner) {}
    Roster(const Roster&) = delete;
    ~Roster();

    const std::vector<Member>& GetAll() const { return members; }
    auto begin() const { return members.begin(); }
    auto end() const { return members.end(); }
    bool empty() const { return members.empty(); }
    int size() const { return static_cast<int>(members.size()); }
    const Member& operator[](int position) const { return members.at(position); }

    void Add(Member wrestler);
    void Remove(Member wrestler);
    /// Adds, removes and moves members until the roster equals `wanted`.
    void Become(const std::vector<Member>& wanted);

private:
    const IWrestlerOwner& owner;
    std::vector<Member> members;
};
