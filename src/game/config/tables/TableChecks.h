#pragma once

namespace Game::TableChecks {
// While this is set, tables also report what a package that is played reads past: columns that fill no field, ids that
// are repeated, and names that mean nothing. It is set while content is packed or read unpacked.
inline bool areOn = false;
} // namespace Game::TableChecks
