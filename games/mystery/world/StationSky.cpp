/*
 * Shows far things as a small copy close to the camera. Created shrinks the owner and subscribes
 * to camera rendering, and Follow then moves the owner for the camera being rendered. AddDome and
 * AddStars both go through Add, which gives each thing the next queue, so the order of adding
 * decides what covers what, not the distance.
 */
#include "games/mystery/world/StationSky.h"

#include "base/Random.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Picture.h"
#include "platform/logic/MapScale.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Mystery
{

using namespace Platform;
using Platform::Logic::MapScale::M;

namespace
{

constexpr float DomeRadius = 300.0f, StarsAway = 240.0f;    // metres

/// Clear at the horizon and below, full overhead.
std::shared_ptr<Texture> Fall()
{
    constexpr int Rows = 64;
    Picture picture(1, Rows);
    for (int y = 0; y < Rows; ++y)
        picture.At(0, y) = Color32(White.WithAlpha(SmoothStep(0.0f, 1.0f, InverseLerp(0.5f, 0.8f, (static_cast<float>(y) + 0.5f) / Rows))));
    return MakeTexture("Sky", std::move(picture), {.Wrap = TextureWrap::Clamp});
}

}

void StationSky::Created()
{
    Owner().SetLocalScale(Vec3(Scale));
    _rendering = Camera::Rendering.Subscribe([this](const Camera& camera) { Follow(camera); });
}

/// Each thing stays in the direction in which it is seen from the camera.
void StationSky::Follow(const Camera& camera)
{
    // A thing at p appears at c * (1 - Scale) + p * Scale, which is Scale * (p - c) away from the
    // camera c. With the camera at 100, a thing at 300 is shown at 104: same direction, 0.02 of
    // the distance.
    Owner().SetPosition(camera.Owner().Position() * (1.0f - Scale));
    // The dome is centred on the camera itself, so its clear edge stays at the horizon wherever
    // the camera goes.
    if (_dome)
        _dome->SetPosition(camera.Owner().Position());
}

void StationSky::Add(const std::shared_ptr<Mesh>& mesh, const Color& tint, const Vec3& position, const Vec3& scale, const Quat& rotation,
                     std::shared_ptr<Texture> texture)
{
    auto material = ZuvoMaterials::NewFade(std::move(texture), tint);
    material->Queue = QueueSky + _layers++;
    Build::Part(Owner(), "Sky", mesh, std::move(material), position, scale, rotation);
}

void StationSky::AddDome(const Color& above)
{
    Add(PrimitiveMeshes::Get(PrimitiveType::Sphere), above, Zero, Vec3(2 * DomeRadius), NoRotation, Fall());
    // Relies on Add having just appended its part as the last child.
    _dome = Owner().Child(Owner().ChildCount() - 1);
    // The camera is inside the sphere, so its inner faces have to be drawn.
    _dome->Get<MeshRenderer>()->Materials[0]->Hidden = HiddenFaces::None;
}

void StationSky::AddStars(int count, uint64_t seed, const Color& tint, float size, bool allRound, const Vec3& middle)
{
    Random random(seed);
    MeshData data;
    data.Clear();
    const Mesh& star = *PrimitiveMeshes::Get(PrimitiveType::Cube);
    for (int i = 0; i < count; ++i)
    {
        const float u1 = random.NextFloat(), u2 = random.NextFloat(), u3 = random.NextFloat();
        // Squaring u3 gathers the stars low down: 0.5 gives a height of 56.5 and not 99.
        const Vec3 place(440 * u1 - 220, 170 * u3 * u3 + 14, allRound ? 440 * u2 - 220 : M(60) + 200 * u2);
        data.Append(star.Data(), 0, Compose(middle + Normalize(place) * StarsAway, Euler(45, 45, 0), Vec3(size * random.Range(0.6f, 1.5f))), 0);
    }
    Add(MakeMesh("Stars", std::move(data)), tint, Zero, One);
}

}
