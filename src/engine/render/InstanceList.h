#pragma once
#include "engine/scene/SceneObject.h"
#include <algorithm>

namespace Engine {
// A base of component classes that the drawing pass walks: all living ones in order of creation, inactive ones and
// those of prefabs included.
template <class T>
class InstanceList {
  public:
    template <class Visit>
    static void ForEachActive(Visit visit) {
        for (std::size_t i = 0; i < all.size(); ++i)
            if (T& one = *all[i]; IsAlive(one) && one.IsActive() && !one.Object()->IsPrefab()) visit(one);
    }

    template <class Visit>
    static void ForEach(Visit visit) {
        for (std::size_t i = 0; i < all.size(); ++i)
            if (IsAlive(*all[i])) visit(*all[i]);
    }

  protected:
    InstanceList() { all.push_back(static_cast<T*>(this)); }

    ~InstanceList() { all.erase(std::ranges::find(all, static_cast<T*>(this))); }

  private:
    static bool IsAlive(T& one) { return bool(Ref<T>(one)); }

    static inline std::vector<T*> all;
};
} // namespace Engine
