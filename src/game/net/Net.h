#pragma once
#include "core/ICrypto.h"
#include "engine/routine/Event.h"
#include "protocol/ProtoMessage.h"
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace UNet {
struct Buffer;

// Who gets the messages of one id, or the answer to one request.
class Dispatcher {
  public:
    using Function = std::function<void(std::uint16_t retCode, const ProtoMessage& message)>;

    explicit Dispatcher(const Proto::Layout& layout) : layout(&layout) {}

    // Another class than the first one's is an error. Functions with a key can be removed.
    void Add(const Proto::Layout& layout, Function function, const void* key = nullptr);
    void Remove(const void* key);
    // False when the body can't be read, or a function failed; those after it don't run then. A body that only lacks a
    // required field is handed over.
    bool Process(std::uint16_t retCode, Engine::BytesView body) const;

  private:
    const Proto::Layout* layout;
    std::vector<std::pair<const void*, std::shared_ptr<const Function>>> processor;
};

// Messages to and from the game server:
//
//     Net::Register(gsproto::CMD_LOGIN_RSP, &Login::PlayerLogineRsp);
//     Net::Send<gsproto::VerifyRsp>(gsproto::CMD_VERIFY_REQ, request,
//                                   [](std::uint16_t code, const gsproto::VerifyRsp& answer) { … });
//
// Handlers run on the main thread, in the order in which the messages came. A return code of 0 means success.
class Net {
  public:
    static constexpr std::size_t HEADER_SIZE = 16;
    static constexpr std::size_t MaxFrameBytes = 16 << 20; // bytes of one frame

    static Engine::Event<void()> OnServerLost;
    static int DebugCallCount; // how often packages with developer features send each message

    static void Connect(const std::string& ip, int port, const Engine::Callback<void(bool)>& handler);
    static void Disconnect();
    static void SetCrypto(std::shared_ptr<ICrypto> crypter); // for all bodies from now on; null removes it

    // Before the login only its own messages go out; others show the reconnect box. False when there is no connection.
    static bool Send(int messageId, const ProtoMessage& message);

    // The callback gets the answer once, as (code, message) or (message). It is forgotten when the request is refused,
    // when the connection that carried it ends, and after a while.
    template <class T, class F>
    static void Send(int messageId, const ProtoMessage& message, F callback) {
        Dispatcher answer(T::StaticLayout());
        if constexpr (std::is_invocable_v<F&, std::uint16_t, const T&>)
            answer.Add(T::StaticLayout(), Erase<T>(std::move(callback)));
        else
            answer.Add(T::StaticLayout(), Erase<T>([callback = std::move(callback)](std::uint16_t, const T& message) {
                           callback(message);
                       }));
        Request(messageId, message, std::move(answer));
    }

    // All handlers of an id get the same message, in the order of registration.
    template <class T, class F>
    static void Register(int messageId, F handle) {
        Register(messageId, T::StaticLayout(), Erase<T>(std::move(handle)), nullptr);
    }

    template <class T>
    static void Register(int messageId, void (*handle)(std::uint16_t retCode, const T& message)) {
        Register(messageId, T::StaticLayout(), Erase<T>(handle), reinterpret_cast<const void*>(handle));
    }

    template <class T>
    static void Unregister(int messageId, void (*handle)(std::uint16_t retCode, const T& message)) {
        Unregister(messageId, reinterpret_cast<const void*>(handle));
    }

    // For the connection.
    static void AppendReceive(Engine::BytesView data);
    static void Dispatch(); // delivers every message that is there whole
    static std::shared_ptr<Buffer> Seal(const std::shared_ptr<Buffer>& frame); // with its body enciphered
    static std::uint32_t SerialOf(Engine::BytesView frame);
    static void ForgetConnection(std::vector<std::uint32_t> unsent); // their answers may still come

    DESCRIBE_CLASS(Net, ());

  private:
    using ScriptCallback = Engine::Callback<void(int retCode, std::shared_ptr<ProtoMessage> answer)>;

    // Scripts name the answer's class: UNet.Net.Send(id, request, gsproto.VerifyRsp, function(code, answer) … end).
    static void SendFromScript(int messageId, const ProtoMessage& message, const Engine::Type& answerClass,
                               const ScriptCallback& callback);

    template <class T, class F>
    static Dispatcher::Function Erase(F function) {
        return [function = std::move(function)](std::uint16_t retCode, const ProtoMessage& message) mutable {
            function(retCode, static_cast<const T&>(message));
        };
    }

    static void Register(int messageId, const Proto::Layout& layout, Dispatcher::Function function, const void* key);
    static void Unregister(int messageId, const void* key);
    static void Request(int messageId, const ProtoMessage& message, Dispatcher answer);
    static bool SendFrame(int messageId, const ProtoMessage& message, std::uint32_t serial);
};
} // namespace UNet
