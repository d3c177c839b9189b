#include "app/devtools/build/Signing.h"
#include "engine/Error.h"
#include "engine/io/Console.h"
#include "engine/io/File.h"
#include "engine/text/Text.h"
#include "game/assets/bundles/BundleTrust.h"
#include <fcntl.h>
#include <memory>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <unistd.h>

namespace Game {
using namespace Engine;

constexpr std::size_t KeyBytes = 32;
constexpr std::size_t SignatureBytes = 64;

static auto KeyOf(const Bytes& secret) {
    return std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)>(
        EVP_PKEY_new_raw_private_key(EVP_PKEY_ED25519, nullptr, secret.data(), secret.size()), &EVP_PKEY_free);
}

SigningKey::SigningKey(Bytes secretPart) : secret(std::move(secretPart)) {
    if (secret.size() != KeyBytes || !KeyOf(secret)) throw Error("a signing key has 32 bytes");
}

static void WriteNewKey(const std::string& path) {
    Bytes secret(KeyBytes);
    if (RAND_bytes(secret.data(), KeyBytes) != 1) throw Error("there is no randomness for a new signing key");

    if (const std::string folder = Path::FolderOf(path); !folder.empty()) Folder::Create(folder);
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, S_IRUSR | S_IWUSR);
    if (file < 0) throw Error("can't create the signing key " + path);

    const std::string text = Text::HexLower(secret) + "\n";
    const bool isWritten = write(file, text.data(), text.size()) == std::ssize(text);
    close(file);
    if (!isWritten) {
        unlink(path.c_str()); // half a key
        throw Error("can't write the signing key " + path);
    }
    Engine::App::WriteLine("Made a new signing key, " + path +
                           ". Keep a copy: installed games take patches of this key only.");
}

SigningKey SigningKey::FromFile(const std::string& path) {
    if (!File::Exists(path)) WriteNewKey(path);

    try {
        return SigningKey(Text::FromHex(Text::Trim(File::ReadText(path))));
    } catch (const std::exception& error) {
        throw Error("The signing key " + path + " can't be used: " + error.what());
    }
}

Bytes SigningKey::Public() const {
    Bytes key(KeyBytes);
    std::size_t size = key.size();
    if (EVP_PKEY_get_raw_public_key(KeyOf(secret).get(), key.data(), &size) != 1)
        throw Error("the key has no public part");
    return key;
}

Bytes SigningKey::Sign(BytesView message) const {
    const auto key = KeyOf(secret);
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(), &EVP_MD_CTX_free);

    Bytes signature(SignatureBytes);
    std::size_t size = signature.size();
    if (!context || EVP_DigestSignInit(context.get(), nullptr, nullptr, nullptr, key.get()) != 1 ||
        EVP_DigestSign(context.get(), signature.data(), &size, message.data(), message.size()) != 1)
        throw Error("signing failed");
    return signature;
}

// Returns the lines of the signed list for all files below a folder, with `prefix` in front of their names.
static std::string LinesOf(const std::string& folder, const std::string& prefix) {
    std::string lines;
    for (const std::string& file : Folder::Files(folder, "", Folder::Depth::All)) {
        const std::string name = prefix + file.substr(folder.size());
        if (name != BundleTrust::FileName) lines += Text::HexLower(Sha256OfFile(file)) + " " + name + "\n";
    }
    return lines;
}

void SigningKey::SignFolder(const std::string& folder, const ListHead& head, const std::string& beside) const {
    std::string list = Text::Format("serial {0}\n", head.serial);
    if (!head.package.empty()) list += Text::Format("package {0}\n", head.package);
    list += LinesOf(folder, "");
    if (!beside.empty()) list += LinesOf(beside, Path::NameOf(beside.substr(0, beside.size() - 1)) + "/");

    Bytes file = Sign(Text::BytesOf(list));
    file.insert(file.end(), list.begin(), list.end());
    File::Write(folder + std::string(BundleTrust::FileName), file);
}
} // namespace Game
