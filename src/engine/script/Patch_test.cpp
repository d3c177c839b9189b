#include "engine/script/Patch.h"
#include <gtest/gtest.h>
#include <openssl/evp.h>

using namespace Engine;

namespace {
Replaceable fix("Sample.Fix");

bool Fix(int id) { return fix.Call<bool>(id); }

// The tool that makes patches holds the other half of the key.
struct Signer {
    EVP_PKEY* key = EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519");

    ~Signer() { EVP_PKEY_free(key); }

    Bytes PublicKey() const {
        Bytes bytes(32);
        std::size_t size = bytes.size();
        EVP_PKEY_get_raw_public_key(key, bytes.data(), &size);
        return bytes;
    }

    Bytes Sign(std::string_view text) const {
        Bytes image(64);
        std::size_t size = image.size();
        EVP_MD_CTX* context = EVP_MD_CTX_new();
        EVP_DigestSignInit(context, nullptr, nullptr, nullptr, key);
        EVP_DigestSign(context, image.data(), &size, reinterpret_cast<const std::uint8_t*>(text.data()), text.size());
        EVP_MD_CTX_free(context);
        image.insert(image.end(), text.begin(), text.end());
        return image;
    }
};

std::string messages;
} // namespace

TEST(Patches, FillMethodsUntilUnloaded) {
    Signer signer;
    Patches::SetSink([](std::string_view text) { messages += text; });
    EXPECT_FALSE(Fix(3));
    Bytes image = signer.Sign("print('hello') return {['Sample.Fix'] = function(id) return id == 3 end}");
    EXPECT_THROW(Patches::Load("main", image), Error) << "there is no key yet";
    Patches::SetKey(signer.PublicKey());
    Patches::Load("main", image);
    EXPECT_TRUE(Fix(3));
    EXPECT_EQ(messages, "helloThe patch of main fills 1 methods.");

    Patches::Load("first", signer.Sign("return {['Sample.Fix'] = function(id) return id == 4 end}"));
    EXPECT_TRUE(Fix(4)) << "the last one holds";
    Patches::Unload("first");
    EXPECT_TRUE(Fix(3));

    Bytes changed = image;
    changed.back() ^= 1;
    EXPECT_THROW(Patches::Load("main", changed), Error);
    EXPECT_THROW(Patches::Load("main", Bytes(10)), Error);
    EXPECT_THROW(Patches::Load("main", Signer().Sign("return {}")), Error);
    EXPECT_THROW(Patches::Load("main", signer.Sign("return {['Sample.Fxi'] = print}")), Error);
    EXPECT_THROW(Patches::Load("main", signer.Sign("return {}}")), LuaError);
    EXPECT_TRUE(Fix(3)) << "a bad image changes nothing";
    Patches::Unload("main");
    EXPECT_FALSE(Fix(3));
}
