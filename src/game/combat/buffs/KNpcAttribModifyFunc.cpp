/*
 * Finds the function that carries out a magic attribute by its id and runs it on a unit. ApplyOnce
 * walks a whole skill, while ApplyLasting handles a single use that its caller has prepared. A
 * lasting handler serves both ends, so it must read isEnd, directly or through Change. Both tables
 * are built on first use.
 */
#include "game/combat/buffs/KNpcAttribModifyFunc.h"
#include "game/combat/damage/UnitParts.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/FightSkillMagic.h"

namespace Game {
namespace {
using Handler = KNpcAttribModifyFunc::Handler;

class HandlersById {
  public:
    HandlersById(std::initializer_list<std::span<const Handler>> topics) {
        for (const std::span<const Handler> topic : topics) {
            for (const Handler& handler : topic) {
                // Ids index the table directly: id 7 makes it at least 8 long, and ids without a
                // handler stay null. A later topic replaces an earlier one with the same id.
                handlers.resize(std::max<std::size_t>(handlers.size(), handler.magicId + 1));
                handlers[handler.magicId] = &handler;
            }
        }
    }

    const Handler* Find(int magicId) const {
        return magicId >= 0 && magicId < std::ssize(handlers) ? handlers[magicId] : nullptr;
    }

  private:
    std::vector<const Handler*> handlers;
};
} // namespace

int MagicUse::Amount(std::size_t index) const {
    if (stacks == 1 || DamageConfig::Instance->IsSuperIgnore(attribute.AttribType, static_cast<int>(index)))
        return Plain(index);
    // Multiplying as double keeps large stacked amounts from overflowing an int.
    return Engine::Cut(static_cast<double>(Plain(index)) * stacks);
}

void MagicUse::AddRate(float& field, int thousandths) const { target.Parts().ledger.AddRate(field, thousandths); }

bool MagicUse::Hold(int key) const { return target.Parts().ledger.Hold(attribute.AttribType, key, isEnd); }

void KNpcAttribModifyFunc::ApplyOnce(DamageCompent& launcher, DamageCompent& target, const FightSkillMagic& skill) {
    static const HandlersById oneTime{OneTimeHandlers()};

    // Life is checked before each handler, since an earlier one may have killed the target.
    for (const auto& [magicId, attribute] : skill.WholeMagic)
        if (const Handler* handler = oneTime.Find(magicId); handler && target.IsAlive())
            handler->run({&launcher, target, skill, attribute});
}

const Handler* KNpcAttribModifyFunc::FindLasting(int magicId) {
    static const HandlersById lasting{NumberHandlers(), SkillHandlers(), UnitHandlers()};
    return lasting.Find(magicId);
}

void KNpcAttribModifyFunc::ApplyLasting(const MagicUse& use) {
    if (const Handler* handler = FindLasting(use.attribute.AttribType)) handler->run(use);
}

bool KNpcAttribModifyFunc::IsLasting(int magicId) { return FindLasting(magicId) != nullptr; }
} // namespace Game
