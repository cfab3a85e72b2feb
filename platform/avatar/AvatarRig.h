#pragma once

#include <memory>

#include "engine/graphics/Renderer.h"
#include "engine/world/Component.h"
#include "engine/world/Ref.h"

namespace Zuvo::Platform
{

struct AvatarFigure;

/// A built figure: its bones by name, and what shows it. Without a display there are no bones; everything here still works.
/// Destroy its object to remove the figure.
class AvatarRig final : public Component
{
public:
    Ref<Object> Hips, Spine, Chest, Neck, Head;    ///< Only the hips are ever moved, all others just turn.
    Ref<Object> ArmL, ForearmL, HandL, ArmR, ForearmR, HandR;
    Ref<Object> LegL, ShinL, FootL, LegR, ShinR, FootR;
    Ref<Object> EyeL, EyeR;                        ///< Flattened to blink.
    Ref<Object> Cape;
    Ref<Object> Buddy;                             ///< Floats beside the head.
    Ref<Object> HandSlot;                          ///< In the right fist: what a figure holds goes below it.

    bool Zombie = false;
    float HipsHeight = 0.0f;                       ///< Metres above the feet, standing.
    Ref<SkinnedRenderer> Skin;

    bool HasBones() const { return static_cast<bool>(Hips); }
    /// Keeps what shows the figure for as long as the rig lives.
    void Own(std::shared_ptr<const AvatarFigure> figure) { _figure = std::move(figure); }
    /// One material for the whole figure and everything attached to it: statues, ice.
    void SetMaterial(const std::shared_ptr<Material>& material);

private:
    std::shared_ptr<const AvatarFigure> _figure;
};

}
