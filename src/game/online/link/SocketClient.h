#pragma once
#include "game/online/link/FrameStream.h"
#include <functional>

namespace Online {
// A client's way to the room server. It has no thread: each step takes what has arrived. A socket that fails is
// dropped, and one that hears nothing is renewed after growing pauses.
class FSocketClient : public std::enable_shared_from_this<FSocketClient> {
  public:
    using Receiver = std::function<void(ByteSpan payload)>;

    // Makes the transport that the configuration names and starts connecting. `hostName` is a numeric address.
    static std::shared_ptr<FSocketClient> Open(const std::string& hostName, int port);
    virtual ~FSocketClient() = default;

    // Without a connection, the frame is lost.
    void Send(ByteSpan frame);
    // Hands over the frames that have arrived, without their headers, and renews a silent socket.
    void FixedUpdate(const Receiver& receive);
    // Renews the socket, unless that was done a moment ago.
    void OnReconnet();

  protected:
    // All but the first throw Engine::Error when the socket fails.
    virtual void CloseSocket() = 0;
    virtual void CreateSocket(const Engine::Endpoint& server) = 0;
    virtual void SendFrame(ByteSpan frame) = 0;
    virtual void ReceiveFrames(const Receiver& receive) = 0;
    // Returns the seconds of silence before each renewal; the last ones repeat.
    virtual const std::vector<float>& autoReconnectTime() const = 0;

    std::vector<std::uint8_t> recvBuffer = std::vector<std::uint8_t>(327'680);

  private:
    void Connect();
    void SendNow(ByteSpan frame);
    void Fail(const std::exception& error);
    void AutoReconnect();

    std::string hostName;
    int port = 0;
    float lastAliveTime = 0;     // real time of the last frame or renewal
    float lastReconnectTime = 0; // level time
    std::size_t autoReconnectIdx = 0;
};
} // namespace Online
