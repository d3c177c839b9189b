/*
 * Registers answers for Java classes and methods with a PhoneStandIn: the ids of this process,
 * network byte counts that are read afresh at each call, and screenshots that are written as JPEG
 * files.
 */
#include "app/localserver/LocalPhone.h"
#include "engine/device/PhoneStandIn.h"
#include "engine/io/File.h"
#include "engine/reflect/Type.h"
#include "engine/render/Screen.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include <unistd.h>

namespace Game {
using namespace Engine;

namespace {
enum Column { Received = 1, Sent = 9 }; // of /proc/net/dev, behind the interface's name

// Returns the bytes of all network interfaces since they started.
std::int64_t Traffic(Column column) {
    std::int64_t sum = 0;
    for (const std::string& line : File::ReadLines("/proc/net/dev")) {
        const auto cells = Text::SplitAtAny(line, ": ", Text::Empty::Drop);
        // A line such as "eth0: 500 3 …" gives "eth0" as cell 0 and "500" as cell 1. The first
        // heading has too few cells to pass, and the second has words in these columns, which
        // count as 0.
        if (cells.size() > Sent) sum += Text::Try<std::int64_t>(cells[column]).value_or(0);
    }
    return sum;
}

Value TakeScreenshot(const PhoneArguments& arguments) {
    const Ref<Texture> picture = Screen::Capture();
    File::Write(arguments.at(0).As<std::string>(), picture->ToJpeg());
    Scene::DestroyNow(picture);
    return {};
}
} // namespace

void AddPhoneServices(PhoneStandIn& phone) {
    phone.Answer("android/os/Process", "myPid", getpid());
    phone.Answer("android/os/Process", "myUid", static_cast<int>(getuid()));
    const std::string traffic = "android/net/TrafficStats";
    for (const std::string owner : {"Uid", "Total"}) {
        // Both owners get the same sum over all interfaces, whatever arguments come with the call.
        phone.AnswerWith(traffic, "get" + owner + "RxBytes", [](const auto&) { return Traffic(Received); });
        phone.AnswerWith(traffic, "get" + owner + "TxBytes", [](const auto&) { return Traffic(Sent); });
    }

    const std::string activity = "Activity";
    phone.AnswerWith(activity, "DoScreenShotByThread", &TakeScreenshot);
    phone.SetActivity(phone.New(activity));
}
} // namespace Game
