/*
 * Checks the cipher, the compression and the hashes against fixed answers and against their own
 * inverse. The cipher tests depend on the order of calls, because each TripleDes object carries
 * its chain from one message to the next, also past a message that it refuses. The compression
 * tests cover both formats, the size limit and damaged data.
 */
#include "engine/Error.h"
#include "engine/io/Cipher.h"
#include "engine/io/Compress.h"
#include "engine/io/Hash.h"
#include "engine/text/Text.h"
#include <gtest/gtest.h>

using namespace Engine;
using enum TripleDes::Direction;

// Views of string literals, which live as long as the program.
static const BytesView key = Text::BytesOf("0123456789abcdefGHIJKLMN"), start = Text::BytesOf("startnow");

TEST(TripleDes, ChainRunsOnOverMessages) {
    TripleDes encipher(Encipher, key, start), decipher(Decipher, key, start);
    const BytesView message = Text::BytesOf("hello world");
    // The same message twice gives different bytes, as the second starts from the last block of
    // the first. A fresh object begins again with the first result.
    const Bytes first = encipher.Transform(message), second = encipher.Transform(message);
    EXPECT_EQ(first.size(), 16u);
    EXPECT_NE(first, second);
    EXPECT_EQ(first, TripleDes(Encipher, key, start).Transform(message));
    // Padding is always added: 11 bytes become 16, a whole block of 8 also becomes 16, and an
    // empty message becomes 8.
    EXPECT_EQ(encipher.Transform(message.first(8)).size(), 16u);
    EXPECT_EQ(encipher.Transform({}).size(), 8u);
    for (const Bytes& sent : {first, second}) EXPECT_EQ(Text::FromBytes(decipher.Transform(sent)), "hello world");
}

TEST(TripleDes, KnownAnswer) {
    // From "openssl enc -des-ede3-cbc"
    EXPECT_EQ(Text::Hex(TripleDes(Encipher, key, start).Transform(Text::BytesOf("hello world"))),
              "7DB006C5D93E0949007E7E4B8622B64A");
}

TEST(TripleDes, RefusesBadKeysAndMessages) {
    const auto make = [](std::string_view text) { TripleDes(Encipher, Text::BytesOf(text), start); };
    EXPECT_THROW(make("01234567"), Error);
    // The first two parts of the key are equal, so two of the three steps would cancel out.
    EXPECT_THROW(make("0123456701234567abcdefgh"), Error);
    EXPECT_THROW(make("abcdefgh0123456710325476"), Error); // equal but for the parity bits
    // Equal first and third parts are allowed; only neighbours must differ.
    EXPECT_NO_THROW(make("01234567abcdefgh01234567"));

    TripleDes encipher(Encipher, key, start), decipher(Decipher, key, start);
    EXPECT_THROW(decipher.Transform(Bytes(7)), Error);
    EXPECT_THROW(decipher.Transform({}), Error);
    Bytes broken = encipher.Transform(Text::BytesOf("hello world"));
    // In CBC a changed bit of one block flips the same bit in the next block's plain text. The
    // padding 5 5 5 5 5 thus ends in 4, which doesn't fit.
    broken[7] ^= 1; // the last byte of padding
    EXPECT_THROW(decipher.Transform(broken), Error);
    // The decipherer has moved on to the last block of the broken message, which was unchanged, so
    // both sides still agree.
    EXPECT_EQ(Text::FromBytes(decipher.Transform(encipher.Transform(Text::BytesOf("next")))), "next");
}

TEST(Compress, BothFormats) {
    Bytes bytes(1'000'000);
    // Zeros for the first 65536 bytes, then patterns that repeat every 251 bytes: easy to
    // compress, but not all the same.
    for (std::size_t i = 0; i < bytes.size(); ++i) bytes[i] = std::uint8_t(i % 251 * (i >> 16));
    const Bytes small = Compress(bytes);
    EXPECT_LT(small.size(), bytes.size() / 10);
    EXPECT_EQ(Inflate(small), bytes);
    EXPECT_EQ(InflateRaw(BytesView(small).subspan(2)), bytes); // without its header; the checksum behind it is left
    EXPECT_TRUE(Inflate(Compress({})).empty());
    EXPECT_EQ(Inflate(small, bytes.size()), bytes);

    // The limit is exact: the true size passes above, and one byte less is refused.
    EXPECT_THROW(Inflate(small, bytes.size() - 1), Error);
    EXPECT_THROW(InflateRaw(small), Error);
    EXPECT_THROW(Inflate(BytesView(small).first(small.size() - 1)), Error);
    EXPECT_THROW(Inflate({}), Error);
    Bytes broken = small;
    // Damage in the middle shows up either in decoding or in the checksum at the end.
    broken[broken.size() / 2] ^= 0x55;
    EXPECT_THROW(Inflate(broken), Error);
}

TEST(Hash, KnownAnswers) {
    EXPECT_EQ(Text::HexLower(Md5(Text::BytesOf("abc"))), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(TextHash("abc"), 1099313834);
    EXPECT_EQ(TextHash(""), 371857150);
}
