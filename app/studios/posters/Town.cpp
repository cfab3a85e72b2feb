#include "app/studios/posters/Stages.h"
#include "games/townlife/logic/TownLayout.h"
#include "games/townlife/world/TownWorld.h"

namespace Zuvo::Shell
{

using namespace Games::TownLife;
using namespace Staging;
namespace TownLayout = Games::TownLife::Logic::TownLayout;

/// The lantern festival, with dancing.
Shot Stages::Town(Object& root)
{
    TownWorld& world = root.AddChild("TownWorld").Add<TownWorld>();
    world.Build();
    world.ApplyDarkness(0.5f);
    world.ShowFestival(63, true);

    const Vec3 s = TownLayout::Station(TownLayout::LanternCrateStation), eye = s + Vec3(-3.2f, 1.5f, -7.4f);
    Fill(root, s + Vec3(-2.5f, 2.6f, -3.9f), Color::Hex(0xFFD8A0), 1.3f, 10);
    Hero(root, eye, Outfit(6), s + Vec3(-0.4f, 0, -3.3f), -20, Gesture(Emote::Dance));
    Hero(root, eye, Outfit(3), s + Vec3(-1.9f, 0, -3.6f), 15, Gesture(Emote::Cheer));
    Hero(root, eye, Outfit(7), s + Vec3(-3.2f, 0, -2.9f), -10, Gesture(Emote::Wave));
    return {.Eye = eye, .Target = s + Vec3(0.6f, 2.2f, 5.1f), .Fov = 52, .Glow = 0.4f, .Vignette = 0.2f};
}

}
