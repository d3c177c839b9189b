/*
 * Keeps one record of times per resource name and shows the records as a table that can be sorted.
 * End writes into the static Lists; ClickRefresh copies its pointers into the panel's list, Sort
 * reorders that list, and Refresh writes it into the rows. Since the records are shared, a later
 * End for a listed name shows at the next Refresh.
 */
#include "app/devtools/panels/ResourceTimePanel.h"
#include "app/devtools/Gate.h"
#include "app/devtools/Rows.h"
#include "app/devtools/gm/GM.h"
#include "app/devtools/gm/NewGM.h"
#include "core/Logger.h"
#include "engine/io/Settings.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "engine/ui/Controls.h"
#include "engine/ui/UiText.h"
#include "game/ui/widgets/Panels.h"
#include <algorithm>

REGISTER(Game::ResourceTimePanel, Game::ResourceTimePanel::Info)

namespace Game {
using namespace Engine;

void ResourceTimePanel::Begin() {
    if (GM::Get()) beginTime = Clock::now();
}

void ResourceTimePanel::End(int type, const std::string& name) {
    if (!GM::Get()) return;
    // One start serves all measurements: a Begin inside another moves it, and two Ends after one
    // Begin count from the same moment.
    const std::chrono::duration<float, std::milli> elapsed = Clock::now() - beginTime;
    Logger::Info("{0}", name);
    if (!Lists.Find(name)) Lists.Add(name, std::make_shared<Info>(Info{name}));
    // A type other than 0, 1 or 2 still leaves a record for the name, but stores no time.
    if (type >= 0 && type < std::ssize(Columns)) (**Lists.Find(name)).*Columns[type].time = elapsed.count();
}

void ResourceTimePanel::Created() {
    if (!DevTools::Admit(*this)) return;
    const auto bind = [this](const ButtonPtr& button, void (ResourceTimePanel::*handler)()) {
        if (button) button->OnClick().Add({this, handler});
    };
    bind(ButtonRefresh, &ResourceTimePanel::ClickRefresh);
    bind(ButtonClose, &ResourceTimePanel::ClickClose);
    bind(LoadTimeButtonSort, &ResourceTimePanel::LoadTimeClickSort);
    bind(InstantiationTimeButtonSort, &ResourceTimePanel::InstantiationTimeClickSort);
    bind(OpenUiTimeButtonSort, &ResourceTimePanel::OpenUiTimeClickSort);
    if (Template) Template->SetActive(false);
}

void ResourceTimePanel::Enabled() { ClickRefresh(); }

void ResourceTimePanel::ClickRefresh() {
    // Starting anew from Lists takes in new resources and drops the sorted order.
    list.clear();
    for (const auto& [name, info] : Lists) list.push_back(info);
    Refresh();
}

void ResourceTimePanel::ClickClose() { Object()->SetActive(false); }

void ResourceTimePanel::Refresh() {
    if (!Template) return;
    // One row more than there are resources, for the titles: 3 resources take 4 rows, and list[0]
    // goes to objs[1].
    DevTools::ShowRows(objs, Template, list.size() + 1);
    FillRow(objs[0], nullptr);
    for (std::size_t i = 0; i < list.size(); ++i) FillRow(objs[i + 1], list[i].get());
}

// Shows the titles if there is no resource.
void ResourceTimePanel::FillRow(const ObjectPtr& row, const Info* info) {
    Panels::Part<UiText>(row, "ResourceName")->SetText(info ? info->Name : NewGM::GetLang("资源名"));
    for (const Column& column : Columns)
        Panels::Part<UiText>(row, column.name)
            ->SetText(info ? Text::Format("{0}", info->*column.time) : NewGM::GetLang(column.title));
}

void ResourceTimePanel::Sort(const Column& column, bool longestFirst) {
    // Stable, so resources with equal times keep the order they had before.
    std::ranges::stable_sort(list, [&](const auto& a, const auto& b) {
        return longestFirst ? (*a).*column.time > (*b).*column.time : (*a).*column.time < (*b).*column.time;
    });
    Settings::SetInt(column.name, longestFirst);
}

void ResourceTimePanel::ClickSort(const Column& column) {
    // A stored 0 sorts the longest first and stores 1, so the next press sorts the shortest first
    // and stores 0.
    const int last = Settings::GetInt(column.name);
    if (last != 0 && last != 1) return;
    Sort(column, /*longestFirst=*/last == 0);
    Refresh();
}
} // namespace Game
