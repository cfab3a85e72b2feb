#pragma once

#include <vector>

#include "games/gloamforge/logic/rules/MobKind.h"
#include "games/gloamforge/logic/rules/MobState.h"
#include "games/gloamforge/logic/world/VoxelPath.h"

namespace Zuvo::Games::Gloamforge::Logic
{

struct CraftPlayer;

/// One creature. Times are seconds, mostly counting down; positions are feet.
struct Mob
{
    int Id = 0;    ///< never given twice on a stage
    MobKind Kind = MobKind::Zombie;
    MobState State = MobState::Wander;
    Vec3 Position{};
    float Yaw = 0.0f;    ///< 0 faces +z, 90 +x
    float Health = 0.0f, MaxHealth = 0.0f;
    float Speed = 0.0f;     ///< metres a second
    float Damage = 0.0f;    ///< of a blow, shot or bolt
    CraftPlayer* Target = nullptr;

    // The way it follows
    std::vector<PathStep> Path;
    size_t PathIndex = 0;
    float RepathIn = 0.0f;
    Vec3 WanderTo{};
    bool HasWander = false;
    struct
    {
        Cell From, To;
        const VoxelPath::Options* Route = nullptr;
        int Edits = -1;    ///< of the island by then
    } NoWay;               ///< The last search that found none: until something changes, the next would not either.

    float AttackIn = 0.0f;     ///< next blow
    float ShootIn = 0.0f;      ///< next shot, volley or orb
    float AimFor = 0.0f;       ///< how long it has aimed
    float Stun = 0.0f;
    float StateEndsIn = 0.0f;    ///< left of dying, burning, emerging, sinking or rising
    Vec3 Home{};                 ///< Where it appeared: animals and flame spirits stay around there.

    // What only one kind remembers. The other kinds leave it alone.
    struct
    {
        float PanicFor = 0.0f;
        Vec3 PanicFrom{};
    } Animal;
    struct
    {
        float RushFor = 0.0f;
    } Boar;
    struct
    {
        float FuseFor = 0.0f;
    } Hisser;
    struct
    {
        float LeapIn = 0.6f, LeapFor = 0.0f;
    } Weaver;
    struct
    {
        float SwoopFor = 0.0f, DiveIn = 0.0f;
        float CircleAngle = 0.0f, Altitude = 0.0f;    ///< around its prey: radians, metres
    } Flyer;
    struct
    {
        float BlinkIn = 0.0f;
        float BlockIn = 0.0f;         ///< next block that it takes or puts down
        Block Carrying = Block::Air;
        std::vector<float> StaredBy;    ///< by player number: how long each has stared
        bool ByDay = false;
    } Watcher;
    struct
    {
        float StepIn = 0.0f;
        float TargetLitFor = 0.0f;
        Cell NearTorch;
        float NearTorchFor = 0.0f;
    } Stalker;    ///< the Silent and the Elder
    struct
    {
        float RestFor = 0.0f;    ///< after it has taken somebody
    } Elder;
    struct
    {
        float WailIn = 0.0f;
        Vec3 Hover{};    ///< where it floats to
    } Wailer;
    struct
    {
        int BoltsLeft = 0;    ///< of its volley
        float BoltIn = 0.0f;
        Vec3 Hover{};
    } Spirit;
    struct
    {
        float PeekIn = 0.0f, OpenFor = 0.0f;
    } Shell;

    bool FromSpawner = false;
    Cell Spawner;

    bool Is(MobState s) const { return State == s; }
    /// On its way out: dead, or carrying somebody off.
    bool Leaving() const { return Is(MobState::Crumble) || Is(MobState::Take); }
    void Show(MobState s)
    {
        if (!Is(MobState::Burn))
            State = s;
    }

    bool HasPath() const { return PathIndex < Path.size(); }
    bool LeadsTo(const Cell& goal) const { return HasPath() && Path.back().To == goal; }
    void DropPath()
    {
        Path.clear();
        PathIndex = 0;
    }
    void Halt()
    {
        DropPath();
        HasWander = false;
    }
};

}
