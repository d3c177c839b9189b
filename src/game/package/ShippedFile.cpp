/*
 * Fetches a file of the app's package by a web request that the constructor builds and sends at
 * once. The accessors read the response without checking it, so await the object and test IsRead
 * before using Bytes or Lines.
 */
#include "game/package/ShippedFile.h"
#include "engine/io/File.h"
#include "engine/net/Http.h"
#include "game/package/Dir.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;

ShippedFile::ShippedFile(std::string_view name)
    : request(Utils::HandlerVantroWebRequest(Path::Below(Dir::unpack(), name), nullptr)) {
    request->Send();
}

bool ShippedFile::Done() const { return request->Done(); }

// The error text counts only once the request is done; before that, an empty one would look like
// success.
bool ShippedFile::IsRead() const { return Done() && request->ErrorText().empty(); }

const std::string& ShippedFile::Address() const { return request->Address(); }

BytesView ShippedFile::Bytes() const { return request->Body(); }

std::vector<std::string> ShippedFile::Lines() const {
    std::vector<std::string> lines;
    for (const std::string& line : Text::Split(request->Text(), "\n"))
        if (std::string name = Text::Trim(line); !name.empty()) lines.push_back(std::move(name));
    return lines;
}
} // namespace Game
