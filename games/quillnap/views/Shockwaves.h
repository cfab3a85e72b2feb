#pragma once

#include <vector>

#include "games/quillnap/art/InstanceSet.h"

namespace Zuvo::Games::Quillnap
{

class ViewStage;

/// Rings that spread over the ground where something has hit it.
class Shockwaves
{
public:
    static constexpr size_t Most = 12;    ///< At a time; a new one takes the oldest's place.
    static constexpr float Seconds = 0.5f;

    explicit Shockwaves(ViewStage& stage) : _stage(stage) { _live.reserve(Most); }

    /// `from` and `to`: its radius in metres, at first and at last.
    void Spread(const Vec3& at, float from, float to, const MaterialPtr& material, float time);
    void Draw(float time);

private:
    struct Wave
    {
        Vec3 At;
        float From, To, Start;
        InstanceBatch* Ring;
    };

    ViewStage& _stage;
    std::vector<Wave> _live;    // oldest first
};

}
