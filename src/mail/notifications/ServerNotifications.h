#pragma once

#include <set>

#include "mail/rules/GRNotification.h"
#include "net/features/GameFeature.h"
#include "net/protocol/NotificationRecords.h"
#include "net/transport/QZServerOp.h"

/// What has happened to the player while he was away, such as another league. The server keeps it until it knows that
/// he has been told.
class ServerNotifications : public GameFeature {
public:
    static Ref<ServerNotifications> Instance() { return GameFeatureManager::Find<ServerNotifications>(); }
    std::string_view GetFeatureId() const override { return "notifications"; }

    /// Returns a request that has not run.
    static std::shared_ptr<QZServerOp> Fetch();
    /// Tells the player what he has not been told yet, the oldest first.
    void Receive(const NotificationsMessage& message);
    /// Empty for a gift, whose letter has words of its own.
    static std::string Describe(const GRNotification& notification);

    static bool Register(NotifyType type, std::string (*describe)(const GRNotification& news));

private:
    std::vector<GRNotification> TakeNew(const JsonArray& notifications);

    std::set<std::string> knownIds;
};

/// `std::string function(const GRNotification&)` says in words what has happened, for news of that `NotifyType`.
#define NEWS(type, function) \
    [[maybe_unused]] static const bool function##IsNews = ServerNotifications::Register(NotifyType::type, function)
