#pragma once

#include "core/Singleton.h"

class Sidebar;

/// The column of links at the side of the map. It follows the offers, and adverts reach it here while the map is open.
class PVESidebarController : public Singleton<PVESidebarController> {
public:
    void Describe(Fields& f) override;
    void OnEnable() override;

    /// The popup of a rewarded video has closed, and its diamonds fly to their counter.
    void OnPopupClose(int rewardAmount);

private:
    void ResetLinkData();

    Ref<Sidebar> links;
};
