#pragma once

#include "engine/world/Component.h"
#include "engine/world/Ref.h"

namespace Zuvo::Games::TownLife
{

class TownScenery;

/// The town as it stands in the scene. Server and clients build the same solid things from `TownLayout`; what is only seen is
/// `TownScenery`, which follows the hour and the festival. It knows no session.
class TownWorld final : public Component
{
public:
    /// Once.
    void Build();

    // Nothing where nobody looks
    /// 0 by day, 1 by night.
    void ApplyDarkness(float dark);
    /// `hooks`: a bit for each that holds a lantern. `lit`: all do, and the garlands shine.
    void ShowFestival(uint8_t hooks, bool lit);

    void Destroyed() override;

private:
    bool _built = false;
    Ref<TownScenery> _scenery;
};

}
