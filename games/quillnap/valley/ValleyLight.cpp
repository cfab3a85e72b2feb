/*
 * Works out the valley's fog and ambient colours from the place along the road, the daylight and
 * the hill's form, and sets the sun and the lamps to suit. AirAt needs no state, and
 * ApplyValleySun weighs the sun against an ambient colour such as AirAt gives. PlaceLamps moves a
 * fixed pool of lights, made once in the constructor, and remembers when and where it last did so.
 */
#include "games/quillnap/valley/ValleyLight.h"

#include "engine/world/World.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

struct AirRow
{
    float Z;
    uint32_t DayFog, NightFog, DayAmbient, NightAmbient;
};
/// The farms, then the middle of each biome.
constexpr AirRow AirTable[] = {
    {40, 0xD9E8C6, 0x1C2436, 0x8A9488, 0x2A3150},
    {165, 0xCFE8C0, 0x1A2433, 0x8A9884, 0x2A3150},
    {325, 0x9DB59A, 0x121C1E, 0x5E7062, 0x222A40},
    {485, 0xBFD9D6, 0x15232E, 0x7E9496, 0x283250},
    {645, 0xE8B48A, 0x2A1E24, 0xA08470, 0x33283A},
    {805, 0xDCE6EE, 0x26303E, 0x9EA8B4, 0x34405A},
    {965, 0x5A3A30, 0x2A1410, 0x5A4440, 0x3A2420},
    {1125, 0xF6DCE6, 0x2A1E34, 0xA89AA2, 0x3A3052},
    {1285, 0xC8C3A4, 0x1A2420, 0x8E8C76, 0x2C3838},
    {1445, 0xF6EBCB, 0x2C2A3E, 0xB4A888, 0x4A4660},
    {1605, 0xB4D4DC, 0x122430, 0x7A9A94, 0x2A4660},
};
// In AirTable this row, at 1445, gives way to one from HillAir. Blending still reads AirTable's Z,
// so the rows of HillAir have to stand at the same place.
constexpr size_t HillRow = 9;
/// By the hill's form.
constexpr AirRow HillAir[] = {
    {1445, 0xF6EBCB, 0x2C2A3E, 0xB4A888, 0x4A4660},
    {1445, 0x8C7A9E, 0x1A1020, 0x6E5A78, 0x2A1A30},
    {1445, 0xD8C8DE, 0x241C30, 0x968AA0, 0x3A3048},
};

}

Air Lerp(const Air& a, const Air& b, float t) { return {Zuvo::Lerp(a.Fog, b.Fog, t), Zuvo::Lerp(a.Ambient, b.Ambient, t)}; }

ValleyLight::ValleyLight(Object& root)
{
    _sun = &root.AddChild("Sun").Add<Light>();
    _sun->Kind = LightKind::Directional;
    _sun->ShadowStrength = 0.6f;
    for (Light*& lamp : _lamps)
    {
        lamp = &root.AddChild("Lantern light").Add<Light>();
        lamp->Range = 10;
        lamp->Intensity = 1.6f;
        lamp->SetEnabled(false);
    }
}

void ValleyLight::ApplyValleySun(float daylight, const Color& ambient)
{
    constexpr Color Day = Color::Hex(0xFFF1D8), Dusk = Color::Hex(0xFFB070), Moon = Color::Hex(0x9DB0E0);
    const bool day = daylight >= 0.5f;
    // Each half of the scale runs from 0 to 1: daylight 0.75 is halfway from dusk to day, 0.25
    // halfway from moon to dusk. At 0.5 both halves agree on tint and intensity.
    const float t = day ? (daylight - 0.5f) * 2 : daylight * 2;
    // At noon the ground gets just a little more than 1 from both, so that colours look as they were picked, snow and woods alike.
    const float noon = std::clamp((1.06f - std::max({ambient.R, ambient.G, ambient.B})) / 0.77f, 0.4f, 0.85f);
    _sun->Tint = day ? Zuvo::Lerp(Dusk, Day, t) : Zuvo::Lerp(Moon, Dusk, t);
    _sun->Intensity = day ? Zuvo::Lerp(0.5f, noon, t) : Zuvo::Lerp(0.6f, 0.5f, t);
    // The sun climbs from 10 to 50 degrees and the moon sinks from 48 to 12, so the swap of sides
    // at 0.5 comes while the light is low.
    _sun->Owner().SetLocalRotation(day ? Euler(10 + 40 * t, -35, 0) : Euler(48 - 36 * t, 150, 0));
    _sun->Shadows = daylight > 0.35f ? LightShadows::Hard : LightShadows::None;
}

Air ValleyLight::AirAt(float z, float daylight, HillForm form)
{
    const auto air = [&](size_t i) -> Air
    {
        const AirRow& row = i == HillRow ? HillAir[static_cast<size_t>(form)] : AirTable[i];
        return {Zuvo::Lerp(Color::Hex(row.NightFog), Color::Hex(row.DayFog), daylight),
                Zuvo::Lerp(Color::Hex(row.NightAmbient), Color::Hex(row.DayAmbient), daylight)};
    };
    // Dusk and dawn glow.
    const float glow = 1 - std::abs(2 * daylight - 1);
    // At daylight 0.75 the glow is 0.5, which pulls the fog a quarter and the ambient 0.3 of the
    // way. At 0 and 1 nothing changes.
    const auto glowing = [glow](const Air& plain) -> Air
    {
        return {Zuvo::Lerp(plain.Fog, Color::Hex(0xF0A070), 0.5f * glow), Zuvo::Lerp(plain.Ambient, Color::Hex(0xC89484), 0.6f * glow)};
    };
    // Finds the first row not behind z. At z = 245 that is the one at 325, mixed half and half
    // with 165. Before the first row or past the last, that row counts alone.
    size_t next = 0;
    while (next < std::size(AirTable) && z > AirTable[next].Z)
        ++next;
    if (next == 0 || next == std::size(AirTable))
        return glowing(air(next == 0 ? 0 : next - 1));
    return glowing(Lerp(air(next - 1), air(next), InverseLerp(AirTable[next - 1].Z, AirTable[next].Z, z)));
}

Color ValleyLight::LampColour(LampKind kind, HillForm form)
{
    switch (kind)
    {
    case LampKind::HillWest:
    case LampKind::HillEast: return Color::Hex(HillLookOf(form, kind == LampKind::HillEast) == HillLook::Shadow ? 0xFF6A3C : 0xFFE7A8);
    case LampKind::Pumpkin: return Color::Hex(0xFF9A3A);
    case LampKind::Candle: return Color::Hex(0xFFD08A);
    case LampKind::Ghost: return Color::Hex(0x8CFFC0);
    default: return Color::Hex(0xFFC46B);
    }
}

void ValleyLight::PlaceLamps(const Vec3& camera, const std::vector<LanternPlace>& lanterns, HillForm form)
{
    constexpr float Reach = 90, MovedEnough = 5;
    const double now = Clock::Real();
    // A changed list alone doesn't get through here, so whoever changes it has to call
    // ForgetLamps, or the old lights stay until the time or the way is up.
    if (now < _nextLamps && glm::distance(camera, _lampsFrom) <= MovedEnough)
        return;
    _nextLamps = now + 0.5;
    _lampsFrom = camera;

    // Empty slots start at the full reach, so a lantern must be nearer than 90 m to enter, and
    // empty slots fill up before a nearer lantern pushes another out.
    struct
    {
        const LanternPlace* Place = nullptr;
        float DistanceSq = Reach * Reach;
    } nearest[LanternLights];
    for (const LanternPlace& lantern : lanterns)
    {
        const Vec3 way = lantern.At - camera;
        const float distanceSq = glm::dot(way, way);
        auto* farthest =
            std::max_element(std::begin(nearest), std::end(nearest), [](const auto& a, const auto& b) { return a.DistanceSq < b.DistanceSq; });
        if (distanceSq < farthest->DistanceSq)
            *farthest = {&lantern, distanceSq};
    }
    for (size_t i = 0; i < _lamps.size(); ++i)
    {
        Light& lamp = *_lamps[i];
        lamp.SetEnabled(nearest[i].Place != nullptr);
        if (!nearest[i].Place)
            continue;
        lamp.Owner().SetPosition(nearest[i].Place->At - Vec3(0, 0.15f, 0));
        lamp.Tint = LampColour(nearest[i].Place->Kind, form);
    }
}

void ValleyLight::SwitchLampsOff()
{
    // The wait in PlaceLamps runs on, so ForgetLamps is what lets them come back at once.
    for (Light* lamp : _lamps)
        lamp->SetEnabled(false);
}

}
