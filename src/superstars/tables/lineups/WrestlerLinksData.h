#pragma once

#include "core/tables/DataManager.h"
#include "core/util/NamedEnum.h"

class EraAndStableData;

NAMED_ENUM(SSLinkCategory, Era, Shatter, NoLink);

/// A tie between wrestlers that earns their line-up a bonus. With both groups it is the link of that pair. With one
/// it makes that group a member of an open link, which any two members share.
class WrestlerLinksData : public LoadableData {
public:
    std::string SS1;
    std::string SS2;
    /// The id of the `EraAndStableData` that says what the link grants. It begins with the category.
    std::string LinkID;
    SSLinkCategory Category = SSLinkCategory::NoLink;

    void Populate(const JsonObject& row) override;

    bool Names(std::string_view groupID) const { return !groupID.empty() && (SS1 == groupID || SS2 == groupID); }
    bool IsOpenLinkOf(std::string_view groupID) const { return Names(groupID) && (SS1.empty() || SS2.empty()); }
};

class WrestlerLinksDataManager : public DataManager<WrestlerLinksDataManager, WrestlerLinksData> {
public:
    struct Partner {
        /// This is empty for an open link that is no era.
        std::string groupID;
        std::string linkID;

        bool operator==(const Partner&) const = default;
    };

    WrestlerLinksDataManager();

    /// Whether a row with that link names the group.
    bool DoesWrestlerHaveLink(std::string_view groupID, std::string_view linkID) const;

    /// For `Era`, all members of the group's era, itself included; else those whom its rows name. A group that
    /// stands in no row has no partners.
    std::vector<Partner> GetSSListForCategory(std::string_view groupID, SSLinkCategory category) const;
    /// Whether the group has a partner under that link.
    bool IsSSHasLink(std::string_view groupID, std::string_view linkID) const;
    /// The links under which the group has partners, each once, the era first.
    std::vector<const EraAndStableData*> GetSSLinkList(std::string_view groupID) const;

private:
    std::string FindEra(std::string_view groupID) const;
    std::vector<Partner> GetAllPartners(std::string_view groupID) const;
};
