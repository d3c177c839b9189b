#pragma once
#include "engine/reflect/Describe.h"
#include <compare>
#include <cstdint>
#include <string>

namespace Engine {
// An IPv4 address with a port.
struct Endpoint {
    std::uint32_t address = 0; // 127.0.0.1 is 0x7F000001, 0 is any address
    std::uint16_t port = 0;

    Endpoint() = default;

    explicit Endpoint(std::uint16_t port) : port(port) {}

    Endpoint(std::string_view address, std::uint16_t port); // numeric, anything else is an error
    static Endpoint Resolve(const std::string& host,
                            std::uint16_t port); // a name or numeric text; waits for the answer
    std::string Address() const;                 // "127.0.0.1"
    std::string Text() const;                    // "127.0.0.1:80"
    auto operator<=>(const Endpoint&) const = default;

    DESCRIBE(Endpoint, (), port, Address, Text)
};

inline std::string ToText(const Endpoint& endpoint) { return endpoint.Text(); }
} // namespace Engine
