#include "testing/RoomFuzzer.h"

// What a client sends to the room server: frames, commands and status records, in the levels of all modes.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    static auto& fuzzer = *new Testing::RoomFuzzer(Testing::Peer::Role::Client);
    fuzzer.Take({data, size});
    return 0;
}
