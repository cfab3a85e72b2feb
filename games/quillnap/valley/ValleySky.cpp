#include "games/quillnap/valley/ValleySky.h"

#include "engine/graphics/Renderer.h"

namespace Zuvo::Games::Quillnap
{

namespace
{
/// In the order they are added, which is the order they are drawn in.
enum Layer { Dome, Stars, FarRidge, NearRidge };
}

ValleySky::ValleySky(Object& root) : _sky(root.AddChild("ValleySky"))
{
    Platform::Sky& sky = _sky.Add<Platform::Sky>();
    sky.AddDome(White);
    sky.AddStars(160, 7, White);
    sky.AddRidge(16, 0.35f, 0.8f, White, 3);
    sky.AddRidge(22, 0.12f, 0.42f, White, 11);
}

void ValleySky::Paint(const Color& fog, float daylight)
{
    const Color above = Lerp(Color::Hex(0x0A1030), Color::Hex(0x5AA6E8), daylight);
    const auto paint = [this](Layer layer, const Color& colour) { _sky.Child(layer).Get<MeshRenderer>()->SetColor(colour); };
    paint(Dome, Lerp(fog, above, 0.62f));
    paint(Stars, Color::Hex(0xE6ECFF).WithAlpha(Clamp01(1 - 2 * daylight)));
    // So near to the fog that what vanishes in it vanishes into them.
    paint(FarRidge, Lerp(fog, above, 0.16f));
    paint(NearRidge, Lerp(fog, above, 0.08f));
}

}
