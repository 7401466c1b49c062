#include "server/testing/ChosenDamage.h"

#include <execinfo.h>
#include <unistd.h>

#include <csignal>

#include "core/codecs/Md5.h"
#include "core/codecs/ZipArchive.h"
#include "core/tables/ContentFolder.h"
#include "core/tables/Tables.h"
#include "engine/base/Log.h"
#include "net/protocol/TestRecords.h"
#include "server/frame/Handlers.h"
#include "server/frame/ServerConfig.h"
#include "server/testing/JsonDamage.h"

namespace {

constexpr std::string_view filesPath = "files/";
constexpr std::string_view archivesPath = "files/archives/";

struct State {
    bool isOn = false;
    DamageRequest order;
    DamageRequest::Reply sent;
    std::string told;
};

State& GetState() {
    static State state;
    return state;
}

/// Counts it, and tells whether this is what shall be damaged.
bool IsDue(const std::string& name) {
    State& state = GetState();
    const int count = ++state.sent.counts[name];
    return name == state.order.target && (state.order.occurrence == 0 || state.order.occurrence == count);
}

/// What is damaged in the same way each time is told once.
void Report(const std::string& what) {
    if (std::exchange(GetState().told, what) != what)
        Log::Info("Damage {}: {} {}", GetState().order.seed, GetState().order.target, what);
}

/// The same place each time that a message is sent.
void DamageValue(JsonValue& json) {
    std::mt19937 dice(GetState().order.seed);
    if (const std::string description = DamageJson(json, dice); !description.empty()) Report(description);
}

std::string DamageText(std::string_view text) {
    JsonValue json = ParseJsonOrThrow(text);
    DamageValue(json);
    return WriteJson(json);
}

/// `message` is [type, error code, payload...].
void VisitMessage(JsonValue& message) {
    JsonArray* parts = message.if_array();
    if (!parts || parts->size() < 2) return;
    const JsonValue& type = parts->front();
    if (!IsDue("message " + (type.is_string() ? std::string(type.get_string()) : WriteJson(type)))) return;
    JsonValue payload = JsonArray(parts->begin() + 2, parts->end());
    DamageValue(payload);
    parts->resize(2);
    parts->insert(parts->end(), payload.get_array().begin(), payload.get_array().end());
}

void VisitMessages(JsonArray& messages) {
    if (!messages.empty() && !messages.front().is_array()) return;
    for (JsonValue& message : messages) VisitMessage(message);
}

std::string VisitReply(std::string_view path, const std::string& body) {
    std::optional<JsonValue> json = ParseJson(body);
    JsonObject* fields = json ? json->if_object() : nullptr;
    if (!fields) return body;
    JsonValue* data = fields->if_contains("data");
    if (data && data->is_array()) {
        VisitMessages(data->get_array());
    } else if (IsDue(fmt::format("reply {}", path))) {
        DamageValue(*json);
    }
    return WriteJson(*json);
}

/// Each file of the archive counts as sent.
std::string VisitArchive(const std::string& bytes) {
    const ZipArchive archive(bytes);
    ZipArchive::Files files;
    bool isDamaged = false;
    for (const std::string& name : archive.GetNames()) {
        files[name] = archive.Read(name).value();
        if (!IsDue("content " + name)) continue;
        files[name] = DamageText(files[name]);
        isDamaged = true;
    }
    return isDamaged ? ZipArchive::Pack(files) : bytes;
}

OutgoingReply VisitFile(std::string_view path, OutgoingReply reply) {
    if (reply.status != 200) return reply;
    if (path.starts_with(archivesPath)) {
        reply.body = VisitArchive(reply.body);
        reply.headers["etag"] = '"' + Md5Sum(reply.body) + '"';
    } else if (IsDue(fmt::format("file {}", path))) {
        const bool isMissing = GetState().order.seed % 2 == 0;
        Report(isMissing ? "is missing" : "is empty");
        reply = isMissing ? OutgoingReply{.status = 404} : OutgoingReply{.headers = {{"etag", '"' + Md5Sum("") + '"'}}};
    }
    return reply;
}

/// The content as the server itself reads it, with the same damage as in the archive.
class DamagedContent : public TableSource {
public:
    explicit DamagedContent(std::filesystem::path folder) : content(std::move(folder)) {}

    std::optional<std::string> ReadTable(std::string_view fileName) const override {
        std::optional<std::string> text = content.ReadTable(fileName);
        const bool isTarget = GetState().order.target == fmt::format("content blueprints/{}", fileName);
        return text && isTarget ? DamageText(*text) : text;
    }

private:
    ContentFolder content;
};

void OnCrash(int number) {
    constexpr std::string_view heading = "The server crashed\n";
    std::ignore = write(STDERR_FILENO, heading.data(), heading.size());
    void* frames[64];
    backtrace_symbols_fd(frames, backtrace(frames, std::size(frames)), STDERR_FILENO);
    signal(number, SIG_DFL);
    raise(number);
}

/// The game writes to the same terminal, and fails if it logs an error; the server's are told apart by this.
void LogAsServer() {
    Log::Redirect([](Log::Level, std::string_view text) { fmt::print(stderr, "server: {}\n", text); });
    void* frame = nullptr;
    backtrace(&frame, 1);  // the first call loads a library, which the handler could not do safely
    for (const int number : {SIGSEGV, SIGBUS, SIGFPE, SIGABRT}) signal(number, OnCrash);
}

DamageRequest::Reply ChooseDamage(Call& call, const DamageRequest& request) {
    State& state = GetState();
    if (!std::exchange(state.isOn, true)) LogAsServer();
    state.order = request;
    if (request.alsoForServer) {
        Tables::UnloadAll();
        Tables::LoadAll(DamagedContent(call.config.contentFolder));
    }
    return state.sent;
}
HANDLER(ChooseDamage);

}  // namespace

OutgoingReply ChosenDamage::Apply(std::string_view path, OutgoingReply reply) {
    if (!GetState().isOn || reply.body.empty()) return reply;
    if (path.starts_with(filesPath)) return VisitFile(path, std::move(reply));
    reply.body = VisitReply(path, reply.body);
    return reply;
}

std::string ChosenDamage::ApplyToPush(std::string payload) {
    if (!GetState().isOn) return payload;
    JsonValue json = ParseJsonOrThrow(payload);
    if (json.is_array()) VisitMessages(json.get_array());
    if (json.is_object() && IsDue("push")) DamageValue(json);
    return WriteJson(json);
}
