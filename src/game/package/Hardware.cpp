/*
 * Decides whether this device may use a feature, from a table of required memory and excluded
 * models. LoadConfig fills the table of the one shared object, the setters edit its records in
 * place, and IsSupport reads them. A feature without a record is allowed, so before loading
 * nothing is refused unless a setter has added a record.
 */
#include "game/package/Hardware.h"
#include "engine/device/Device.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "game/config/tables/CsvFile.h"

REGISTER(Game::Hardware)

namespace Text = Engine::Text;

namespace Game {
std::shared_ptr<Hardware> Hardware::Get() {
    // The pointer is deliberately not destroyed, so the object outlasts the destruction of statics
    // at exit.
    static const auto& one = *new std::shared_ptr(std::make_shared<Hardware>());
    return one;
}

// Replaces the whole table, including records that the setters changed earlier.
void Hardware::LoadConfig() { datas = CsvFile::Load<std::string, HardwareData>("Guide/Hardware.txt", "Name", 2); }

int Hardware::GetMemorySize() const { return Engine::Device::Facts().memory; }

bool Hardware::IsSupport(const std::string& feature) {
    const auto hardware = Get();
    const auto* found = hardware->datas.Find(feature);
    if (!hardware->IsOpen || !found) return true;
    const HardwareData& needs = **found;
    // A requirement of 0 or less isn't checked. With 3000 needed, a device reporting 2048 is
    // refused.
    if (needs.Momory > 0 && hardware->GetMemorySize() < needs.Momory) return false;
    const std::string& model = Engine::Device::Facts().model;
    // Entries are compared whole. Dropping empty ones matters because RemovePhone leaves them
    // behind, and one would match a device whose model is empty.
    return std::ranges::none_of(Text::Pieces(needs.Phone, ";", Text::Empty::Drop),
                                [&](std::string_view excluded) { return Text::EqualInAnyCase(excluded, model); });
}

std::shared_ptr<HardwareData> Hardware::GetData(const std::string& feature) {
    // The index operator adds an empty pointer for an unknown feature; through the reference the
    // new record lands in the table itself.
    std::shared_ptr<HardwareData>& data = datas[feature];
    if (!data) data = std::make_shared<HardwareData>();
    return data;
}

void Hardware::AddPhone(const std::string& feature, const std::string& model) {
    std::string& models = GetData(feature)->Phone;
    models += (models.empty() ? "" : ";") + model;
}

// The separators stay; an empty entry excludes nothing.
void Hardware::RemovePhone(const std::string& feature, const std::string& model) {
    std::string& models = GetData(feature)->Phone;
    std::vector<std::string> entries = Text::Split(models, ";");
    // Clears each equal entry, but unlike IsSupport it heeds case. Taking "B" from "A;B;C" leaves
    // "A;;C".
    for (std::string& entry : entries)
        if (entry == model) entry.clear();
    models = Text::Join(entries, ";");
}
} // namespace Game
