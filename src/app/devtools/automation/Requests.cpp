/*
 * Turns a driver's request into a call, and the outcome into the text of a reply. HandleMessage
 * splits the request at semicolons, finds the procedure by the first piece and passes it all the
 * pieces, which are read through Request by index and type. A bad argument throws there, and
 * HandleMessage turns that exception, like others from a procedure, into a message. The free
 * functions write objects and records in the form that replies use.
 */
#include "app/devtools/automation/Requests.h"
#include "app/devtools/SceneWalk.h"
#include "engine/reflect/Register.h"
#include "engine/text/Json.h"
#include "engine/text/Text.h"
#include <cmath>

REGISTER(TesselSDK::Error, TesselSDK::MsgParser)

namespace TesselSDK {
namespace Text = Engine::Text;

// Piece 0 is the name of the procedure, so arguments count from 1.
const std::string& Request::Text(std::size_t index) const {
    if (index >= pieces.size()) throw Engine::Error("Argument " + std::to_string(index) + " is missing.");
    return pieces[index];
}

int Request::Integer(std::size_t index) const {
    const auto number = Text::Try<int>(Text(index));
    if (!number) throw Engine::Error("\"" + Text(index) + "\" is no whole number.");
    return *number;
}

Engine::Vec2 Request::Point(std::size_t index) const {
    const auto number = [this](std::size_t at) {
        const auto read = Text::Try<float>(Text(at));
        // The check for finite numbers refuses "NaN" and infinity, which may read as floats.
        if (!read || !std::isfinite(*read)) throw Engine::Error("\"" + Text(at) + "\" is no number.");
        return *read;
    };
    return {number(index), number(index + 1)};
}

std::string Request::Path(std::size_t index) const { return Text::Replace(Text(index), "//", "/"); }

// Joins again what was split too far: for "setText;x;a;b", Rest(2) gives "a;b".
std::string Request::Rest(std::size_t index) const {
    std::string rest = Text(index);
    for (std::size_t next = index + 1; next < pieces.size(); ++next) rest += ";" + pieces[next];
    return rest;
}

std::string PathOf(const Engine::Ref<Engine::SceneObject>& object) { return "/" + Game::ScenePath(object); }

std::string IdOf(const Engine::Ref<Engine::SceneObject>& object) { return std::to_string(object->InstanceId()); }

Record ReadRecord(const std::string& json) { return Engine::Json::Texts(Engine::Json::Parse(json)); }

std::string Write(const Record& record) { return Engine::Json::Write(record, {.ascii = true}); }

std::string Write(const std::vector<Record>& records) { return Engine::Json::Write(records); }

std::string DescribeFailure(const std::exception& error) {
    return Engine::DemangledName(typeid(error)) + ": " + error.what();
}

// A second procedure under the same name replaces the first.
void MsgParser::addMsgHandler(const std::string& name, const RpcMethod& procedure) { RPCHandler[name] = procedure; }

std::string MsgParser::HandleMessage(const std::string& request) {
    try {
        const std::vector<std::string> pieces = Text::Split(request, ";");
        const RpcMethod* procedure = RPCHandler.Find(pieces.at(0));
        if (!procedure) throw Engine::Error("There is no procedure \"" + pieces[0] + "\".");
        return (*procedure)(pieces);
    } catch (const std::exception& error) {
        return std::string(Error::ExceptionMessage) + " " + DescribeFailure(error);
    }
}
} // namespace TesselSDK
