/*
 * Measures frame rate, traffic, ping and lost answers for the panel's title. The static calls let
 * other code report without holding the panel: they reach it through Ins and do nothing while that
 * is empty. Frame renews the frame rate and the bytes about once a second of real time, while
 * PhysicsStep counts steps to send pings and to close each window of link figures.
 */
#include "app/devtools/panels/UI_PvpDebug.h"
#include "app/devtools/Gate.h"
#include "engine/math/Arithmetic.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "engine/ui/UiText.h"
#include "game/fight/level/Fight.h"
#include "game/online/FightConfig.h"
#include "game/online/commands/DebugCommands.h"
#include "game/online/room/RoomPlayer.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Utils.h"

REGISTER(Game::UI_PvpDebug)

namespace Game {
using namespace Engine;

namespace {
constexpr int StepsPerPing = 5;
constexpr int StepsPerWindow = 60;
} // namespace

void UI_PvpDebug::Started() {
    if (!DevTools::Admit(*this)) return;
    Ins = this;
    _txtFPS = Panels::Part<UiText>(Object(), "PnlTitle/txtFPS");
    _txtPing = Panels::Part<UiText>(Object(), "PnlTitle/txtPing");
    _txtBytes = Panels::Part<UiText>(Object(), "PnlTitle/txtBytes");
    _txtLost = Panels::Part<UiText>(Object(), "PnlTitle/txtLost");
    if (const auto player = Fight::GetLocalPlayer())
        Panels::Part<UiText>(Object(), "PnlTitle/txtId")->SetText(Text::Format("index: {0}", int(player->index)));
}

void UI_PvpDebug::AddBytes(int n) {
    if (Ins) Ins->_totalBytes += n;
}

void UI_PvpDebug::SendPing(int frameIdx) {
    if (!Ins || !Online::FightConfig::IsOnline()) return;
    Online::MessagePing::SendToServer(frameIdx);
    Ins->_dicPing.Add(frameIdx, Time::Real());
    ++Ins->_pingSendCount;
}

void UI_PvpDebug::OnPingRsp(int frameIdx) {
    const float* sent = Ins ? Ins->_dicPing.Find(frameIdx) : nullptr;
    // An unknown or repeated answer finds no entry, as the first answer removes it.
    if (!sent) return;
    Ins->_pingTime += Time::Real() - *sent;
    ++Ins->_pingRecvCount;
    // This comes last, since sent points into the dictionary.
    Ins->_dicPing.Remove(frameIdx);
}

void UI_PvpDebug::Frame() {
    ++_nFrameCount;
    const float elapsed = Time::Real() - _lastTime;
    if (elapsed < 1) return;
    // Divided by the time that really passed: 60 frames in 1.25 seconds give 48.
    _txtFPS->SetText(Text::Format("fps: {0}", Cut(std::exchange(_nFrameCount, 0) / static_cast<double>(elapsed))));
    _txtBytes->SetText(_totalBytes == 0 ? "" : "bytes: " + Utils::GetByteDesc(_totalBytes));
    _lastTime = Time::Real();
}

void UI_PvpDebug::PhysicsStep() {
    ++_fixedFrameCount;
    // Online this makes 12 pings per window, at steps 5, 10 and so on to 60. The last goes out
    // before ShowLink and counts as sent in the closing window.
    if (_fixedFrameCount % StepsPerPing == 0) SendPing(_fixedFrameCount);
    if (_fixedFrameCount % StepsPerWindow == 0) ShowLink();
}

// The ping is half of the way there and back.
void UI_PvpDebug::ShowLink() {
    constexpr float HalfInMilliseconds = 500;
    // The sum is in seconds: 3 answers that took 0.24 in all give 0.24 * 500 / 3 = 40
    // milliseconds.
    const float ping = _pingRecvCount > 0 ? _pingTime * HalfInMilliseconds / static_cast<float>(_pingRecvCount) : 0;
    const float answered =
        _pingSendCount > 0 ? static_cast<float>(_pingRecvCount) / static_cast<float>(_pingSendCount) : 1;
    _txtPing->SetText(Text::Format("ping: {0}", Cut(ping)));
    _txtLost->SetText(Text::Format("lost: {0}%", Cut((1 - answered) * 100)));

    _pingTime = 0;
    _pingSendCount = 0;
    _pingRecvCount = 0;
}
} // namespace Game
