#include "engine/net/Network.h"
#include "engine/net/Socket.h"
#include <gtest/gtest.h>

using namespace Engine;
using namespace std::chrono_literals;

TEST(Network, KnowsThisMachine) {
    const auto interfaces = Network::Interfaces();
    ASSERT_FALSE(interfaces.empty());
    for (auto& interface : interfaces) EXPECT_NE(interface.description, "");
    if (const auto own = Network::OwnAddress(); !own.empty()) EXPECT_EQ(Endpoint(own, 0).Address(), own);
}

TEST(Network, PingsOrTellsWhyNot) {
    const auto here = Network::Ping("localhost", 3s);
    if (here.status.find("no right") == std::string::npos) EXPECT_TRUE(here.success) << here.status;
    const auto nowhere = Network::Ping("no-such-host.invalid", 3s);
    EXPECT_FALSE(nowhere.success);
    EXPECT_NE(nowhere.status, "");
}
