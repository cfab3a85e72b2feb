#pragma once

#include "engine/graphics/Renderer.h"

namespace Zuvo::Games::Gloamforge
{

/// What is seen above the fog: a colour overhead, stars all around with a denser band across, and over an island with days and
/// nights its sun and moon. It stays as far from every camera.
class SkyDome
{
public:
    SkyDome(Object& root, uint64_t seed, bool hasSun);

    /// It runs into the fog toward the horizon.
    void SetZenith(const Color& color) { _dome->SetColor(color); }
    void SetStars(float alpha) { _stars->BaseColor.A = alpha; }
    void Turn(const Quat& rotation) { _starObject->SetLocalRotation(rotation); }
    /// Toward where its light comes from, and how much of it shows.
    void SetSun(const Vec3& way, float alpha) { _sun.Show(way, alpha); }
    void SetMoon(const Vec3& way, float alpha) { _moon.Show(way, alpha); }

private:
    struct Disc
    {
        Object* Place = nullptr;
        std::vector<std::pair<MeshRenderer*, Color>> Parts;

        void Make(Object& root, float size, const Color& tint, const Color& shine);
        void Show(const Vec3& way, float alpha);
    };

    Object& _sky;
    MeshRenderer* _dome;
    Object* _starObject;
    std::shared_ptr<Material> _stars;
    Disc _sun, _moon;
};

}
