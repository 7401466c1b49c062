/*
 * Carries a notice from the queue to its completion and, if it persists, to JSON and back.
 * `PopulateAndContinue` fills the node and queues it; it ends through `NoticeComplete`, called
 * directly or when the last hold from `ClaimScreen` goes, or through `Drop`. Saved nodes are
 * recreated by a registry of creators, looked up by the saved type name.
 */
#include "ui/framework/notices/BasicNoticeNode.h"

#include "core/json/FieldReaders.h"
#include "ui/framework/notices/GameNoticeManager.h"

namespace {

// A local static exists from its first use, so kinds can register from static initialisers in
// whatever order they run. The keys are views, so their text must outlive the map.
auto& GetKinds() {
    static std::map<std::string_view, BasicNoticeNode::Pointer (*)()> kinds;
    return kinds;
}

/// By its name or its number.
std::optional<GameNoticeTriggerContext> ReadContext(const JsonObject& json) {
    const auto& contexts = GetEnumNames(GameNoticeTriggerContext::Immediately).values;
    if (const auto number = QZUtils::TryLoadNullableInt(json, "TriggerContext")) {
        if (*number >= 0 && *number < std::ssize(contexts)) return contexts[*number];
    }
    const JsonValue* name = json.if_contains("TriggerContext");
    return name && name->is_string() ? ParseEnum<GameNoticeTriggerContext>(name->get_string()) : std::nullopt;
}

}  // namespace

void BasicNoticeNode::PopulateAndContinue(GameNoticeData data) {
    noticeData = std::move(data);
    GameNoticeManager::Instance()->AddNoticeNodeToQueue(shared_from_this());
}

void BasicNoticeNode::NoticeComplete() {
    if (std::exchange(isComplete, true)) return;
    // The queue may let go of the last reference while it is told.
    const Pointer keptAlive = shared_from_this();
    Guarded(nullptr, "Completing the notice " + noticeData.ID, [&] { OnNoticeComplete(); });
    noticeData.onNoticeComplete.Done();
    if (const auto queue = GameNoticeManager::Instance()) queue->OnNodeComplete(*this);
}

void BasicNoticeNode::Drop() {
    isComplete = true;
    noticeData.onNoticeComplete = {};
}

Hold BasicNoticeNode::ClaimScreen() {
    ++screenCount;
    // Weak, so a hold does not keep the node alive. Of two holds, the first release leaves 1 and
    // the second completes the node, unless a request is still under way.
    return Hold([weak = weak_from_this()] {
        const Pointer node = weak.lock();
        if (node && --node->screenCount == 0 && !node->AwaitsServer()) node->NoticeComplete();
    });
}

JsonObject BasicNoticeNode::Serialize() const {
    JsonObject json;
    if (!noticeData.shouldNoticePersist) return json;
    // Written first, so that the common keys win over a kind's keys of the same name.
    WriteOwnKeys(json);
    json["Type"] = GetTypeName(typeid(*this));
    json["ID"] = noticeData.ID;
    json["Priority"] = noticeData.priority;
    json["TriggerContext"] = GetEnumName(noticeData.triggerContext);
    return json;
}

BasicNoticeNode::Pointer BasicNoticeNode::Deserialize(const JsonObject& json) {
    const auto kind = GetKinds().find(QZUtils::LoadString(json, "Type", ""));
    const auto context = ReadContext(json);
    if (kind == GetKinds().end() || !context) return nullptr;
    const Pointer node = kind->second();
    node->ReadOwnKeys(json);
    node->noticeData = {.ID = QZUtils::LoadString(json, "ID", ""),
                        .priority = QZUtils::LoadInt(json, "Priority", 1),
                        .shouldNoticePersist = true,
                        .triggerContext = *context};
    return node;
}

bool BasicNoticeNode::RegisterKind(std::string_view type, Pointer (*create)()) {
    return GetKinds().emplace(type, create).second;
}
