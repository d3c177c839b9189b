/*
 * Shows the open bundles as rows, the largest first, with their total size and number. Refresh
 * reads the loader's bundles into a sorted list, then fills one row for each entry. Rows are
 * copies of Template and are kept in objs for the next refresh, so without a Template nothing is
 * shown.
 */
#include "game/assets/bundles/BundlePanel.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Controls.h"
#include "engine/ui/UiText.h"
#include "game/assets/Assets.h"
#include "game/utils/Utils.h"
#include <algorithm>
#include <limits>

namespace Game {
using namespace Engine;
REGISTER(BundlePanel)

static std::string SizeText(std::int64_t bytes) {
    // GetByteDesc takes an int, so larger sizes are written in megabytes here: 3,221,225,472 bytes
    // give "3,072.000M".
    if (bytes <= std::numeric_limits<int>::max()) return Utils::GetByteDesc(static_cast<int>(bytes));
    return Text::Format("{0:N3}M", static_cast<double>(bytes) / (1024 * 1024));
}

void BundlePanel::Created() {
    if (ButtonRefresh) ButtonRefresh->OnClick().Add(this, &BundlePanel::OnButtonClickRefresh);
    if (ButtonClose) ButtonClose->OnClick().Add(this, &BundlePanel::OnButtonClickClose);
    if (Template) Template->SetActive(false);
}

std::int64_t BundlePanel::ReadBundles() {
    std::int64_t total = 0;
    list.clear();
    if (const auto bundles = Assets::GetBundles()) {
        for (const auto& [name, content] : bundles->contents) {
            list.push_back({0, name, SizeText(content.size), content.size, Text::Of(content.way)});
            total += content.size;
        }
    }
    // Keeps one row on the panel when no bundle is open. It is counted as a row but adds nothing
    // to the total.
    if (list.empty()) list.push_back({1, "Test Data", "10KB", 1, "Way"});
    // Equal sizes go by name, which keeps the order the same from one refresh to the next.
    std::ranges::sort(
        list, [](const Info& a, const Info& b) { return a.nSize != b.nSize ? a.nSize > b.nSize : a.Name < b.Name; });
    return total;
}

void BundlePanel::ShowRow(std::size_t index) {
    // Adds at most one row, so the indexes must come in rising order from 0.
    if (index == objs.size()) objs.push_back(Scene::Copy(Template, {.parent = Template->Parent()}));
    const Info& info = list[index];
    const std::pair<std::string_view, std::string> texts[] = {
        {"Index", Text::Format("{0}.", index + 1)}, {"Name", info.Name}, {"Size", info.Size}, {"Way", info.Way}};
    for (const auto& [name, text] : texts) {
        const auto child = objs[index]->Child(name);
        if (const auto label = child ? child->Get<UiText>() : nullptr) label->SetText(text);
    }
    objs[index]->SetActive(true);
}

void BundlePanel::Refresh() {
    if (!Template) return;
    const std::int64_t total = ReadBundles();
    for (std::size_t i = 0; i < list.size(); ++i) ShowRow(i);
    // Rows left over from a longer list are hidden, not destroyed, and serve again when the list
    // grows.
    for (std::size_t i = list.size(); i < objs.size(); ++i) objs[i]->SetActive(false);
    if (TextSize) TextSize->SetText(Text::Format("总大小: {0}", SizeText(total)));
    if (TextCount) TextCount->SetText(Text::Format("总数量: {0}", list.size()));
}
} // namespace Game
