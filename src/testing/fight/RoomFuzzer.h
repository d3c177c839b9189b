#pragma once
#include "testing/fight/RoomTest.h"

namespace Testing {
// Feeds a fuzzer's inputs to a running room. The room is replaced now and then by one of the next mode, so a finding
// may need the inputs before it: repeat the run with its "-seed=".
class RoomFuzzer : RoomTest {
  public:
    // `sender` is the side that the inputs come from. Starts the first room.
    explicit RoomFuzzer(Peer::Role sender) : sender(sender) { StartNextRoom(); }

    // An input that begins with 0 goes on as a stream of frames; any other is made into one record.
    void Take(Online::ByteSpan input);

  private:
    void TestBody() override {}

    void StartNextRoom();
    void TakeStream(Online::ByteSpan bytes);
    void TakePayload(Online::ByteSpan payload);

    const Peer::Role sender;
    std::size_t inputs = 0;
    std::size_t rooms = 0;
};
} // namespace Testing
