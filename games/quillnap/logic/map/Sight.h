#pragma once

#include "games/quillnap/logic/map/DimensionLayout.h"
#include "games/quillnap/logic/map/ValleyLayout.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// Whether nothing blocks the straight line between two points.
class ISightCheck
{
public:
    virtual ~ISightCheck() = default;
    virtual bool Clear(const Vec3& from, const Vec3& to) const = 0;
};

class DimensionSight : public ISightCheck
{
public:
    explicit DimensionSight(const DimensionLayout& dimension = DimensionLayout::Current()) : _dimension(dimension) {}
    bool Clear(const Vec3& from, const Vec3& to) const override { return _dimension.Grid.ClearSight(from, to); }

private:
    const DimensionLayout& _dimension;
};

/// Sight over the whole map: where the looker stands decides which props count.
class PropSight : public ISightCheck
{
public:
    explicit PropSight(const ValleyLayout& layout = ValleyLayout::Current())
        : _valley(layout), _dimension(DimensionLayout::For(layout.Id))
    {
    }
    bool Clear(const Vec3& from, const Vec3& to) const override;

private:
    const ValleyLayout& _valley;
    const DimensionLayout& _dimension;
};

}
