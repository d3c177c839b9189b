/*
 * Draws the progress of the current upload, or a message given to Show, and destroys its own
 * object afterwards. Frame renews the text from qTray, and DrawGui draws whatever was stored last.
 */
#include "app/devtools/recorder/HttpClientProgress.h"
#include "app/devtools/Gate.h"
#include "app/devtools/recorder/HttpClient.h"
#include "app/devtools/recorder/qTray.h"
#include "engine/reflect/Register.h"
#include "engine/render/Screen.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"

REGISTER(Morvane::test::autotest::HttpClientProgress)

namespace Morvane::test::autotest {
using namespace Engine;

static constexpr int FontSize = 40;

Ref<HttpClientProgress> HttpClientProgress::Instance() {
    if (auto existing = Scene::First<HttpClientProgress>()) return existing;
    const Ref<SceneObject> object = Scene::New("HttpClientProgress");
    Scene::Survive(object);
    return object->Add<HttpClientProgress>();
}

void HttpClientProgress::Show(const std::string& content, int second) {
    m_ShowString = content;
    m_ShowEndTime = Time::Real() + static_cast<float>(second);
}

void HttpClientProgress::Frame() {
    // Each frame of an unfinished upload sets the end a second ahead. While qTray still holds a
    // job the object stays, even with the upload finished; without one it goes once the time is
    // up.
    if (const auto job = qTray::CurrentUpload(); job && !job->Finish())
        Show(Text::Format("Uploading...({0}/{1})\r\n{2}", job->FinishCount(), job->FileCount(),
                          qTray::Instance()->GetCollectMessage()),
             1);
    else if (!job && Time::Real() > m_ShowEndTime)
        Scene::Destroy(Object());
}

void HttpClientProgress::DrawGui() {
    if (!Game::DevTools::AreAllowed()) return;
    // Centres the text by an estimate of 20 pixels a character: 30 characters on a width of 1920
    // start at 660.
    const int left = (Screen::Width() - 20 * static_cast<int>(Text::Length(m_ShowString))) / 2;
    const Rect place(static_cast<float>(left), static_cast<float>(Screen::Height() / 2), 500, 20);
    Gui::Label(place, m_ShowString, FontSize, Color::Red);
}
} // namespace Morvane::test::autotest
