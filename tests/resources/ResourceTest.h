#pragma once

#include "engine/files/Assets.h"
#include "engine/files/AtomicFile.h"
#include "engine/storage/UserFolder.h"
#include "resources/loading/IAlertService.h"
#include "resources/loading/QelResourceManager.h"
#include "support/SceneTest.h"

/// A server and a player who answer only when the test says so.
class FakeBundleSource : public Component, public IBundleSource, public IAlertService {
public:
    bool HoldsResource(std::string_view fullPath) const override { return fullPath == heldPath; }
    void LoadAssetBundle(const BundleRequest& bundle, Completion loaded) override {
        requested.push_back(bundle.name);
        downloads.push_back(loaded);
    }
    void QueueUnload(std::string_view name) override { queuedUnloads.emplace_back(name); }
    void UnloadQueuedAssetBundles() override { ++unloadCount; }
    void ShowAlert(std::string, std::string body, std::string, Completion closed) override {
        alerts.push_back(body);
        openAlert = closed;
    }

    void FinishDownloads(Outcome outcome) {
        for (const Completion& download : std::exchange(downloads, {})) download.Finish(outcome);
    }

    std::string heldPath;
    std::vector<std::string> requested;
    std::vector<std::string> queuedUnloads;
    std::vector<std::string> alerts;
    std::vector<Completion> downloads;
    Completion openAlert;
    int unloadCount = 0;
};

/// A scene test with the resource manager, files of its own and, if it asks for one, a server.
class ResourceTest : public SceneTest {
protected:
    using Names = std::vector<std::string>;

    Hold ownAssets = Assets::AddRoot(UserFolder::GetPath());

    static void WriteAsset(const std::string& path, std::string_view text) {
        EXPECT_TRUE(WriteFileAtomically(UserFolder::Locate(path), text));
    }

    FakeBundleSource& AddServer() {
        resources.useLocalResources = false;
        return *SceneObject::Create("Server")->AddComponent<FakeBundleSource>();
    }

    /// Notes the picture's name in `heard`.
    Callback<SpritePtr> Listen() {
        return {&resources, [this](SpritePtr picture) { heard.push_back(picture ? picture->GetName() : "none"); }};
    }

    QelResourceManager& resources = *QelResourceManager::Instance();
    Names heard;
};
