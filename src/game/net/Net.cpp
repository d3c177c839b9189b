/*
 * Turns messages into frames for the Connection, and received bytes back into messages for their
 * handlers. Outgoing messages get a serial and pass through SendFrame; Request also stores a
 * callback under that serial. Incoming bytes gather through AppendReceive until Dispatch cuts them
 * into frames, decodes the bodies and hands them to Deliver, which serves the handlers registered
 * for the message id and then whoever asked. All this shares the state below without locks, and
 * ForgetConnection must clear what belonged to a connection before bytes of the next are appended.
 */
#include "game/net/Net.h"
#include "core/Logger.h"
#include "core/SimpleDictionary.h"
#include "engine/Error.h"
#include "engine/io/Log.h"
#include "engine/io/LogListener.h"
#include "engine/reflect/Register.h"
#include "engine/script/Lua.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "game/net/Connection.h"
#include "game/net/FrameHeader.h"
#include "game/package/PackageInfo.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/utils/RunState.h"
#include "protocol/ProtoLayout.h"
#include "protocol/gsproto/Ids.h"

using Engine::Bytes;
using Engine::BytesView;
using Engine::Text::Format;

namespace UNet {
namespace {
struct Answer {
    Dispatcher dispatcher;
    float asked; // real time
};

constexpr float MaxWaitSeconds = 120;  // seconds for an answer
constexpr std::size_t CipherBlock = 8; // a body grows by so much at most
constexpr int MaxComplaints = 100;     // about messages of one game frame: writing the log takes longer than they do

// While null, bodies travel as they are.
std::shared_ptr<ICrypto> crypto;
// Send and Request draw from the same count, so an answer to a plain Send doesn't meet the
// callback of a request.
std::uint32_t serial = 1;
// The first keeps an unfinished frame from one Dispatch to the next; the second is reused for each
// outgoing frame to spare allocations.
Bytes received, writer;
std::uint32_t stream = 0;                                       // counts the connections
SimpleDictionary<int, std::unique_ptr<Dispatcher>> dispatchers; // never removed
SimpleDictionary<std::uint32_t, Answer> callbacks;
int complaints = 0;

// Goes on counting past the limit, so that Dispatch can tell how many complaints were left out.
bool MayComplain() { return ++complaints <= MaxComplaints; }
} // namespace

Engine::Event<void()> Net::OnServerLost;
int Net::DebugCallCount = 1;

void Dispatcher::Add(const Proto::Layout& other, Function function, const void* key) {
    // Layouts are compared by address. Process reads a body once and passes the same object to all
    // handlers, so they have to agree on its class.
    if (&other != layout) throw Engine::Error("all handlers of a message id must take the same class");
    // Shared, so that Process can copy the list cheaply and a function stays alive while it runs,
    // even if it removes itself.
    processor.emplace_back(key, std::make_shared<const Function>(std::move(function)));
}

void Dispatcher::Remove(const void* key) {
    // Takes out the first entry with this key; others with the same key stay.
    const auto found = std::ranges::find(processor, key, [](const auto& entry) { return entry.first; });
    if (found != processor.end()) processor.erase(found);
}

// True when the body could be read and all handlers returned. One that throws keeps those after it
// from being called.
bool Dispatcher::Process(std::uint16_t retCode, BytesView body) const {
    try {
        const auto message = Proto::Make(*layout);
        if (message->Read(body) == ProtoMessage::eReading::Broken)
            throw Engine::Error("a body of " + std::to_string(body.size()) + " bytes is broken");
        if (processor.empty()) throw Engine::Error("nobody handles it any more");
        // A handler removed by an earlier one is still called this time, and one that was added
        // waits for the next message.
        const auto functions = processor; // they may add and remove others
        for (const auto& [key, function] : functions) (*function)(retCode, *message);
        return true;
    } catch (const Engine::LuaError& error) { // which tells the way through the scripts
        // Looks at the count without raising it: the caller does that when it gets false, so one
        // message isn't counted here as well.
        if (complaints < MaxComplaints) Game::Logger::Error("Failed to parse network message : {0}", error.what());
        return false;
    } catch (const std::exception& error) {
        if (complaints < MaxComplaints)
            Game::Logger::Error("Failed to parse network message : {0}\n{1}", error.what(), Engine::Log::StackTrace());
        return false;
    }
}

void Net::Connect(const std::string& ip, int port, const Engine::Callback<void(bool)>& handler) {
    Connection::Get().Connect(ip, port, handler);
}

void Net::Disconnect() { Connection::Get().Disconnect(); }

void Net::SetCrypto(std::shared_ptr<ICrypto> crypter) { crypto = std::move(crypter); }

void Net::Register(int messageId, const Proto::Layout& layout, Dispatcher::Function function, const void* key) {
    // The first registration fixes the class for this message id, and it stays fixed when all
    // handlers have gone.
    if (!dispatchers.ContainsKey(messageId)) dispatchers.Add(messageId, std::make_unique<Dispatcher>(layout));
    dispatchers[messageId]->Add(layout, std::move(function), key);
}

void Net::Unregister(int messageId, const void* key) {
    if (dispatchers.ContainsKey(messageId)) dispatchers[messageId]->Remove(key);
}

// Without a connection a message waits for the next one, so that's no failure.
static bool HasConnection() {
    const bool isConnected = Connection::Get().IsConnected();
    if (!isConnected && !Connection::Get().IsConnecting())
        Engine::Log::LogAlways("Try to send message with invalid connection.");
    return isConnected;
}

bool Net::Send(int messageId, const ProtoMessage& message) {
    const bool isConnected = HasConnection();
    SendFrame(messageId, message, serial++);
    // Tells whether there was a connection, not whether SendFrame accepted the message.
    return isConnected;
}

static const Proto::Layout& LayoutOf(const Engine::Type& messageClass) {
    const auto& layouts = Proto::AllLayouts();
    const auto found =
        std::ranges::find_if(layouts, [&](auto layout) { return layout().name == messageClass.FullName(); });
    if (found == layouts.end()) throw Engine::Error(messageClass.FullName() + " is no message class.");
    return (*found)();
}

// Gives a script a copy of each message, which it may keep.
static Dispatcher::Function ToScript(const Engine::Callback<void(int, std::shared_ptr<ProtoMessage>)>& callback) {
    return [callback](std::uint16_t retCode, const ProtoMessage& received) {
        // The message belongs to Process and ends with it, so the script gets one of its own, made
        // by writing and reading the bytes.
        const auto copy = Proto::Make(received.GetLayout());
        copy->Read(received.Serialize());
        callback(retCode, copy);
    };
}

void Net::SendFromScript(int messageId, const ProtoMessage& message, const Engine::Type& answerClass,
                         const ScriptCallback& callback) {
    // Looked up first: an unknown class throws before anything has been sent.
    const Proto::Layout& layout = LayoutOf(answerClass);
    Dispatcher answer(layout);
    answer.Add(layout, ToScript(callback));
    Request(messageId, message, std::move(answer));
}

static void ForgetOldRequests() {
    static float lastTime = 0;
    const float now = Engine::Time::Real();
    // Looks through the requests at most once in 12 seconds, and just when a new one is made, so
    // an old one may stay somewhat longer than its 120 seconds. Its callback is dropped without
    // being called.
    if (now - lastTime < MaxWaitSeconds / 10) return;
    lastTime = now;
    for (std::uint32_t old : callbacks.Keys())
        if (now - callbacks[old].asked > MaxWaitSeconds) callbacks.Remove(old);
}

void Net::Request(int messageId, const ProtoMessage& message, Dispatcher answer) {
    HasConnection();
    ForgetOldRequests();
    const std::uint32_t own = serial++;
    // Entered before sending. When the message is refused or an error is thrown, it is taken out
    // again below, so no callback waits for an answer that can't come.
    callbacks.Add(own, {std::move(answer), Engine::Time::Real()});
    try {
        if (SendFrame(messageId, message, own)) return;
    } catch (...) {
        callbacks.Remove(own);
        throw;
    }
    callbacks.Remove(own);
}

// False when the message is refused.
bool Net::SendFrame(int messageId, const ProtoMessage& message, std::uint32_t own) {
    // These two have to pass before there is a login, since they bring it about.
    const bool isLoggingIn = messageId == gsproto::CMD_LOGIN_REQ || messageId == gsproto::CMD_VERIFY_REQ;
    if (!isLoggingIn && !Connection::IsLogin() && !Game::RunState::IsServer()) {
        Game::MessageBoxCommunication::ShowReconnectSafe();
        return false;
    }
    // Leaves room for the header, which is written last because it holds the length of the whole
    // frame: 16 bytes and a body of 10 make 26.
    writer.assign(HEADER_SIZE, 0);
    message.AppendTo(writer);
    FrameHeader{.messageId = static_cast<std::uint32_t>(messageId),
                .length = static_cast<std::uint32_t>(writer.size()),
                .serial = own}
        .WriteTo(writer.data());
    const auto& package = Game::PackageInfo::Instance;
    // Packages with developer features can repeat a message for tests. The copies share one
    // serial, so the first answer takes the callback and later ones find none.
    for (int count = package && !package->disablegm ? DebugCallCount : 1; count > 0; --count)
        Connection::Get().Send(writer);
    return true;
}

std::shared_ptr<Buffer> Net::Seal(const std::shared_ptr<Buffer>& frame) {
    if (!crypto) return frame;
    // First, since it may fail: the server couldn't follow the cipher past a message that it never gets.
    const auto sealed = Buffer::Alloc(frame->size + CipherBlock);
    // The header stays readable, since the receiver needs its length to find the end of the frame
    // before it can decode the body.
    const Bytes body = crypto->Encode(frame->View().subspan(HEADER_SIZE), false);
    FrameHeader header = FrameHeader::Of(frame->View());
    // The cipher may lengthen the body: if 10 bytes become 16, the length goes from 26 to 32.
    header.length = static_cast<std::uint32_t>(HEADER_SIZE + body.size());
    sealed->size = header.length;
    header.WriteTo(sealed->data.get());
    std::ranges::copy(body, sealed->data.get() + HEADER_SIZE);
    return sealed;
}

std::uint32_t Net::SerialOf(BytesView frame) { return FrameHeader::Of(frame).serial; }

void Net::ForgetConnection(std::vector<std::uint32_t> unsent) {
    // Tells a Dispatch that is under way to stop. Clearing the received bytes isn't enough for
    // that, as it has already taken them out.
    ++stream;
    received.clear();
    // Sorted for the binary search. Requests that haven't gone out keep their callbacks for the
    // next connection; the others can't be answered any more.
    std::ranges::sort(unsent);
    for (std::uint32_t asked : callbacks.Keys())
        if (!std::ranges::binary_search(unsent, asked)) callbacks.Remove(asked);
}

void Net::AppendReceive(BytesView data) { received.insert(received.end(), data.begin(), data.end()); }

static void Deliver(const FrameHeader& header, BytesView body) {
    const int messageId = static_cast<int>(header.messageId);
    // Taken first, since a handler may close the connection, and who asked must still hear of a refusal.
    std::optional<Dispatcher> answer;
    if (const auto asked = callbacks.Find(header.serial)) {
        answer = std::move(asked->dispatcher);
        callbacks.Remove(header.serial);
    }

    const bool handled = dispatchers.ContainsKey(messageId);
    // The registered handlers come before the one who asked. If they fail, the answer is dropped
    // with its callback uncalled.
    if (handled && !dispatchers[messageId]->Process(header.retCode, body)) {
        if (MayComplain()) Engine::Log::Error(Format("Failed to process message. PF : {0}", messageId));
        return;
    }
    if (answer) {
        // Process writes the cause itself. This adds the id and serial, and the order of the
        // conditions keeps a message with registered handlers from being counted here.
        if (!answer->Process(header.retCode, body) && !handled && MayComplain())
            Engine::Log::Error(Format("Failed to process message. PF : {0}, Serial : {1}", messageId, header.serial));
    } else if (!handled && MayComplain()) {
        Engine::Log::Warning(Format("Unprocessed message received. PF : {0}", messageId));
    }
}

// A handler may end the connection, and with it the stream: nothing more is delivered then.
void Net::Dispatch() {
    complaints = 0;
    // Bodies are views into these bytes, so they are moved out of reach of a handler that ends the
    // connection and thereby clears the shared buffer.
    Bytes data = std::exchange(received, {});
    const std::uint32_t own = stream;
    std::size_t at = 0;
    int count = 1;
    for (; own == stream; ++count) {
        const BytesView rest = BytesView(data).subspan(at);
        if (rest.size() < HEADER_SIZE) {
            // The count includes the frame being looked at. Three whole frames with nothing behind
            // them give 3; if a fourth has its header but not its whole body, it is counted too.
            --count;
            break;
        }
        const FrameHeader header = FrameHeader::Of(rest);
        // A length of 0 would keep the loop in place forever, and one below the header size would
        // wrap the body size around. After a wrong length the start of the next frame is unknown,
        // so the connection is given up.
        if (header.length < HEADER_SIZE || header.length > MaxFrameBytes)
            return Connection::Get().Lose(Format("a message claims a length of {0} bytes", header.length));
        if (rest.size() < header.length) break;
        // Moved on before delivery, so that a message that throws is skipped and not met again.
        at += header.length;
        const BytesView body = rest.subspan(HEADER_SIZE, header.length - HEADER_SIZE);
        try {
            // The flag for compression matters just here; without a cipher it isn't looked at.
            if (crypto)
                Deliver(header, crypto->Decode(body, header.flags & FrameHeader::Compressed));
            else
                Deliver(header, body);
        } catch (const std::exception& error) {
            // A body that can't be decoded costs that message alone, and the loop goes on with the
            // next.
            if (MayComplain()) Engine::Log::Exception(error);
        }
    }
    // With 130 complaints, 100 were written one by one and this reports the other 30.
    if (complaints > MaxComplaints)
        Engine::Log::Warning(Format("… and {0} more messages that nobody could use", complaints - MaxComplaints));
    if (count > 100) Engine::Log::Error(Format("It's impossible,{0} message received in one frame", count));
    // What is left belongs to the old connection and mustn't be put before the bytes of a new one.
    if (own != stream) return;
    if (data.size() - at > 65536)
        Engine::Log::Warning(Format("the message is too long received. len : {0}", data.size() - at));
    // Keeps the unfinished frame at the front, where the next bytes will complete it.
    data.erase(data.begin(), data.begin() + static_cast<std::ptrdiff_t>(at));
    received = std::move(data);
}

template <class Reader>
void Net::DescribeMembers(Reader& d) {
    MEMBERS(Net, OnServerLost, DebugCallCount, Connect, Disconnect)
    d.Member(
        "Send", +[](int messageId, const ProtoMessage& message) { return Send(messageId, message); });
    // Shares its name with the member above; the arguments tell them apart, as this one also takes
    // the class of the answer and a callback.
    d.Member("Send", &Net::SendFromScript);
    d.Member(
        "Register", +[](int messageId, const Engine::Type& messageClass, const ScriptCallback& handler) {
            // Handlers from scripts all have a null key, so the key can't tell one from another.
            Register(messageId, LayoutOf(messageClass), ToScript(handler), nullptr);
        });
}

REGISTER(Net)
} // namespace UNet
