#pragma once

#include <vector>

#include "games/gloamforge/logic/rules/MobKind.h"
#include "games/gloamforge/logic/world/VoxelPath.h"

namespace Zuvo::Games::Gloamforge::Logic
{

struct CraftPlayer;

/// What a creature is seen to do. The numbers travel. Once it burns it shows nothing else, though it goes on acting.
enum class MobState : uint8_t
{
    Wander, Chase, Attack, Stunned, Crumble, Lurk, Watched, Take, Panic, Stare,  //  0
    Fuse, Aim, Leap, Angry, Carry, Swoop, Circle, Burn, Emerge, Sniff,           // 10
    Charge, Sink, Rush, Rise, Shut, Peek,                                        // 20
};

/// One creature, with whatever any kind needs to remember. Times are seconds, mostly counting down; positions are feet.
struct Mob
{
    int Id = 0;  ///< never given twice on a stage
    MobKind Kind = MobKind::Zombie;
    MobState State = MobState::Wander;
    Vec3 Position{};
    float Yaw = 0.0f;  ///< 0 faces +z, 90 +x
    float Health = 0.0f, MaxHealth = 0.0f;
    float Speed = 0.0f;   ///< metres a second
    float Damage = 0.0f;  ///< of a blow, shot or bolt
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
        int Edits = -1;  ///< of the island by then
    } NoWay;             ///< The last search that found none: until something changes, the next would not either.

    float AttackIn = 0.0f;    ///< next blow or leap
    float ShootIn = 0.0f;     ///< next shot, volley or orb
    float AimFor = 0.0f;      ///< has aimed so long
    float Stun = 0.0f;
    float CrumbleFor = 0.0f;  ///< left of dying, burning, emerging or sinking

    // Animals, boars
    Vec3 Home{};  ///< a flame spirit's too
    float PanicFor = 0.0f;
    Vec3 PanicFrom{};
    float RushFor = 0.0f;

    // Hissers, weavers, flyers
    float FuseFor = 0.0f;
    float LeapFor = 0.0f;
    float SwoopFor = 0.0f, DiveIn = 0.0f;
    float CircleAngle = 0.0f, Altitude = 0.0f;  ///< around its prey: radians, metres

    // Watchers
    float BlinkIn = 0.0f;         ///< also a wailer's next wail
    Block Carrying = Block::Air;
    std::vector<float> StaredBy;  ///< by player number: how long each has stared
    bool DayWatcher = false;

    // The Silent and the Elder
    float StepIn = 0.0f;  ///< also a watcher's next block
    float TargetLitFor = 0.0f;
    Cell NearTorch;
    float NearTorchFor = 0.0f;

    // Wailers, spirits, shells
    Vec3 Hover{};
    int BoltsLeft = 0;
    float OpenIn = 0.0f, OpenFor = 0.0f;  ///< OpenFor is also the Elder's rest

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
