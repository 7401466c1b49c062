#pragma once

#include "net/protocol/WireFields.h"
#include "profile/PlayerInfoScript.h"

template <class Record>
class SavePartOf : public SavePart {
public:
    Record record;

    SavePartOf() : SavePart(Record::saveKey) {}

    JsonObject Write() const override {
        if constexpr (requires { record.ToDict(); })
            return record.ToDict();
        else
            return std::move(ToWire(record).as_object());
    }

    void Read(const JsonValue& stored) override {
        Record read;
        if constexpr (requires { read.LoadFromDict(stored.as_object()); })
            read.LoadFromDict(stored.as_object());
        else
            read = FromWire<Record>(stored);
        record = std::move(read);
    }
};

template <class Record>
inline const size_t savePartIndex = SavePart::Register([]() -> std::unique_ptr<SavePart> {
    return std::make_unique<SavePartOf<Record>>();
});

/// A feature's part of the current player's save, to read and change. `Record` names its section with
/// `static constexpr std::string_view saveKey`, which several records may share if their keys differ. It has a
/// `Describe` like a payload record, or `ToDict` and `LoadFromDict`. A new player's is `Record{}`.
template <class Record>
Record& Saved() {
    SavePart& part = *PlayerInfoScript::Instance()->SaveData.Parts.at(savePartIndex<Record>);
    return static_cast<SavePartOf<Record>&>(part).record;
}
