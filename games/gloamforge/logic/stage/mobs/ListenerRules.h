#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// The Listener of the deep dark. It is blind: sounds under a roof reach ears, ears wake screamers, and the third shriek calls
/// it. It walks to what it hears, strikes anyone it smells, and booms through rock at anyone it can't reach. It leaves
/// when all is silent, and when it has felled somebody.
class ListenerRules final : public StageFeature
{
public:
    using StageFeature::StageFeature;

    void Tick(float dt);
    /// The deep dark: a sound that a player made.
    void Heard(const Vec3& at, std::string_view who);
    Mob* Out();
    /// Comes up here at once unless it is out already.
    Mob& Call(const Vec3& feet);
    void End();

    void EventsCleared() { _eventsFelt = 0; }
    int Shrieks() const { return _shrieks; }

private:
    static constexpr int ListenerCells = 3;    ///< It stands up where it comes out of the ground.
    static constexpr int StoopedCells = MobKinds::WalkCells(MobKind::Listener);

    struct HeardSound
    {
        Vec3 At;
        const CraftPlayer* Who;
    };
    struct ListenerCall
    {
        Cell Screamer;
        Vec3 At;
        const CraftPlayer* Who;
        float RetryAt = 0.0f;
    };
    /// What the Listener that is out remembers.
    struct ListenerMind
    {
        int Id = 0;
        float StateFor = 0.0f;    ///< left of emerging, sniffing, charging or sinking
        float Quiet = 0.0f;       ///< since it last heard something
        std::optional<HeardSound> Heard;
        struct
        {
            float StuckFor = 0.0f;
            float Best = Unlimited;
        } Progress;
        Vec3 BoomFrom{}, BoomTo{};
        const CraftPlayer* BoomFor = nullptr;
        Vec3 Stood{};
        float HealthThen = 0.0f;
    };

    void Vibration(const Vec3& at, const CraftPlayer* who);
    void ScreamerShrieks(const Cell& ear, const Vec3& at, const CraftPlayer* who);
    Mob* ComeWhenCalled();
    Mob& ComeUp(const Vec3& feet);
    std::optional<Vec3> Spot(const Cell& screamer);
    void Left(Mob* sank);
    void SinkAway(Mob& l);
    void Think(Mob& l, float dt);
    bool Goes(Mob& l, float dt);
    void SniffAbout(Mob& l);
    void GoTo(const Vec3& at, const CraftPlayer* who);
    void Hunt(Mob& l, float dt);
    void Idle(Mob& l, float dt);
    void StrikeAt(Mob& l, CraftPlayer& p, float dt);
    void Roar(Mob& l, const CraftPlayer& p, const Vec3& at);
    void Boom(Mob& l);
    bool OnBoomLine(const CraftPlayer& p) const;
    bool Avoids(const Cell& c) const;

    SimRandom _rng = Stream(0xE9B5DBA58189DBBCu);
    int _shrieks = 0;    ///< since the Listener last left
    const CellRule _avoids = [this](const Cell& c) { return Avoids(c); };
    const VoxelPath::Options _route{.Avoid = _avoids, .MaxNodes = 1500, .Near = 1.0f, .BodyHeight = StoopedCells};
    const VoxelPath::Options _stroll{.Avoid = _avoids, .MaxNodes = 300, .BodyHeight = StoopedCells};
    size_t _eventsFelt = 0;
    std::vector<float> _earRest, _screamerRest;
    std::optional<ListenerCall> _call;
    ListenerMind _mind;
};

}
