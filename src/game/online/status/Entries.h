#pragma once
#include "game/online/link/MemStream.h"
#include "game/online/status/Status.h"

// For records that keep entries, each with the `Version` at which it was queued or last changed.
namespace Online {
// Writes a count, and calls `writeEntry` for each entry that is newer than the version that the receiver has
// acknowledged.
//
//     WritePendingEntries(write, acknowledged, stateIds, [&](const Statu& entry) { write.WriteInt(entry.stateId); });
template <class Entries, class WriteEntry>
void WritePendingEntries(MemWrite& write, std::uint32_t acknowledged, const Entries& entries, WriteEntry writeEntry,
                         std::size_t maxCount = MaxQueuedEvents) {
    const int countPosition = write.GetSize();
    write.WriteByte(0);

    std::size_t count = 0;
    for (const auto& entry : entries) {
        if (entry.Version <= acknowledged) continue;
        writeEntry(entry);
        if (++count == maxCount) break;
    }
    write.InsertByte(countPosition, static_cast<std::uint8_t>(count));
}

// Returns the version of the last entry that WritePendingEntries has room for, or the record's own if all fit. The
// entries are in the order of their versions.
template <class Entries>
std::uint32_t LastVersionThatFits(const Status& record, std::uint32_t acknowledged, const Entries& entries,
                                  std::size_t maxCount = MaxQueuedEvents) {
    std::size_t count = 0;
    for (const auto& entry : entries)
        if (entry.Version > acknowledged && ++count == maxCount) return entry.Version;
    return record.Version;
}

// Drops what the receiver has acknowledged from the front of a queue. For a client's records, which have one receiver.
template <class Queue>
void DropAcknowledgedEntries(std::uint32_t acknowledged, Queue& entries) {
    while (!entries.empty() && entries.front().Version <= acknowledged) entries.pop_front();
}

// Drops the entries whose `EndTime` has passed from the front of a queue, and those beyond what a body can count.
template <class Entry>
void DropExpiredEntries(std::vector<Entry>& entries, float now) {
    auto kept = entries.end() - static_cast<std::ptrdiff_t>(std::min(entries.size(), MaxQueuedEvents));
    while (kept != entries.end() && kept->EndTime < now) ++kept;
    entries.erase(entries.begin(), kept);
}
} // namespace Online
