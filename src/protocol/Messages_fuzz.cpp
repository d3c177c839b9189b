#include "protocol/ProtoLayout.h"
#include <algorithm>
#include <cstdlib>

// The first byte chooses the class, the others are the message. What could be read must survive writing and reading.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    if (!size) return 0;
    const auto& layouts = Proto::AllLayouts();
    const auto message = Proto::Make(layouts[data[0] % layouts.size()]());
    const auto reading = message->Read({data + 1, size - 1});
    const auto encoded = message->Serialize();
    if (reading == ProtoMessage::eReading::Broken) return 0;
    if (message->Read(encoded) == ProtoMessage::eReading::Broken || message->Serialize() != encoded) std::abort();
    message->ToText();
    return 0;
}
