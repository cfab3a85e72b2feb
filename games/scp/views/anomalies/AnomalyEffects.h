#pragma once

#include <map>
#include <optional>
#include <vector>

#include "games/scp/views/anomalies/AnomalyView.h"

namespace Zuvo::Games::Scp
{

class ScpAgent;
class ScpRunner;

/// What anomalies leave behind, and what only one game's air holds. Places are the world's.
class AnomalyEffects
{
public:
    static constexpr size_t MostStains = 40;

    explicit AnomalyEffects(Object& owner) : _owner(owner) {}

    void Dust(const Vec3& at);
    void Stain(const Vec3& at);
    /// Where something small went faster than eyes follow.
    void Streak(const Vec3& from, const Vec3& to);
    /// Eyes that are gone when one looks twice.
    void Glimpse(const Vec3& at, const Vec3& eye);
    /// All of these, each frame.
    void Fade(float dt);

    // Each frame, where they belong
    /// Out of extinguishers, as far as they reach.
    void Spray(const ScpRunner& session, float dt);
    /// Eyes that come nearer behind players, and howls.
    void StalkedWoods(const ScpRunner& session, const AnomalyScene& scene);
    /// Glass underfoot, and bangs from nowhere.
    void CabinetMaze(const ScpRunner& session, const AnomalyScene& scene);
    /// Somebody breathes behind whoever stands in the cell without light.
    void Breathe(const ScpRunner& session, int darkCell, const AnomalyScene& scene);

private:
    struct Passing
    {
        Object* Thing;
        float Age = 0.0f;    ///< Seconds.
        Vec3 Velocity = Zero;
    };
    using PassingList = std::vector<Passing>;
    struct Walked
    {
        Vec3 At;
        float OnGlass = 0.0f;    ///< Metres since the last crunch.
    };

    /// Each grows older; those past their time go.
    static void Age(PassingList& things, float dt, float until);
    void HangEyes(const ScpAgent& player, int stepsLeft, const AnomalyScene& scene);

    Object& _owner;
    PassingList _dust, _stains, _streaks, _glimpses, _foam;
    float _foamDue = 0.0f;    ///< Flakes that each player who sprays has yet to let out.
    std::map<uint64_t, Object*> _eyes;     ///< Behind each player, by `ObjectId`.
    std::map<uint64_t, Walked> _walked;    ///< Likewise.
    std::optional<float> _nextHowl, _nextBang;
    float _nextBreath = 0.0f;
};

}
