#pragma once
#include "engine/Error.h"
#include "engine/reflect/Value.h"
#include <memory>
#include <string_view>
#include <vector>

namespace Engine {
struct MissingOnPhone : Error { // a class, method, activity, library or entry
    using Error::Error;
};

// Texts, whole numbers, fractions, lists of texts and phone objects. A value of none is an absent text.
using PhoneArguments = std::vector<Value>;

// An object on the phone's side. It is released with the last reference.
class PhoneObject {
  public:
    virtual ~PhoneObject() = default;
    virtual Value Call(std::string_view method, const PhoneArguments& arguments) = 0;
    DESCRIBE(PhoneObject, (), Call)
};

// A static method that was looked up by its signature. Any thread may hold and call it.
class PhoneMethod {
  public:
    virtual ~PhoneMethod() = default;
    virtual std::int64_t Call(const PhoneArguments& arguments) = 0;
};

// What stands for the phone's own side. Methods are found by their name and the kinds of their arguments; what isn't
// there raises MissingOnPhone.
class PhoneSide {
  public:
    virtual ~PhoneSide() = default;
    virtual Value Call(std::string_view className, std::string_view method, const PhoneArguments& arguments) = 0;
    virtual std::shared_ptr<PhoneObject> Activity() = 0; // the app's present one
    // On any thread; null when there is no such class or method.
    virtual std::shared_ptr<PhoneMethod> Find(std::string_view className, std::string_view method,
                                              std::string_view signature) = 0;
    virtual bool HasClass(std::string_view className) = 0; // on any thread
    virtual bool Holds(std::string_view permission) = 0;
    virtual void Ask(std::string_view permission) = 0;
};

// A component that takes the phone's messages itself. Unlike described methods, it can't be reached by anyone else.
class PhoneReceiver {
  public:
    virtual void Receive(std::string_view message, const std::string& text) = 0;

  protected:
    ~PhoneReceiver() = default;
};

// The bridge to the phone's side. Without a phone's side, every look-up finds nothing and all permissions are held.
class Phone {
  public:
    static void SetSide(std::shared_ptr<PhoneSide> side);

    static Value Call(std::string_view className, std::string_view method, const PhoneArguments& arguments = {});
    static std::shared_ptr<PhoneObject> Activity();

    static bool HasClass(std::string_view className); // "android/net/TrafficStats"
    static std::shared_ptr<PhoneMethod> Find(std::string_view className, std::string_view method,
                                             std::string_view signature);
    // 0 for a missing method.
    static std::int64_t Number(const std::shared_ptr<PhoneMethod>& method, const PhoneArguments& arguments = {});

    static bool Holds(std::string_view permission);
    static void Ask(std::string_view permission);

    // From the phone's side, on any thread: calls the method of this name on a scene object's components, with the
    // text, at the start of the next frame. If the object has a PhoneReceiver, that gets the message instead.
    static void Deliver(std::string object, std::string message, std::string text);

    DESCRIBE_CLASS(Phone, ()) {
        MEMBERS(Phone, Activity, Holds, Ask)
        d.Member("Call", &Phone::Call, Defaults(PhoneArguments()));
    }
};

// A library of native code, which stays loaded. What is missing raises MissingOnPhone.
class NativeLibrary {
  public:
    explicit NativeLibrary(const std::string& name); // "recorder" is librecorder.so, beside the program or installed

    template <class Function>
    Function* Entry(const std::string& name) const {
        return reinterpret_cast<Function*>(Find(name));
    }

    // A function that some library has given a full name of its own, with AddNativeEntry.
    template <class Function>
    static Function* Named(const std::string& name) {
        return reinterpret_cast<Function*>(FindNamed(name));
    }

  private:
    void* Find(const std::string& entry) const;
    static void* FindNamed(const std::string& name);
    std::string name;
    void* library;
};
} // namespace Engine

// For native libraries, on any thread: makes a function known by a name that needn't be one of C.
extern "C" void AddNativeEntry(const char* name, void* function);
