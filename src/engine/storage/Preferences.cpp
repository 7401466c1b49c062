/*
 * Keeps the preferences as one JSON object in memory, loaded from the user's folder when the store
 * is made. Getters look a key up in that object; setters and deletions go through `Change`, which
 * marks it unsaved and plans a delayed write. The delayed save, an explicit `Save` and the store's
 * destructor share one write, which is skipped when nothing has changed.
 */
#include "engine/storage/Preferences.h"

#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>

#include "engine/base/Log.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/ReadFile.h"
#include "engine/scene/World.h"
#include "engine/storage/UserFolder.h"

namespace json = boost::json;

namespace {

constexpr double saveDelay = 1;

class Store : public Object {
public:
    Store() {
        const std::optional<std::string> text = ReadWholeFile(file);
        if (!text) {
            std::error_code unknown;
            // A file that does not exist is a normal first start. One that exists, or whose
            // existence cannot be determined, must not be overwritten with an empty object.
            isUnreadable = std::filesystem::exists(file, unknown) || unknown;
            if (isUnreadable)
                Log::Warning("{} cannot be read; it stays as it is, and no change is saved", file.string());
            return;
        }
        json::error_code error;
        // A syntax error yields a null value, so the check for an object below catches both broken
        // text and valid JSON of another kind, such as a list.
        const json::value parsed = json::parse(*text, error, {}, {.allow_invalid_utf8 = true});
        if (parsed.is_object()) {
            values = parsed.get_object();
        } else {
            Log::Warning("{} is damaged; it is set aside and the preferences start afresh", file.string());
            std::error_code thenOverwritten;
            // If the rename fails, the loss is accepted: the next save replaces the damaged file.
            std::filesystem::rename(file, file.string() + ".damaged", thenOverwritten);
        }
    }

    ~Store() override { Save(); }

    const json::value& Get(std::string_view key) const {
        // One shared null stands for all missing keys, so that a reference can be returned either
        // way.
        static const json::value absent;
        const json::value* value = values.if_contains(key);
        return value ? *value : absent;
    }

    void Change(const std::function<void(json::object&)>& edit) {
        edit(values);
        unsaved = true;
        // The first change starts the timer; further ones within that second join the same write.
        if (!std::exchange(saveIsPlanned, true)) World::StartRoutine(SaveSoon());
    }

    bool Save() {
        // A failed write leaves `unsaved` set, so the next save tries again. With an unreadable
        // file, pending changes make this return false.
        if (unsaved && !isUnreadable) unsaved = !WriteFileAtomically(file, json::serialize(values));
        return !unsaved;
    }

private:
    Routine SaveSoon() {
        co_await RealSeconds(saveDelay);
        // Cleared so that the next change can plan another save.
        saveIsPlanned = false;
        Save();
    }

    const std::filesystem::path file = UserFolder::Locate("preferences.json");
    json::object values;
    bool isUnreadable = false;
    bool unsaved = false;
    bool saveIsPlanned = false;
};

const json::value& Get(std::string_view key) {
    return WorldService<Store>().Get(key);
}

void Set(std::string_view key, json::value value) {
    // The kind counts too: storing the fraction 1.0 over the whole number 1 is a change, since
    // `GetInt` and `GetFloat` tell them apart.
    if (Get(key).kind() == value.kind() && Get(key) == value) return;
    WorldService<Store>().Change([&](json::object& values) { values[key] = std::move(value); });
}

}  // namespace

std::string Preferences::GetString(std::string_view key, std::string_view fallback) {
    return std::string(Get(key).is_string() ? std::string_view(Get(key).get_string()) : fallback);
}

int Preferences::GetInt(std::string_view key, int fallback) {
    return Get(key).is_int64() ? int(Get(key).get_int64()) : fallback;
}

float Preferences::GetFloat(std::string_view key, float fallback) {
    return Get(key).is_double() ? float(Get(key).get_double()) : fallback;
}

bool Preferences::HasKey(std::string_view key) {
    // A key that the file sets to null counts as missing.
    return !Get(key).is_null();
}

void Preferences::SetString(std::string_view key, std::string_view value) {
    Set(key, json::string(value));
}

void Preferences::SetInt(std::string_view key, int value) {
    Set(key, value);
}

void Preferences::SetFloat(std::string_view key, float value) {
    // JSON has no number for infinity or NaN.
    if (!std::isfinite(value)) Throw("The preference {} cannot be {}", key, value);
    Set(key, value);
}

void Preferences::DeleteKey(std::string_view key) {
    WorldService<Store>().Change([key](json::object& values) { values.erase(key); });
}

void Preferences::DeleteAll() {
    WorldService<Store>().Change([](json::object& values) { values.clear(); });
}

bool Preferences::Save() {
    return WorldService<Store>().Save();
}
