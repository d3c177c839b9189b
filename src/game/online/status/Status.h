#pragma once
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

// The state that the peers of a fight agree on is kept in records, grouped in entities: one for each unit, two for each
// player, two for the room. The side that writes a record stamps each change with its entity's next version, and sends
// what the other side hasn't acknowledged. Offline no version ever moves.
namespace Online {
class MemReader;
class MemWrite;
class StatusEntity;

DEFINE_ENUM(StatusType, std::uint8_t, Damage, PlayerLocal, PlayerServer, Room, Global)

inline constexpr std::size_t MaxQueuedEvents = 254; // what one body can count
inline constexpr float EventLifeSeconds = 3;        // after that, a queued event is neither sent nor replayed

// One record. The room server writes it, unless it is a ClientStatus.
class Status {
  public:
    Status() = default;
    Status(const Status&) = delete;
    Status& operator=(const Status&) = delete;
    virtual ~Status() = default;

    // Appends the body for a receiver who has acknowledged this version of the entity. Records that queue entries
    // override it to write only those that she lacks; the others always write all of their state.
    virtual void WriteSince(std::uint32_t acknowledged, MemWrite& write) { Write(write); }

    // Reads the body, and applies it.
    virtual void Read(MemReader& reader) {}

    // Returns the version that this body brings the receiver to: below Version if it has no room for all entries.
    virtual std::uint32_t VersionOfBody(std::uint32_t acknowledged) const { return Version; }

    // Returns the fields to their first values.
    virtual void Reset() {}

    // Returns true if only the entity's own player receives the record.
    virtual bool isOnlyOwner() const { return false; }

    virtual bool IsServerStatus() const { return true; }

    // Stamps a change, if this process is the one that writes the record.
    void UpdateVersion();
    // Counts an event that the server queues (pass 0), or on a client adopts the order of a received one.
    void UpdateOrder(std::uint16_t order);

    // Returns true if an event with this order comes after the one with `last`. Orders wrap around.
    static constexpr bool IsLaterOrder(std::uint16_t order, std::uint16_t last) {
        return static_cast<std::int16_t>(order - last) > 0;
    }

    StatusEntity& Owner() const { return *owner; }

    std::uint8_t Type = 0;     // its slot in the entity
    std::uint32_t Version = 0; // the entity's, at the last change
    std::uint16_t Order = 0;

  protected:
    // Appends the record's whole state.
    virtual void Write(MemWrite& write) {}

    // Stores a value and stamps the change, unless the field holds that value already, or a vector near it.
    template <class T>
    void Change(T& field, const T& value) {
        if constexpr (requires { Near(field, value); }) {
            if (Near(field, value)) return;
        } else {
            if (field == value) return;
        }
        field = value;
        UpdateVersion();
    }

  private:
    friend class StatusEntity;
    StatusEntity* owner = nullptr; // it contains the record and never moves
};

// A record of a player's input, which her client writes.
class ClientStatus : public Status {
  public:
    bool IsServerStatus() const override { return false; }
};

class StatusEntity {
  public:
    // Where the bytes of a body lie that MessageSyncStatus has written in a step, and for whom they are right.
    struct EncodedBody {
        std::uint64_t step = 0;
        std::uint32_t version = 0;
        std::uint32_t acknowledged = 0;
        bool isForOwner = false;
        int start = 0;
        int size = 0;
    };

    StatusEntity(const StatusEntity&) = delete;
    StatusEntity& operator=(const StatusEntity&) = delete;
    virtual ~StatusEntity() = default;

    // Returns the key under which acknowledgements are kept.
    static constexpr int GetStatusId(StatusType type, int index) {
        return index | static_cast<int>(type) << StatusIdIndexBits;
    }

    static constexpr std::pair<StatusType, std::uint16_t> SplitStatusId(int id) {
        return {static_cast<StatusType>(id >> StatusIdIndexBits), static_cast<std::uint16_t>(id)};
    }

    virtual std::uint16_t GetOwnerIndex() const { return 0; }

    // Resets every record and sets all versions to 0.
    void Reset();
    // Applies a received record if it is newer than the one held. Returns false if it was not read, or failed.
    virtual bool Dispatch(std::uint8_t type, std::uint32_t version, MemReader& reader);

    // Makes a record in the slot that its class names.
    template <class Record>
    Record& CreateRecord() {
        records[static_cast<std::size_t>(Record::Slot)] = NewRecord<Record>();
        return Get<Record>();
    }

    // By type number; null where a number has no record.
    const std::vector<std::unique_ptr<Status>>& Records() const { return records; }

    std::uint32_t Version = 0;
    std::vector<EncodedBody> encodedBodies;

    DESCRIBE(StatusEntity, (), GetOwnerIndex, Version)

  protected:
    template <class Slot>
    explicit StatusEntity(Slot count) : records(static_cast<std::size_t>(count)) {}

    template <class... Record>
    void CreateRecords() {
        (CreateRecord<Record>(), ...);
    }

    template <class Record>
    std::unique_ptr<Record> NewRecord() {
        auto record = std::make_unique<Record>();
        record->Type = static_cast<std::uint8_t>(Record::Slot);
        record->owner = this;
        return record;
    }

    // Lets the record read its body. Logs what it throws, and then returns false.
    static bool Read(Status& record, MemReader& reader);

    template <class Record>
    Record& Get() const {
        return static_cast<Record&>(*records[static_cast<std::size_t>(Record::Slot)]);
    }

  private:
    static constexpr int StatusIdIndexBits = 26;

    std::vector<std::unique_ptr<Status>> records;
};
} // namespace Online
