/*
 * Loads the needs of features from a table, keyed by its "Name" column.
 */
#include "core/Hardware.h"
#include "config/CsvFile.h"
#include "engine/reflect/Register.h"

REGISTER(Game::Hardware)

namespace Game {
void Hardware::LoadConfig() { datas = CsvFile::Load<std::string, HardwareData>("Guide/Hardware.txt", "Name", 2); }
} // namespace Game
