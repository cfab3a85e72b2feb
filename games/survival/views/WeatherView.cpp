#include "games/survival/views/WeatherView.h"

#include "base/Random.h"
#include "engine/graphics/Camera.h"
#include "engine/world/World.h"
#include "games/survival/logic/forest/SnowPlan.h"
#include "games/survival/logic/sky/Lightning.h"
#include "platform/audio/AudioDirector.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

// Drops fill a box around the camera; what leaves it at one side comes in at the other.
constexpr float BoxHalf = 11, BoxHeight = 12, BoxFloor = -2;
constexpr float BoltSeconds = 0.22f, FlashSeconds = 0.25f, CrackleEvery = 0.6f;
constexpr float SoundSpeed = 340, LongestThunder = 2;

/// Two upright squares that cross, seen from all sides.
const std::shared_ptr<Mesh>& Streak()
{
    static const std::shared_ptr<Mesh> streak = []
    {
        MeshData data;
        data.Clear();
        const MeshData& quad = PrimitiveMeshes::Get(PrimitiveType::Quad)->Data();
        data.Append(quad, 0, Mat4(1.0f), 0);
        data.Append(quad, 0, Compose(Zero, AngleAxis(90, Up), One), 0);
        return MakeMesh("Streak", std::move(data));
    }();
    return streak;
}

std::shared_ptr<Material> MakeFall(std::shared_ptr<Texture> picture)
{
    auto material = ZuvoMaterials::NewFade(std::move(picture));
    material->Hidden = HiddenFaces::None;
    return material;
}

}

WeatherView::WeatherView(SurvivalRunner& runner, Object& root) : _root(root), _wet(MakeFall(nullptr)), _cold(MakeFall(Halo::Picture()))
{
    _lightning = runner.LightningRpc.Heard.Subscribe([this](const Vec3& at, bool strikes) { OnLightning(at, strikes); });
    for (Vec3& drop : _drops)
        drop = Vec3(Random::Shared().Range(-BoxHalf, BoxHalf), Random::Shared().Range(BoxFloor, BoxFloor + BoxHeight),
                    Random::Shared().Range(-BoxHalf, BoxHalf));
}

void WeatherView::Show(const Moment& now)
{
    ShowLightning(now);
    if (const auto fall = FallOf(now); fall && Camera::Main())
        Move(*fall, now);
}

// Rain and snow

/// Some snow is always in the air of the snowy wood.
std::optional<WeatherView::Fall> WeatherView::FallOf(const Moment& now)
{
    const WeatherKind weather = now.Mission->Weather;
    const float light = Lerp(1.0f, 0.42f, now.Darkness);
    const auto tint = [&](const Color& color, float alpha) { return (color * light).WithAlpha(alpha); };
    if (WeatherPlan::IsWet(weather))
        return Fall{static_cast<int>(Drops), {1.2f, -13, 0.4f}, {0.036f, 0.55f, 0.036f}, 0, tint(Color::Hex(0xB4C6DA), 0.5f)};
    const bool inSnow = now.Me && SnowPlan::Contains(*now.Me);
    if (!inSnow && !WeatherPlan::IsCold(weather))
        return std::nullopt;
    const bool isBlizzard = weather == WeatherKind::Blizzard;
    const int flakes = isBlizzard ? static_cast<int>(Drops) : weather == WeatherKind::Snow ? 480 : 140;
    return Fall{flakes, isBlizzard ? Vec3(4.5f, -3.2f, 1.5f) : Vec3(0.3f, -1.4f, 0.1f), isBlizzard ? Vec3(0.22f, 0.13f, 0.22f) : Vec3(0.13f), 0.3f,
                tint(Color::Hex(0xF4F8FF), 1)};
}

void WeatherView::Move(const Fall& fall, const Moment& now)
{
    constexpr float BesideEye = 1.5f;
    const auto wrapped = [](float value, float from, float length) { return from + Wrap(value - from, length); };
    const Quat lean = FromToRotation(Up, -Normalize(fall.Speed));
    _places.clear();
    for (int i = 0; i < fall.Count; ++i)
    {
        Vec3& drop = _drops[static_cast<size_t>(i)];
        drop += fall.Speed * now.Delta + Right * (fall.Sway * std::sin(1.3f * now.Time + static_cast<float>(i)) * now.Delta);
        drop = {wrapped(drop.x, now.Eye.x - BoxHalf, 2 * BoxHalf), wrapped(drop.y, now.Eye.y + BoxFloor, BoxHeight),
                wrapped(drop.z, now.Eye.z - BoxHalf, 2 * BoxHalf)};
        if (drop.y > 0 && glm::distance(drop, now.Eye) > BesideEye)
            _places.push_back(Compose(drop, fall.Sway > 0 ? NoRotation : lean, fall.Size));
    }
    const auto& material = fall.Sway > 0 ? _cold : _wet;
    material->BaseColor = fall.Tint;
    DrawInstances({.Mesh = Streak(), .Material = material, .WorldBounds = Bounds::FromCenter(now.Eye, Vec3(3 * BoxHalf)), .ReceivesShadows = false},
                  _places);
}

// Lightning

void WeatherView::OnLightning(const Vec3& at, bool strikes)
{
    const double now = Clock::Time();
    if (!strikes)
    {
        if (!_ring)
        {
            _ring = _root.AddChild("LightningRing");
            LineRenderer& rim = _ring->Add<LineRenderer>();
            rim.Materials = {ZuvoMaterials::Glow(Color::Hex(0xB7A4FF))};
            rim.Width = 0.12f;
            rim.Loop = true;
            for (int i = 0; i < 32; ++i)
                rim.Points.push_back(HeadingVector(11.25f * static_cast<float>(i)) * Lightning::Radius);
            Build::Part(*_ring, "Ground", PrimitiveType::Cylinder, ZuvoMaterials::NewFade(nullptr, Color::Hex(0x7A66D8, 0.35f)), Zero,
                        {2 * Lightning::Radius, 0.01f, 2 * Lightning::Radius});
        }
        _ring->SetLocalPosition(at + Up * 0.06f);
        _ringUntil = now + Lightning::WarnSeconds;
        _nextCrackle = 0;
        return;
    }
    _ringUntil = -1;
    _boltUntil = now + BoltSeconds;
    _flash = 1;
    if (_bolt)
        _bolt->Destroy();
    _bolt = _root.AddChild("Bolt");
    _bolt->SetLocalPosition(at);
    for (const float width : {0.28f, 0.14f})    // the trunk, and a thinner branch
    {
        LineRenderer& line = _bolt->AddChild("Branch").Add<LineRenderer>();
        line.Materials = {ZuvoMaterials::Glow(Color::Hex(0xEBF0FF))};
        line.Width = width;
        for (float height = 40; height > 5; height -= 6.6f)
            line.Points.push_back(Vec3(Random::Shared().Range(-2.0f, 2.0f), height, Random::Shared().Range(-2.0f, 2.0f)));
        if (width > 0.2f)
            line.Points.push_back(Zero);
    }
    AudioDirector::Hit("lightning.strike", at);
    const Camera* eye = Camera::Main();
    const float away = eye ? glm::distance(eye->Owner().Position(), at) : 0;
    _thunder.push_back(now + std::min(away / SoundSpeed, LongestThunder));
}

void WeatherView::ShowLightning(const Moment& now)
{
    const double time = Clock::Time();
    _flash = std::max(0.0f, _flash - now.Delta / FlashSeconds);
    if (_ring)
    {
        _ring->SetActive(time < _ringUntil);
        if (_ring->IsActiveSelf() && time >= _nextCrackle)
        {
            _nextCrackle = time + CrackleEvery;
            AudioDirector::Hit("lightning.warn", _ring->Position(), 0.8f, Random::Shared().Range(0.9f, 1.15f));
        }
    }
    if (_bolt)
        _bolt->SetActive(time < _boltUntil);
    std::erase_if(_thunder, [&](double arrives)
    {
        if (time < arrives)
            return false;
        // From everywhere: at its place, most of it would be lost in the wind
        AudioDirector::Play("thunder", 1, Random::Shared().Range(0.85f, 1.05f));
        return true;
    });
}

}
