#pragma once
#include "engine/NotBuilt.h"

namespace Game {
// The developers' overlay and commands.
class GM {
  public:
    static inline bool Open = true; // the overlay may be opened

    static void Initialize() { NOT_BUILT("lets the log panel hear the log"); }

    static void Create() { NOT_BUILT("creates the overlay, unless it exists"); }

    static void SetActive(bool isActive) { NOT_BUILT("shows or hides the overlay"); }
};

class DebugEditor {
  public:
    static void Create() { NOT_BUILT("creates the debug console"); }
};

class DevelopPanel {
  public:
    static void Destroy() { NOT_BUILT("destroys the developer panel"); }
};

// Reports logged errors to the makers.
class ErrorLog {
  public:
    static ErrorLog& Ins() {
        static ErrorLog log;
        return log;
    }

    void Initialize() { NOT_BUILT("begins to collect errors"); }

    void SetOpen(bool bOpen) { NOT_BUILT("switches the reports on or off"); }
};
} // namespace Game
