#pragma once

namespace Online {
// The tags that players earn in an online fight.
class OnlineTagMgr {
  public:
    // Awards them at the fight's end.
    static void StatisticsTag();
};
} // namespace Online
