#include "games/scp/hud/AnomalyHud.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// The doctor's patients look like the sick.
void Face(Element& on)
{
    const ScareSheet s(on, {0.45f, 0.52f, 0.44f}, 560);
    s.Pair(150, 340, 210, 70, 40, {0.9f, 0.9f, 0.82f});
    s.Stroke(190, 400, 180, 30, -3, {0.2f, 0.12f, 0.12f});
}

const bool Known = AnomalyHud::Add(AnomalyKind::Plague, {.ScareSound = "zombie.hit", .Face = Face});
const bool KnowsPatients = AnomalyHud::Add(AnomalyKind::Patient, {.ScareSound = "zombie.hit", .Face = Face});

}

}
