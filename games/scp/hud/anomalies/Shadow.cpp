#include "games/scp/hud/AnomalyHud.h"

namespace Zuvo::Games::Scp
{

namespace
{

void Face(Element& on)
{
    const ScareSheet s(on, {0.01f, 0.01f, 0.012f}, 560);
    s.Pair(170, 330, 260, 60, 22, {0.96f, 0.93f, 0.78f});
}

const bool Known = AnomalyHud::Add(AnomalyKind::Shadow, {.ScareSound = "scp280.grab", .Face = Face});

}

}
