/*
 * Prepares the Live2D girls of a comic and later returns them to the rest of the game. Preload
 * gives each her controller, sends the ends of her motions to the playing document and hides her;
 * Reset takes this back, for further copies too. When the program starts, this code also gives the
 * girls' models functions by which they ask about the comic. BeginDrawing and EndDrawing enclose
 * the time in which girls are drawn through textures, so each beginning needs its end.
 */
#include "features/story/stage/ComicGirls.h"
#include "core/Logger.h"
#include "core/events/Timer.h"
#include "engine/render/MeshRenderer.h"
#include "features/live2d/Live2DMgr.h"
#include "features/live2d/Live2DRTRenderer.h"
#include "features/live2d/model/Comics.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/story/CartoonMgr.h"
#include "features/story/animation/CartoonAnimation.h"
#include "features/story/script/Cartoon.h"
#include "game/account/Player.h"

using namespace Engine;

namespace Game::Cartoon {
namespace {
constexpr float LoadSeconds = 0.05f; // from one girl to the next

// The girls' models ask these.
const bool isConnected = [] {
    // Runs once, as the initialiser of `isConnected`. The models get functions and not values, so
    // each answer comes from the screen of that moment; without one there is no controller name
    // and no automatic play.
    Comics::isPlaying = &CartoonMgr::IsPlaying;
    Comics::controllerName = []() -> std::optional<std::string> {
        if (!CartoonMgr::Ins) return {};
        return CartoonMgr::Ins->GetCartoonNameForContro();
    };
    Comics::isAutoPlaying = [] {
        return CartoonMgr::Ins && CartoonMgr::Ins->cartoonAutoPlay()->autoPlayConfig.isAutoPlay;
    };
    return true;
}();

int SuitOf(int girl, int suit) {
    if (suit >= 1) return suit;
    return Player::me ? Player::me->GetGirlModelId(girl) : 1;
}

// Her ends reach whichever document is playing then.
void ReportEnd(const std::string& motion) {
    // A motion can end after the screen or its document has gone, and is then ignored.
    if (!CartoonMgr::Ins) return;
    if (const auto document = CartoonMgr::Ins->GetCartoonNow()) document->OnEvent(motion);
}

void Prepare(std::pair<int, int> entry) {
    const auto girl = Live2DMgr::Preload(entry.first, SuitOf(entry.first, entry.second), /*forceNew=*/false);
    if (!girl) return;

    // She is shown only for as long as the loading takes, and hidden again until the comic wants
    // her.
    girl->ResetAnimatorController();
    girl->SetActiveSelf(true); // the controller loads only then
    girl->LoadAnimatorController();
    girl->SetActiveSelf(false);

    girl->SetCanTouchHead(false);
    girl->SetCustomPos(true);
    girl->SetIsTouchable(false);
    girl->SetPlayActionSound(false);
    girl->SetLookTo(std::nullopt);
    for (auto* ends : {&girl->eventActionEnd, &girl->eventMotionEnd}) {
        // Cleared first, because a girl may be listed by several documents. Otherwise each end
        // would be reported once for every time she was prepared.
        ends->Clear();
        ends->Add(&ReportEnd);
    }
}

// Returns her to what the other screens expect.
void ResetGirl(const Live2DMgr::Girl& girl, bool isExit) {
    const Ref<Live2DModel> model = girl->Model();
    if (!model) return;
    CartoonAnimation::EndScanline({model->Object()});
    girl->Init();
    // Without an exit she keeps her controller and the listeners of Prepare, and so stays ready
    // for a comic.
    if (isExit) {
        girl->ResetAnimatorController();
        girl->eventActionEnd.Clear();
        girl->eventMotionEnd.Clear();
    }
    girl->SetCustomPos(false);
    girl->SetIsTouchable(true);
    girl->SetIsFromCartoon(false);
    girl->SetPlayActionSound(true);
    girl->SetEnabledAutoMouthInput(false);
    model->SetLastMotionPlay("");
    girl->DestroyAutoMouthInput();
    girl->ReloadUIPos();
    girl->setColorNoRender(Engine::Color::White);
    girl->ResetParameterValue();
    girl->SetActiveSelf(false);
    model->isMultGirlAndHasUsed = false;
    // The comic may have put her under another parent, so she returns to the manager's root.
    model->Object()->SetParent(Live2DMgr::root, Keep::Local);
    girl->SetAnimatorEnabled(true);
    model->SetStandMotion("");
    // The keyword belongs to shared materials and would outlast the comic if it weren't switched
    // off here.
    if (const auto renderer = model->Object()->Below<MeshRenderer>())
        for (const auto& material : renderer->SharedMaterials())
            if (material) material->SetKeyword("_Quan_Xi", false);
}
} // namespace

void ComicGirls::Preload(const Documents& documents, bool spread, const Callback<void()>& done) {
    List girls;
    for (const auto& document : documents)
        girls.insert(girls.end(), document->Live2Ds.begin(), document->Live2Ds.end());
    if (!spread) {
        // The guard keeps a failure with one girl from holding up the others and `done`.
        for (const auto& girl : girls) Log::Guard("loading a comic's girl", [&] { Prepare(girl); });
        done();
        return;
    }
    // Three girls load after 0.05, 0.10 and 0.15 seconds, and `done` follows at 0.16, behind the
    // last of them. Without girls it still goes through the timer, with no delay.
    float delay = 0;
    for (const auto& girl : girls) Timer::Add(delay += LoadSeconds, [girl] { Prepare(girl); });
    Timer::Add(girls.empty() ? 0 : delay + 0.01f, done);
}

void ComicGirls::Reset(const List& girls, bool isExit) {
    if (girls.empty()) return;
    for (const auto& [id, suit] : girls) {
        if (const auto girl = Live2DMgr::LoadImmediately(id, SuitOf(id, suit)))
            ResetGirl(girl, isExit);
        else
            Logger::Error("[ResetLive2D] can not find live2d: {0} {1}", id, SuitOf(id, suit));
    }
    // Further copies aren't in the list, so the manager applies ResetGirl to them.
    Live2DMgr::DealAllMultGirl(&ResetGirl, isExit);
}

void ComicGirls::BeginDrawing(bool isCartoonMode) {
    Live2DMgr::SetOpenRenderTexture(true);
    Live2DRTRenderer::CartoonMode = isCartoonMode;
}

void ComicGirls::EndDrawing() {
    Live2DRTRenderer::ClearScanline();
    Live2DMgr::SetOpenRenderTexture(false);
    Live2DRTRenderer::CartoonMode = false;
}
} // namespace Game::Cartoon
