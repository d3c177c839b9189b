#pragma once

namespace Game {
// Drops the sound files whose bundles lie packed in the data folder from the record of unpacked ones.
void FixRecordJson();
} // namespace Game
