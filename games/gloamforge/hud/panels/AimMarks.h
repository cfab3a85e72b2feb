#pragma once

#include "games/gloamforge/hud/CraftMoment.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Games::Gloamforge
{

/// Where a thrown eye would land: a ring around the block, and the way there when it would arrive.
class AimMarks
{
public:
    explicit AimMarks(Element& hud);

    /// Each frame, once the camera stands.
    void Update(const CraftMoment& m, const Camera* camera);
    void Hide();

private:
    bool Project(const CraftMoment& m, const Camera& camera);
    void Draw(VectorPainter& painter) const;

    Element& _marks;
    std::vector<Vec2> _ring, _arc;
    bool _isValid = false;
};

/// An arrow down to ground that isn't there, for whoever floats over the void.
std::shared_ptr<Element> MakeNoGroundSign();

}
