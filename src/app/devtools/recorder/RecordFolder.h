#pragma once
#include <string>

// Where recordings lie: the folder "qTray" in the data folder holds one recording, in a folder named by its id.
namespace Morvane::test::autotest::RecordFolder {
std::string Root(); // with a "/" at its end

// Scripts can name the files that the recorder writes, sends and deletes. Throws unless this one lies in the root, or
// if the package has no developers' tools.
void Check(const std::string& path);
} // namespace Morvane::test::autotest::RecordFolder
