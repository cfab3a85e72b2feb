#pragma once

#include <memory>

#include "games/quillnap/logic/map/Spaces.h"
#include "games/quillnap/valley/ChunkSet.h"
#include "games/quillnap/valley/DimensionArt.h"
#include "games/quillnap/valley/GateCurtain.h"
#include "games/quillnap/valley/PlotView.h"
#include "games/quillnap/valley/SidesView.h"
#include "games/quillnap/valley/ValleyLight.h"
#include "games/quillnap/valley/ValleySky.h"

namespace Zuvo::Games::Quillnap
{

/// Everything that is seen of the game's maps. Built once, where somebody looks; from then on a view tells it each frame how the
/// room stands and where the camera is, and it changes only what differs.
class EggValleyArt final : public Component
{
public:
    static constexpr float DrawDistance = 260.0f, CoverDistance = 40.0f;
    static constexpr float FogStart = 40.0f, FogEnd = 240.0f, FarClip = 242.0f;    ///< Where the fog has closed.

    /// At the world's origin, whatever the parent's place.
    static EggValleyArt& Build(Object& parent);

    EggArtKit& Kit() { return *_kit; }
    const LabSpots& Lab() const { return _lab; }
    SidesView& Sides() { return *_sides; }

    // How the room stands
    /// 1 by day, 0 by night.
    void SetDaylight(float daylight, bool lanternsLit);
    float Daylight() const { return _daylight; }
    void SetHillForm(HillForm form);
    HillForm HillFormShown() const { return _hillForm; }
    void SetPlot(int plot, const PlotLook& look) { _plots->Set(plot, look); }
    const PlotLook& LookOf(int plot) const { return _plots->LookOf(plot); }
    /// At the next gate that the player can't pass; −1 for none near.
    void SetCurtain(int biome) { _curtain->Set(biome, _camera, _inDimension); }
    float Bloom = 0.0f;         ///< The garden's great bloom, 0 to 1: tints the air.
    bool BloodMoon = false;
    float BloodShown() const { return _dimension->BloodShown(); }

    // Last in a frame: the camera
    void SetView(const Quat& rotation, float fieldOfView, float aspect) { _sides->SetView(rotation, fieldOfView, aspect); }
    void UpdateCamera(const Vec3& camera, EggSpace space);
    void UpdateCamera(const Vec3& camera) { UpdateCamera(camera, Spaces::Of(camera)); }
    bool InDimension() const { return _inDimension; }
    /// What the camera must clear to…
    const Color& FogColor() const { return _fogColour; }
    /// …and how far it needs to see.
    float FarClipNow() const { return _inDimension ? DimensionArt::FarClip : FarClip; }

    void Created() override;
    void LateUpdate() override;
    /// After the views have told everything.
    int LateOrder() const override { return 100; }
    void Destroyed() override;

private:
    /// One of the hill's looks on one side, one half.
    struct HillPiece
    {
        MeshRenderer* Renderer;
        HillLook Look;
        bool East;
        GroundArea Area;
    };

    void BuildValley(bool persian);
    void SwitchSpace(bool toDimension);
    void SetAir(const Air& air);
    Air ValleyAir(float z) const;

    std::unique_ptr<EggArtKit> _kit;
    std::unique_ptr<ValleyLight> _light;
    std::unique_ptr<ValleySky> _sky;
    std::unique_ptr<PlotView> _plots;
    std::unique_ptr<GateCurtain> _curtain;
    std::unique_ptr<DimensionArt> _dimension;
    std::unique_ptr<SidesView> _sides;

    ChunkSet _chunks, _cover;
    std::vector<HillPiece> _hill;
    std::vector<LanternPlace> _lanterns;
    LabSpots _lab;

    HillForm _hillForm = HillForm::Light;
    const double _builtAt = Clock::Time();
    float _daylight = 1.0f;
    bool _lit = false;
    bool _inDimension = false;
    Vec3 _camera{0.0f};
    Color _fogColour{0.8f, 0.88f, 0.76f};
};

}
