/*
 * Defines the planning of a phone notice as a NOT_BUILT note; none of the arguments is read.
 */
#include "account/PhoneNotificaiton.h"
#include "engine/NotBuilt.h"

namespace Game {
void PhoneNotificaiton::SetNotification(const std::string&, const std::string&, const std::string&, int, int, int, int,
                                        const std::string&, const std::string&) {
    NOT_BUILT("plans a notice");
}
} // namespace Game
