/*
 * Makes the view for a creature from the network by looking its kind up in a table of makers; a
 * number past the end becomes a zombie. The table is indexed by the kind's number, so a new kind
 * needs its maker at the matching place.
 */
#include "games/gloamforge/mobs/Kinds.h"

#include <array>

#include "games/gloamforge/logic/stage/mobs/MobKinds.h"
#include "games/gloamforge/mobs/MobView.h"

namespace Zuvo::Games::Gloamforge
{

/// In the order of `MobKind`.
static constexpr std::array<Kinds::Maker*, Logic::MobKinds::Count> Makers{Kinds::Zombie, Kinds::SilentHead,  Kinds::Animal,     Kinds::Animal,
                                                                          Kinds::Animal, Kinds::Animal,      Kinds::Hisser,     Kinds::BoneArcher,
                                                                          Kinds::Weaver, Kinds::Watcher,     Kinds::NightFlyer, Kinds::Listener,
                                                                          Kinds::Wailer, Kinds::FlameSpirit, Kinds::BlackBone,  Kinds::Animal,
                                                                          Kinds::Shell,  Kinds::Elder};

std::unique_ptr<MobView> MobView::Make(Surroundings& around, const MobNet& mob)
{
    const auto kind = static_cast<size_t>(mob.Kind);
    std::unique_ptr<MobView> view = (kind < Makers.size() ? Makers[kind] : Kinds::Zombie)(around, mob);
    // Hear may call the virtual StateChanges, which reaches the derived view only once its
    // constructor is done.
    view->Hear(mob);
    return view;
}

}
