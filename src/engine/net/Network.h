#pragma once
#include <chrono>
#include <string>
#include <vector>

// What this machine knows of its network.
namespace Engine::Network {
struct Interface {
    std::string description;
    std::string hardwareAddress; // "02:42:AC:11:00:02", or empty
};

std::vector<Interface> Interfaces(); // in the system's order

std::string OwnAddress(); // IPv4; empty without a route

struct Echo {
    bool success = false;
    int milliseconds = 0;
    std::string status; // why it failed
};

// One ICMP echo to a name or an address, waited for on the calling thread. Without the right to ping it fails.
Echo Ping(const std::string& host, std::chrono::milliseconds timeout);
} // namespace Engine::Network
