#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/io/LogListener.h"
#include "engine/scene/Component.h"
#include <string>
#include <vector>

// Hears the log while a test runs, and hands on the errors of the main thread.
class LogCollection : public Engine::Component {
  public:
    using Kind = Engine::Log::Kind;

    void MyLogCallback(std::string_view condition, std::string_view stackTrace, Kind type);

    virtual void ErrorCollection(std::string_view condition, std::string_view stackTrace, Kind type) {}

    void Started() override;
    void Destroyed() override;

    DESCRIBE(LogCollection, (Engine::Component), MyLogCallback, ErrorCollection)

  private:
    Engine::Log::Listener listener;
};

// Gathers the errors of comics by their script, each with the command that ran. A test driver uses it like this:
//
//     LogCollectionCartoon.OnInit()
//     LogCollectionCartoon.fileRunNow = 'school/morning'  -- before each comic
//     LogCollectionCartoon.Save2File()
class LogCollectionCartoon : public LogCollection {
  public:
    static inline std::string fileRunNow; // nothing is gathered while it is empty

    // Begins anew.
    static void OnInit();
    // Writes what was gathered as a table.
    static void Save2File();
    // Returns true for errors that are left out.
    static bool IsFilter(std::string_view log);

    void ErrorCollection(std::string_view condition, std::string_view stackTrace, Kind type) override;

    DESCRIBE(LogCollectionCartoon, (LogCollection), fileRunNow, dicError, filter, OnInit, Save2File, IsFilter)

  private:
    static inline std::string resultPath = "Assets/_Game/动画运行报错结果.txt"; // below the folder the program runs in
    static inline Engine::OrderedMap<std::string, std::vector<std::string>> dicError; // by script
    static inline std::vector<std::string> filter;
};
