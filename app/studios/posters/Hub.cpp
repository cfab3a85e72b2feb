/*
 * Frames three greeting avatars before one portal of the hub world, with eye, figures and light
 * all placed from that portal's position.
 */
#include "app/studios/posters/Stages.h"
#include "games/social/hub/HubWorld.h"

namespace Zuvo::Shell
{

using namespace Staging;

/// Friends before a gate that leads to a game.
Shot Stages::Hub(Object& root)
{
    using Games::Social::HubWorld;
    root.AddChild("HubWorld").Add<HubWorld>().Build();
    // out runs from the world's origin through the portal, so subtracting it steps back toward the
    // middle; side is out turned a quarter about the vertical.
    const Vec3 gate = HubWorld::PortalSpots()[1].Position, out = Normalize(gate), side(out.z, 0, -out.x);
    const Vec3 eye = gate - out * 8.2f + side * 0.5f + Up * 1.5f;
    Fill(root, gate - out * 6.0f + Up * 2.6f, Color::Hex(0xFFD3A1), 1.2f, 7);
    Hero(root, eye, Outfit(0), gate - out * 4.4f - side * 0.65f, 10, Gesture(Emote::Wave));
    Hero(root, eye, Outfit(1), gate - out * 4.0f + side * 1.0f, -10, Gesture(Emote::Cheer));
    Hero(root, eye, Outfit(6), gate - out * 2.4f + side * 2.2f, -30, Gesture(Emote::Wave));
    return {.Eye = eye, .Target = gate + Up * 2.0f, .Fov = 50, .Glow = 0.4f, .Vignette = 0.2f};
}

}
