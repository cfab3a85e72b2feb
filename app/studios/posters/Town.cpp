#include "app/studios/posters/Stages.h"
#include "games/townlife/logic/TownLayout.h"
#include "games/townlife/world/TownWorld.h"

namespace Zuvo::Shell
{

using namespace Games::TownLife;
using namespace Staging;
namespace TownLayout = Games::TownLife::Logic::TownLayout;

/// The lantern festival, with dancing, between the houses and the café.
Shot Stages::Town(Object& root)
{
    TownWorld& world = root.AddChild("TownWorld").Add<TownWorld>();
    world.Build();
    world.ApplyDarkness(0.8f);
    world.ShowFestival(63, true);

    const Vec3 hook = TownLayout::HookPosition(0), in = Normalize(hook), side(in.z, 0, -in.x), eye = hook - in * 5.2f + Up * 1.45f;
    Fill(root, hook - in * 3.5f + Up * 2.6f, Color::Hex(0xFFD8A0), 0.9f, 10);
    Hero(root, eye, Outfit(6), hook - in * 1.4f - side * 1.5f, -20, Gesture(Emote::Dance));
    Hero(root, eye, Outfit(1), hook - in * 1.8f + side * 1.2f, 15, Gesture(Emote::Cheer));
    return {.Eye = eye, .Target = hook + Up * 1.7f, .Fov = 46, .Glow = 0.4f, .Vignette = 0.2f};
}

}
