#pragma once
#include "engine/Error.h"
#include "engine/containers/OrderedMap.h"
#include "engine/routine/Callback.h"
#include "engine/scene/SceneObject.h"
#include <string>
#include <string_view>
#include <vector>

// Requests of a test driver: the name of a procedure and its arguments, joined by ";". Replies are texts.
namespace TesselSDK {
struct Error {
    static constexpr std::string_view NotFoundMessage = "error:notFound";
    static constexpr std::string_view ExceptionMessage = "error:exceptionOccur";

    DESCRIBE_CLASS(Error, ()) {
        d.Constant("NotFoundMessage", NotFoundMessage);
        d.Constant("ExceptionMessage", ExceptionMessage);
    }
};

// Ends a procedure whose object is missing, or inactive where that counts.
struct NotFound : Engine::Error {
    NotFound() : Engine::Error(std::string(TesselSDK::Error::NotFoundMessage)) {}
};

// A request's pieces: the name first, then the arguments. What is missing or of the wrong kind throws.
class Request {
  public:
    explicit Request(std::vector<std::string> p) : pieces(std::move(p)) {}

    std::size_t Size() const { return pieces.size(); }

    const std::string& Text(std::size_t index) const;
    int Integer(std::size_t index) const;
    Engine::Vec2 Point(std::size_t index) const; // of two numbers
    // A path, in which drivers may write "//" for "/".
    std::string Path(std::size_t index) const;
    // All from this argument on, as it was before the text was split.
    std::string Rest(std::size_t index) const;

  private:
    std::vector<std::string> pieces;
};

// A reply, or a handle by which a driver names an object: {"name":"/Canvas/Start","id":"-12"}.
using Record = Engine::OrderedMap<std::string, std::string>;

// "/Canvas/Start"
std::string PathOf(const Engine::Ref<Engine::SceneObject>& object);
std::string IdOf(const Engine::Ref<Engine::SceneObject>& object);

Record ReadRecord(const std::string& json);
std::string Write(const Record& record);
std::string Write(const std::vector<Record>& records);

// Dispatches requests. Scripts may add procedures of their own.
class MsgParser {
  public:
    // Gets the request's pieces, its name first.
    using RpcMethod = Engine::Callback<std::string(std::vector<std::string>)>;

    void addMsgHandler(const std::string& name, const RpcMethod& procedure);
    // Returns the reply. An unknown name and what a procedure throws are replies, too.
    std::string HandleMessage(const std::string& request);

    DESCRIBE(MsgParser, (), addMsgHandler, HandleMessage)

  private:
    Engine::OrderedMap<std::string, RpcMethod> RPCHandler;
};

// "Engine.Error: what went wrong"
std::string DescribeFailure(const std::exception& error);
} // namespace TesselSDK
