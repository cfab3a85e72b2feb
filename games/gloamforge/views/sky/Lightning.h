#pragma once

#include <array>

#include "engine/graphics/Light.h"
#include "games/gloamforge/views/AtlasBox.h"
#include "games/gloamforge/views/IslandView.h"

namespace Zuvo::Games::Gloamforge
{

/// A bolt from the sky with its flash, and thunder that comes later the farther away it struck.
class Lightning
{
public:
    explicit Lightning(IslandView& view);

    /// Under a roof one sees no flash, and hears less.
    void Happens(const StageEventNet& event, bool covered);
    void Update();

private:
    struct Thunder
    {
        double At;
        float Volume, Pitch;
    };

    void Strike(const Vec3& at, bool covered);
    void Draw(const Vec3& at);
    void QueueThunder(float distance, bool covered);
    void Roll();

    IslandView& _view;
    LiveMesh _bolt;
    Light& _light;
    double _struckAt = -100.0;
    float _peak = 0.0f;    ///< The flash's highest light.
    std::vector<Thunder> _thunders;
};

}
