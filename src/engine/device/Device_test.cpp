#include "engine/device/Device.h"
#include "engine/device/PhoneStandIn.h"
#include "engine/device/Reporting.h"
#include "engine/reflect/Register.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "testing/Log.h"
#include <gtest/gtest.h>

using namespace Engine;

struct SdkReceiver : Component {
    std::string heard;

    void OnLogin(std::string text) { heard += text; }
    DESCRIBE(SdkReceiver, (Component), OnLogin)
};
REGISTER(SdkReceiver)

namespace {
TEST(Device, FactsHaveDefaultsAndCanBeSet) {
    Testing::ExpectError("--device.memory=much");
    char program[] = "game", android[] = "--device.platform=Android", pads[] = R"(--device.gamepads=["Pad"])",
         broken[] = "--device.memory=much", id[] = "--device.id=123";
    char* arguments[] = {program, android, pads, broken, id};
    // Must come before the first call of Facts in this process, which reads the arguments only
    // once.
    App::SetArguments(5, arguments);
    testing::internal::CaptureStderr();
    const DeviceFacts& facts = Device::Facts();
    testing::internal::GetCapturedStderr();
    EXPECT_EQ(facts.platform, Platform::Android);
    EXPECT_EQ(facts.gamepads, std::vector<std::string>{"Pad"});
    EXPECT_EQ(facts.id, "123");
    // "much" is no number, so the broken argument leaves the amount found on the machine.
    EXPECT_GT(facts.memory, 0);
    EXPECT_EQ(facts.network, NetworkKind::Local);
    Device::Set("network", "None");
    EXPECT_EQ(facts.network, NetworkKind::None);
    // An enum can be set by number as well as by name: 8 is IPhone.
    Device::Set("platform", "8");
    EXPECT_EQ(facts.platform, Platform::IPhone);
    EXPECT_THROW(Device::Set("colour", "red"), Error);
}

TEST(Device, OnlyWebAddressesAreOpened) {
    std::string opened;
    // Returning true takes the address, so no browser is started by the test.
    Device::WhenAddressOpens().Add([&](std::string address) {
        opened = address;
        return true;
    });
    Device::OpenAddress("https://example.com/a?b=c");
    EXPECT_EQ(opened, "https://example.com/a?b=c");
    // These fail the check of the scheme, which runs before the listener.
    for (auto bad : {"--help", "file:///etc/passwd", ""}) EXPECT_THROW(Device::OpenAddress(bad), Error);
}

TEST(Phone, WithoutOneNothingIsFound) {
    EXPECT_THROW(Phone::Call("com.example.Sdk", "getInstance"), MissingOnPhone);
    EXPECT_THROW(Phone::Activity(), MissingOnPhone);
    // Finding and reading a missing method gives 0 here, while Call above throws.
    EXPECT_EQ(Phone::Number(Phone::Find("android/os/Process", "myPid", "()I")), 0);
    EXPECT_TRUE(Phone::Holds("android.permission.CAMERA"));
    EXPECT_THROW(NativeLibrary("no-such-thing"), MissingOnPhone);
    // The library is there but the entry isn't, which raises the same error as a missing library.
    EXPECT_THROW(NativeLibrary("z").Entry<int()>("no_such_entry"), MissingOnPhone);
    EXPECT_STRNE(NativeLibrary("z").Entry<const char*()>("zlibVersion")(), "");
}

TEST(Phone, TheStandInAnswersAndSendsMessagesLater) {
    auto receiver = Scene::New("Receiver")->Add<SdkReceiver>();
    auto phone = std::make_shared<PhoneStandIn>();
    const std::string sdk = "com.example.Sdk";
    phone->Answer(sdk, "getInstance", phone->New(sdk));
    phone->Answer(sdk, "getToken", "abc");
    phone->Answer("android/os/Process", "myPid", 77);
    // Calling "login" will send "{}" to OnLogin of the scene object named "Receiver".
    phone->Send(sdk, "login", {"Receiver", "OnLogin", "{}"});
    phone->Refuse("android.permission.CAMERA");
    Phone::SetSide(phone);

    auto object = Phone::Call(sdk, "getInstance").As<std::shared_ptr<PhoneObject>>();
    EXPECT_EQ(object->Call("getToken", {}).As<std::string>(), "abc");
    // No answer was given for "login", so the call returns nothing; its effect is the message.
    EXPECT_TRUE(object->Call("login", {Value("x"), Value(5), Value()}).IsNone());
    EXPECT_EQ(receiver->heard, "") << "never inside the call";
    // One step of the app delivers the waiting message.
    App::Step(0.05);
    EXPECT_EQ(receiver->heard, "{}");
    EXPECT_EQ(phone->Count("login"), 1);
    EXPECT_EQ(phone->Calls().back().arguments[1], Value(5));
    EXPECT_THROW(Phone::Call("com.example.Other", "getInstance"), MissingOnPhone);
    EXPECT_EQ(Phone::Number(Phone::Find("android/os/Process", "myPid", "()I")), 77);
    EXPECT_FALSE(Phone::Holds("android.permission.CAMERA"));
    Phone::SetSide(nullptr);
}

TEST(Reporting, ReachesListeners) {
    std::vector<std::string> told;
    Reporting::WhenTold().Add([&](std::string service, std::string what, std::vector<std::string> details) {
        told.push_back(service + " " + what + " " + details[0]);
    });
    CrashReporter::SetUser("5");
    AdTracking::Login("5");
    // The listener joins service, what was told and the first detail, in the order of the two
    // calls.
    EXPECT_EQ(told, (std::vector<std::string>{"crashes user 5", "ads login 5"}));
}
} // namespace
