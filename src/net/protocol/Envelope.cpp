#include "net/protocol/Envelope.h"

#include "engine/base/Log.h"

namespace {

std::optional<YKMessageResponse> ReadMessage(const JsonValue& json) {
    const JsonArray* parts = json.if_array();
    if (!parts || parts->size() < 2) return std::nullopt;
    const JsonValue& type = (*parts)[0];
    boost::json::error_code badCode;
    const int errorCode = (*parts)[1].to_number<int>(badCode);
    if (badCode || !(type.is_string() || type.is_int64())) return std::nullopt;
    return YKMessageResponse{type.is_string() ? std::string(type.get_string()) : WriteJson(type), errorCode,
                             JsonArray(parts->begin() + 2, parts->end())};
}

JsonArray WriteMessage(const YKMessageResponse& message) {
    JsonArray parts{ToWire(message.type), message.errorCode};
    for (const JsonValue& element : message.payload.as_array()) parts.push_back(element);
    while (parts.back().is_null()) parts.pop_back();
    return parts;
}

}  // namespace

std::optional<Envelope> Envelope::Parse(std::string_view body) {
    std::optional<JsonValue> json = ParseJson(body);
    if (!json || !json->is_object()) return std::nullopt;
    Envelope envelope{.fields = std::move(json->get_object())};
    if (envelope.fields["success"] != JsonValue(true)) return std::nullopt;
    envelope.fields.stable_erase("success");

    const JsonValue* data = envelope.fields.if_contains("data");
    if (!data || !data->is_array()) return envelope;
    envelope.messages = ReadMessages(*data).value();
    envelope.fields.stable_erase("data");
    return envelope;
}

std::string Envelope::Write() const {
    JsonObject body{{"success", true}};
    for (const auto& field : fields) body.insert(field);
    if (body.contains("data")) {
        if (!messages.empty()) Throw("A reply with a field \"data\" cannot carry messages");
        return WriteJson(body);
    }
    body["data"] = WriteMessages(messages);
    return WriteJson(body);
}

std::string Envelope::WriteError(std::string_view reason) {
    return WriteJson(JsonObject{{"error", reason}});
}

std::optional<std::vector<YKMessageResponse>> Envelope::ReadMessages(const JsonValue& json) {
    const JsonArray* list = json.if_array();
    if (!list) return std::nullopt;
    const bool isSingle = !list->empty() && !list->front().is_array();
    std::vector<YKMessageResponse> messages;
    for (const JsonValue& element : isSingle ? std::span(&json, 1) : std::span(list->data(), list->size())) {
        if (std::optional<YKMessageResponse> message = ReadMessage(element)) {
            messages.push_back(std::move(*message));
        } else {
            Log::Warning("A malformed message is left out: {}", WriteJson(element).substr(0, 60));
        }
    }
    return messages;
}

JsonValue Envelope::WriteMessages(std::span<const YKMessageResponse> messages) {
    JsonArray list;
    for (const YKMessageResponse& message : messages) list.push_back(WriteMessage(message));
    return list;
}

int Envelope::GetErrorCode() const {
    const auto refused = std::ranges::find_if(messages, &YKMessageResponse::IsRefusal);
    return refused == messages.end() ? 0 : refused->errorCode;
}

const YKMessageResponse* Envelope::Find(MessageType type) const {
    const auto found = std::ranges::find(messages.rbegin(), messages.rend(), type, &YKMessageResponse::type);
    return found == messages.rend() ? nullptr : &*found;
}

const YKMessageResponse& Envelope::Require(MessageType type) const {
    const YKMessageResponse* message = Find(type);
    if (!message) Throw("The reply lacks the message {}", type);
    return *message;
}
