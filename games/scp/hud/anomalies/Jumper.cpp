#include "games/scp/hud/AnomalyHud.h"
#include "games/scp/hud/ScpPrompts.h"

namespace Zuvo::Games::Scp
{

namespace
{

std::string Sighting(const ScpMoment& m, const AnomalyNet& a, float away)
{
    const bool isSeen = m.SeesAhead() && ScpMoment::MiddleOfView(a.Position() + Up * 0.9f);
    return away < 7 && !isSeen ? ScpPrompts::ToLook(m, "scp372.prompt.behind") : "";
}

void Face(Element& on)
{
    const ScareSheet s(on, {0.03f, 0.03f, 0.03f}, 560);
    s.Stroke(40, 250, 480, 80, -8, {0.36f, 0.33f, 0.29f});
    s.Row(8, 60, 56, 140, 10, 160, {0.2f, 0.18f, 0.16f}, 18);
    s.Row(8, 70, 56, 320, 10, 170, {0.2f, 0.18f, 0.16f}, -16);
    s.Stroke(470, 270, 40, 8, -8, {0.08f, 0.04f, 0.03f});
}

const bool Known = AnomalyHud::Add(AnomalyKind::Jumper, {.Sighting = Sighting, .ScareSound = "scp372.flick", .Face = Face});

}

}
