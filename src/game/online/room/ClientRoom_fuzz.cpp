#include "testing/fight/RoomFuzzer.h"

static Testing::RoomFuzzer* fuzzer = nullptr;

// The start of the game doesn't count towards the fuzzer's time.
extern "C" int LLVMFuzzerInitialize(int*, char***) {
    fuzzer = new Testing::RoomFuzzer(Testing::Peer::Role::Server);
    return 0;
}

// What the room server sends to a client: frames, commands and status records, in the levels of all modes.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    fuzzer->Take({data, size});
    return 0;
}
