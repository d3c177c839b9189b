#pragma once
#include <string>

namespace Game {
// Scripts get names from outside, so what they write and delete lies in the data folder. Anything else throws an error.
void CheckInDataFolder(const std::string& path);

// A method on a path, as scripts may call it:
//     d.Member("DeleteFile", &InDataFolder<&Utils::DeleteFile>::Run);
template <auto method>
struct InDataFolder;

template <class R, class... A, R (*method)(const std::string&, A...)>
struct InDataFolder<method> {
    static R Run(const std::string& path, A... rest) {
        CheckInDataFolder(path);
        return method(path, static_cast<A>(rest)...);
    }
};
} // namespace Game
