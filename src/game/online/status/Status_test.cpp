/*
 * Checks when a record's version is stamped and when an incoming one is accepted, on an entity of
 * three one-number records. Set leads to Change, which stamps only online and only for the side
 * that writes the record, while Dispatch hands newer bytes to Read.
 */
#include "game/online/FightConfig.h"
#include "game/online/link/MemStream.h"
#include "game/online/status/Status.h"
#include "testing/Log.h"
#include <gtest/gtest.h>

using namespace Online;

namespace {
template <class Base, int slot>
struct Number : Base {
    static constexpr int Slot = slot;

    void Set(int next) { this->Change(value, next); }

    void Read(MemReader& reader) override { value = reader.ReadByte(); }

    void Reset() override { value = 0; }

    int value = 0;
};

struct Entity : StatusEntity {
    using Move = Number<ClientStatus, 0>;
    using Aim = Number<ClientStatus, 1>;
    using Health = Number<Status, 3>;
    using StatusEntity::Get;

    Entity() : StatusEntity(4) { CreateRecords<Move, Aim, Health>(); }
};

// This is 2^27 + 3: the owner index fills the low bits and the kind lies above them.
static_assert(StatusEntity::GetStatusId(StatusType::PlayerServer, 3) == 134'217'731);

TEST(Status, OnlyTheWriterStampsAChange) {
    Entity entity;
    entity.Get<Entity::Move>().Set(1);
    EXPECT_EQ(entity.Version, 0); // offline

    FightConfig::_isOnline = true;
    entity.Get<Entity::Move>().Set(2);
    entity.Get<Entity::Move>().Set(2);
    // This process stamps client records only, so Health keeps version 0 and uses up no number:
    // Aim gets 2 next.
    entity.Get<Entity::Health>().Set(2);
    entity.Get<Entity::Aim>().Set(2);
    EXPECT_EQ(entity.Get<Entity::Move>().Version, 1);
    EXPECT_EQ(entity.Get<Entity::Aim>().Version, 2);
    EXPECT_EQ(entity.Get<Entity::Health>().Version, 0);

    entity.Reset();
    EXPECT_EQ(entity.Version, 0);
    EXPECT_EQ(entity.Get<Entity::Aim>().value, 0);
}

TEST(Status, TakesOnlyNewerRecords) {
    Testing::ExpectError("failed to dispatch type: 4");
    const std::uint8_t bytes[] = {7, 8};
    MemReader reader(bytes);
    Entity entity;

    EXPECT_TRUE(entity.Dispatch(3, 5, reader));
    // Refused calls must not read: the byte 8 has to be left for the call with version 6 below.
    EXPECT_FALSE(entity.Dispatch(3, 5, reader));
    EXPECT_FALSE(entity.Dispatch(2, 6, reader));
    EXPECT_FALSE(entity.Dispatch(4, 6, reader));
    EXPECT_EQ(entity.Get<Entity::Health>().value, 7);
    EXPECT_TRUE(entity.Dispatch(3, 6, reader));
    EXPECT_EQ(entity.Get<Entity::Health>().value, 8);
}
} // namespace
