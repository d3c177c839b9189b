/*
 * Builds a theme from a server message in one of two ways: without a template id it takes name,
 * poses and room from the message itself, otherwise it takes them from the template in the
 * settings.
 */
#include "features/cafe/items/NCafeTheme.h"
#include "engine/reflect/Register.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "protocol/gsproto/House.h"

REGISTER(Game::NCafeTheme)

namespace Game {
NCafeTheme::NCafeTheme(const gsproto::decorationTheme& data) : Guid(data.themeId()), Id(data.templateThemeId()) {
    if (Id == 0) {
        Name = data.name();
        for (const auto& pose : data.poses()) {
            if (!pose) continue;
            const NCafeThemeItem item{.Id = pose->templateId(),
                                      .ParentGuid = pose->parentTemplateId(),
                                      .X = pose->posX(),
                                      .Y = pose->posY(),
                                      .Rotate = pose->rotate()};
            Items.push_back(std::make_shared<NCafeThemeItem>(item));
        }
        CanPlaceArea.push_back(static_cast<NCafeAreaType>(data.roomtype()));
        return;
    }

    Template = NCafeManager::Settings->ThemeTemplate(Id);
    // Name, Items and CanPlaceArea then stay empty, while Guid and Id are kept.
    if (!Template) return;
    Name = Template->Name;
    // Each item is copied, so that a change to this theme leaves the shared template alone.
    for (const auto& item : Template->Items) Items.push_back(std::make_shared<NCafeThemeItem>(*item));
    CanPlaceArea.push_back(static_cast<NCafeAreaType>(Template->Area));
}
} // namespace Game
