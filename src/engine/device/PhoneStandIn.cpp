#include "engine/device/PhoneStandIn.h"
#include "engine/reflect/Type.h"
#include <algorithm>

namespace Engine {
namespace {
struct StandInObject : PhoneObject {
    std::weak_ptr<PhoneStandIn> phone;
    std::string className;

    Value Call(std::string_view method, const PhoneArguments& arguments) override {
        if (auto owner = phone.lock()) return owner->Call(className, method, arguments);
        throw MissingOnPhone("the phone's side is gone");
    }
};

struct StandInMethod : PhoneMethod {
    PhoneStandIn::Answering answer;

    std::int64_t Call(const PhoneArguments& arguments) override {
        // An answer of none becomes 0.
        Value value = answer(arguments);
        return value ? value.As<std::int64_t>() : 0;
    }
};
} // namespace

// Makes the class and the method if they are missing. The caller must hold the lock.
PhoneStandIn::Method& PhoneStandIn::Of(const std::string& className, const std::string& method) {
    return classes[className][method];
}

void PhoneStandIn::Answer(const std::string& className, const std::string& method, Value value) {
    AnswerWith(className, method, [value = std::move(value)](const PhoneArguments&) { return value; });
}

void PhoneStandIn::AnswerWith(const std::string& className, const std::string& method, Answering answer) {
    std::lock_guard hold(lock);
    Of(className, method).answer = std::move(answer);
}

void PhoneStandIn::Send(const std::string& className, const std::string& method, Message message) {
    std::lock_guard hold(lock);
    Of(className, method).messages.push_back(std::move(message));
}

std::shared_ptr<PhoneObject> PhoneStandIn::New(const std::string& className) {
    std::lock_guard hold(lock);
    // Only the insertion matters: the class now exists without methods, so calls on it return null
    // and don't throw.
    classes[className];
    auto made = std::make_shared<StandInObject>();
    made->phone = weak_from_this();
    made->className = className;
    return made;
}

int PhoneStandIn::Count(std::string_view method) const {
    // Counts the name across all classes; permission requests are recorded under "Ask".
    return static_cast<int>(std::ranges::count(calls, method, &Record::method));
}

Value PhoneStandIn::Call(std::string_view className, std::string_view method, const PhoneArguments& arguments) {
    Method told;
    {
        std::lock_guard hold(lock);
        auto found = classes.find(className);
        if (found == classes.end()) throw MissingOnPhone("there is no class \"" + std::string(className) + "\"");
        // Recorded before answering, so a call whose answer throws still counts, but one to an
        // unknown class doesn't.
        calls.push_back({std::string(className), std::string(method), arguments});
        if (auto known = found->second.find(method); known != found->second.end()) told = known->second;
    }
    Value answer = told.answer ? told.answer(arguments) : Value();
    // These are the copy's messages; moving from them leaves the table complete for the next call.
    // An answer that throws sends none.
    for (Message& message : told.messages)
        Phone::Deliver(std::move(message.object), std::move(message.name), std::move(message.text));
    return answer;
}

std::shared_ptr<PhoneMethod> PhoneStandIn::Find(std::string_view className, std::string_view method, std::string_view) {
    std::lock_guard hold(lock);
    auto found = classes.find(className);
    if (found == classes.end()) return nullptr;
    auto known = found->second.find(method);
    // A method that was only given messages counts as missing here, as there is no answer to hand
    // out.
    if (known == found->second.end() || !known->second.answer) return nullptr;
    auto made = std::make_shared<StandInMethod>();
    made->answer = known->second.answer;
    return made;
}

bool PhoneStandIn::HasClass(std::string_view className) {
    std::lock_guard hold(lock);
    return classes.contains(className);
}

void PhoneStandIn::Ask(std::string_view permission) {
    std::lock_guard hold(lock);
    calls.push_back({"", "Ask", {Value(permission)}});
}
} // namespace Engine
