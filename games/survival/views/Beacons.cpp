#include "games/survival/views/Beacons.h"

#include "platform/logic/Flat.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/PrimitiveMeshes.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

constexpr float Height = 3.6f, Width = 0.26f;        // as sizes in the sky are
constexpr float Middle = 0.45f;                      // above the horizon: players look down a little
constexpr float ClosesAt = 12, OpensAt = 30;         // metres from the place
constexpr int BeforeHills = 40;                      // in the order in which the sky is painted

}

Beacons::Beacons(Object& root) : _sky(root.AddChild("Beacons").Add<Sky>()) {}

size_t Beacons::Add(const Vec3& place, const Color& color, float width)
{
    Object& sky = _sky.Owner();
    _sky.AddShape(PrimitiveMeshes::Get(PrimitiveType::Quad), color, 0, 0);
    Object& pillar = sky.Child(sky.ChildCount() - 1);
    Material& light = *pillar.Get<MeshRenderer>()->Materials[0];
    light.Map = Halo::Picture();
    light.Queue += BeforeHills;
    pillar.SetActive(false);
    _beacons.push_back({place, color, width, pillar});
    return _beacons.size() - 1;
}

void Beacons::Show(const Vec3& eye, float dt)
{
    for (Pillar& beacon : _beacons)
    {
        const float away = Logic::Flat::DistanceXZ(eye, beacon.Place);
        beacon.Strength = Approach(beacon.Strength, beacon.IsLit ? InverseLerp(ClosesAt, OpensAt, away) : 0.0f, 2, dt);
        beacon.Shown->SetActive(beacon.Strength > 0.01f);
        if (!beacon.Shown->IsActiveSelf())
            continue;
        const Vec3 way = Normalize(Vec3(beacon.Place.x - eye.x, 0, beacon.Place.z - eye.z));
        beacon.Shown->SetLocalPose(way * Sky::Radius + Up * Middle, LookRotation(way));
        beacon.Shown->SetLocalScale({Width * beacon.Width, Height, 1});
        beacon.Shown->Get<MeshRenderer>()->SetColor(beacon.Tint.WithAlpha(0.75f * beacon.Strength));
    }
}

}
