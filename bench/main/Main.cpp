// The entry point of every benchmark. Of the log it prints failures only, so that the figures stay together.
#include "engine/io/LogListener.h"
#include <benchmark/benchmark.h>

int main(int count, char** arguments) {
    Engine::Log::SetPrintFilter([](Engine::Log::Kind kind) { return Engine::Log::IsFailure(kind); });
    benchmark::Initialize(&count, arguments);
    if (benchmark::ReportUnrecognizedArguments(count, arguments)) return 1;
    benchmark::RunSpecifiedBenchmarks();
    benchmark::Shutdown();
    return 0;
}
