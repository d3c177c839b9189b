#include "core/Crypto.h"
#include "game/net/Net.h"
#include "protocol/gsproto/Player.h"

namespace {
// Leaves bodies in the clear, so that the fuzzer's bytes reach the inflater and the decoder.
class InflateOnly : public UNet::ICrypto {
  public:
    Engine::Bytes Encode(Engine::BytesView data, bool) override { return {data.begin(), data.end()}; }

    Engine::Bytes Decode(Engine::BytesView data, bool bCompress) override {
        Game::Crypto sender;
        Game::Crypto receiver;
        sender.Init(Key);
        receiver.Init(Key);
        return receiver.Decode(sender.Encode(data, /*bCompress=*/false), bCompress);
    }

  private:
    static constexpr std::string_view Key = "0123456789abcdefghijklmn";
};
} // namespace

// The first byte is the size of the pieces in which the others arrive from the game server.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    [[maybe_unused]] static const bool isSetUp = [] {
        UNet::Net::Register<gsproto::PlayerNtf>(0, [](std::uint16_t, const gsproto::PlayerNtf&) {});
        return true;
    }();
    if (!size) return 0;

    UNet::Net::ForgetConnection({});
    UNet::Net::SetCrypto(std::make_shared<InflateOnly>());
    const std::size_t pieceBytes = data[0] + 1;
    for (std::size_t at = 1; at < size; at += pieceBytes) {
        UNet::Net::AppendReceive({data + at, std::min(pieceBytes, size - at)});
        UNet::Net::Dispatch();
    }
    return 0;
}
