#pragma once
#include <functional>

// Work that other threads hand to the main thread. It runs at the start of the next frame, in the order posted; what is
// posted meanwhile waits for the frame after.
namespace Engine::App {
void Post(std::function<void()> work); // from any thread
void RunPosted();                      // the frame loop's first step
bool IsMainThread();                   // the main thread is the one that loaded the program
int ThreadId();                        // the calling thread's, as the system knows it
} // namespace Engine::App
