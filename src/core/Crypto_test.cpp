/*
 * Checks that messages chain in order, which compressed form each decoder takes, which key bytes
 * matter and what a refused key does. Each test sets up fresh ciphers from one key, because a
 * cipher's state moves on with every message it handles.
 */
#include "core/Crypto.h"
#include "engine/io/Compress.h"
#include <gtest/gtest.h>

using Engine::Bytes;
using Engine::Text::BytesOf;

static const std::string key = "0123456789abcdefghijklmnopqrstuv"; // 32 bytes

static Bytes Plain(std::string_view text) { return {BytesOf(text).begin(), BytesOf(text).end()}; }

TEST(Crypto, MessagesChain) {
    Game::Crypto sender, receiver, again;
    for (auto* crypto : {&sender, &receiver, &again}) crypto->Init(key);
    const Bytes body = Plain("hello world");
    const Bytes first = sender.Encode(body, false), second = sender.Encode(body, false);
    // The 11 bytes are padded to two blocks of 8.
    EXPECT_EQ(first.size(), 16u);
    EXPECT_NE(first, second);
    EXPECT_EQ(again.Encode(body, false), first);
    EXPECT_EQ(receiver.Decode(first, false), body);
    EXPECT_TRUE(receiver.Decode({}, true).empty()); // outside the chain
    EXPECT_EQ(receiver.Decode(second, false), body);
    // Seven bytes are no whole block.
    EXPECT_ANY_THROW(receiver.Decode(Plain("1234567"), false));
}

TEST(Crypto, CompressedForms) {
    Game::Crypto sender, settings;
    sender.Init(key);
    settings.Init(key);
    const Bytes body = Plain(std::string(1000, 'a'));
    const Bytes packed = sender.Encode(body, true);
    EXPECT_LT(packed.size(), 100u);
    EXPECT_EQ(settings.DecodeSettings(packed, true), body);
    Game::Crypto server;
    server.Init(key);
    EXPECT_ANY_THROW(server.Decode(packed, true)); // has a header
    // What the server sends has none.
    const Bytes zlib = Engine::Compress(body);
    Game::Encryptor encryptor;
    encryptor.Init(key);
    // The zlib format puts 2 bytes of header before the deflate data and 4 bytes of checksum after
    // it, 6 in all.
    const Bytes raw = encryptor.Encode(std::span(zlib).subspan(2, zlib.size() - 6));
    Game::Crypto receiver;
    receiver.Init(key);
    EXPECT_EQ(receiver.Decode(raw, true), body);
}

TEST(Crypto, WhereTheStartComesFrom) {
    auto encode = [](std::string_view keyText) {
        Game::Encryptor encryptor;
        encryptor.Init(keyText);
        return encryptor.Encode(Plain("x"));
    };
    // Both keys are shorter than 32 bytes, so they share the first 24 as key and the first 8 as
    // start. The full key brings a start of its own.
    EXPECT_EQ(encode(key.substr(0, 24)), encode(key.substr(0, 31)));
    EXPECT_NE(encode(key.substr(0, 31)), encode(key));
    EXPECT_EQ(encode(key), encode(key + "more"));
}

TEST(Crypto, NothingGoesOutInTheClearAfterARefusedKey) {
    Game::Crypto crypto;
    const Bytes body = Plain("secret");
    EXPECT_EQ(crypto.Encode(body, false), body); // no key was asked for
    // The second one is long enough, but its three 8-byte parts are equal, which reduces
    // Triple-DES to single DES.
    for (std::string_view refused : {"short", "01234567012345670123456701234567"}) {
        EXPECT_ANY_THROW(crypto.Init(refused));
        EXPECT_ANY_THROW(crypto.Encode(body, false));
    }
    // A good key ends the refusal.
    crypto.Init(key);
    EXPECT_NE(crypto.Encode(body, false), body);
}
