#pragma once

// The services of the game that the sample uses: configuration, texts, timers, events and scripts.
namespace Services {
bool Start(); // needs the content; returns when all have started, or false when one fails
// Starts what maps and fights need besides, after Start.
bool StartBattle();
// Delivers the queued events; call it after each frame.
void Update();
} // namespace Services
