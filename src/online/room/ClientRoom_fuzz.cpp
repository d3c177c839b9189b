#include "testing/RoomFuzzer.h"

// What the room server sends to a client: frames, commands and status records, in the levels of all modes.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    static auto& fuzzer = *new Testing::RoomFuzzer(Testing::Peer::Role::Server);
    fuzzer.Take({data, size});
    return 0;
}
