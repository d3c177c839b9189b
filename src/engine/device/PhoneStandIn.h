#pragma once
#include "engine/device/Phone.h"
#include <functional>
#include <map>
#include <mutex>
#include <set>

namespace Engine {
// A phone's side for Linux and tests. It records every call, responds to it as told, and sends messages later, as an
// SDK does. A class is there once something was told about it; a method of it that nobody told about returns null.
//
//     auto phone = std::make_shared<PhoneStandIn>();
//     phone->Answer("com.example.Sdk", "getInstance", phone->New("com.example.Sdk"));
//     phone->Answer("com.example.Sdk", "getToken", "abc");
//     phone->Send("com.example.Sdk", "login", {"SdkReceiver", "onLoginSuccess", "{}"});
//     Phone::SetSide(phone);
class PhoneStandIn : public PhoneSide, public std::enable_shared_from_this<PhoneStandIn> {
  public:
    struct Record {
        std::string className, method;
        PhoneArguments arguments;
    };

    struct Message {
        std::string object, name, text;
    };

    using Answering = std::function<Value(const PhoneArguments&)>;

    void Answer(const std::string& className, const std::string& method, Value value);
    void AnswerWith(const std::string& className, const std::string& method, Answering answer); // which may throw
    void Send(const std::string& className, const std::string& method, Message message); // in the frame after each call
    std::shared_ptr<PhoneObject> New(const std::string& className);

    void SetActivity(std::shared_ptr<PhoneObject> value) { activity = std::move(value); }

    void Refuse(const std::string& permission) { refused.insert(permission); }

    const std::vector<Record>& Calls() const { return calls; }

    int Count(std::string_view method) const; // how often it was called

    Value Call(std::string_view className, std::string_view method, const PhoneArguments& arguments) override;

    std::shared_ptr<PhoneObject> Activity() override { return activity; }

    std::shared_ptr<PhoneMethod> Find(std::string_view className, std::string_view method,
                                      std::string_view signature) override;
    bool HasClass(std::string_view className) override;

    bool Holds(std::string_view permission) override { return !refused.contains(permission); }

    void Ask(std::string_view permission) override;

  private:
    struct Method {
        Answering answer;
        std::vector<Message> messages;
    };

    using Methods = std::map<std::string, Method, std::less<>>;
    Method& Of(const std::string& className, const std::string& method);

    std::mutex lock; // the tables, which threads look things up in
    std::map<std::string, Methods, std::less<>> classes;
    std::vector<Record> calls;
    std::set<std::string, std::less<>> refused;
    std::shared_ptr<PhoneObject> activity;
};
} // namespace Engine
