#pragma once

#include "games/scp/hud/ScpPrompts.h"

namespace Zuvo::Games::Scp
{

/// One that roams, and is near on foot.
struct Roamer
{
    std::string_view There;    ///< An arrow; empty when there is none.
    bool IsInTheWay = false;

    /// Of several, one that is in the way matters more. One that `isRunningHere` is there in a moment.
    template <typename IsRunningHere>
    static Roamer Near(const ScpMoment& m, AnomalyKind kind, float close, const IsRunningHere& isRunningHere)
    {
        constexpr float CloseForRunning = 16.0f;    // metres
        Roamer near;
        for (const AnomalyNet& a : m.All(kind))
        {
            const bool isComing = isRunningHere(a);
            const float within = isComing ? CloseForRunning : close;
            if (m.GroundTo(a.Position()) >= within)
                continue;
            const auto way = m.WayTo(a.Position());
            if (way.Metres >= within)
                continue;
            near = {m.ArrowTo(way.Next), isComing || ScpPrompts::IsOnTheWay(m, a.Position())};
            if (near.IsInTheWay)
                break;
        }
        return near;
    }

    /// Where the way on leads to it, waiting helps.
    std::string Tell(const ScpMoment& m, std::string_view ahead, std::string_view aside) const
    {
        if (There.empty())
            return {};
        return IsInTheWay ? m.Say.T(ahead, {There}) : m.Say.T(aside, {There, ScpPrompts::Onward(m)});
    }
};

}
