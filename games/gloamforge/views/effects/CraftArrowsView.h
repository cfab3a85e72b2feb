#pragma once

#include <array>
#include <memory>

#include "games/gloamforge/views/CraftSounds.h"
#include "games/gloamforge/views/IslandView.h"
#include "games/gloamforge/views/effects/FireLights.h"

namespace Zuvo::Games::Gloamforge
{

/// Everything that is shot or thrown. The server tells where it starts and how it ends; in between each phone flies its own copy,
/// by the same rules.
///
/// The file of that name is their flight, ThrownEnds.cpp how they end, and ThrownLook.cpp what one sees and hears of them.
class CraftArrowsView final : public IslandDetail
{
public:
    static constexpr int Most = 24;

    explicit CraftArrowsView(IslandView& view) : IslandDetail(view), _lights(view) {}

    void Launched(const LaunchNet& launch) override;
    void Happens(const StageEventNet& event) override;
    void Update() override;

    /// In the air, stuck or just stopped.
    int Count() const { return static_cast<int>(std::ranges::count(_thrown, true, &Thrown::Live)); }

private:
    static constexpr float Near = 24.0f, FireNear = 44.0f;    ///< Metres within which it is heard.

    struct Thrown
    {
        Object* Body = nullptr;        ///< Made on first use and kept, as is its loop.
        std::unique_ptr<NearLoop> Loop;
        uint16_t Id = 0;
        Logic::ProjectileKind Kind{};
        bool ByPlayer = false;
        bool Live = false;             ///< Shown.
        bool Flying = false;
        bool Settled = false;          ///< Its end has been told.
        bool Returned = false;         ///< A fireball that was struck back.
        Vec3 At{0.0f}, Velocity{0.0f}, Way = Forward;
        Vec3 Offset{0.0f};                ///< From the true place to the shown one. It fades: an orb that turns must not jump.
        float Age = 0.0f, Rest = 0.0f;    ///< Seconds in the air, and since it stopped.
        float Spin = 0.0f, Trail = 0.0f, Smoke = 0.0f;
        float Pitch = 1.0f;            ///< Pitch of its loop.
        int Order = 0;
        int Light = FireLights::None;

        bool Is(Logic::ProjectileKind kind) const { return Kind == kind; }
        bool IsFire() const { return Is(Logic::ProjectileKind::Fireball) || Is(Logic::ProjectileKind::FireBolt); }
        /// Instead of sticking somewhere.
        bool Bursts() const { return IsFire() || Is(Logic::ProjectileKind::Orb); }
        Vec3 Seen() const { return At + Offset; }
    };
    /// Ends that were shown here before the server told of them.
    struct Ended
    {
        uint16_t Id = 0;
        double When = -100.0;
    };

    // Flight
    /// None once its end has been told.
    Thrown* Find(uint16_t id, bool (*isIt)(const Thrown&));
    Thrown* FindBursting(uint16_t id);
    Thrown& Free();
    void Steer(Thrown& orb, const LaunchNet& launch) const;
    void Fly(Thrown& thrown);
    void RestOn(Thrown& thrown);
    std::optional<float> BlockAlong(const Thrown& thrown, const Vec3& next) const;
    std::optional<float> BodyAlong(const Thrown& thrown, const Vec3& next) const;
    static void Stop(Thrown& thrown, const Vec3& at);

    // Ends
    void Struck(const StageEventNet& event);
    void Returned(const StageEventNet& event);
    void Burst(const StageEventNet& event);
    void Shattered(const StageEventNet& event);
    void Lifted(const StageEventNet& event);
    void EyeDown(const StageEventNet& event);
    std::optional<Vec3> SurfaceAt(const Vec3& at, const Vec3& way) const;
    void End(Thrown& thrown);
    void Hide(Thrown& thrown, bool flashes = false);
    void Remember(uint16_t id);
    bool EndedHere(uint16_t id) const;

    // Look
    void Dress(Thrown& thrown);
    void SoundLaunch(const Thrown& thrown) const;
    void Show(Thrown& thrown);
    void LeaveTrail(Thrown& thrown) const;
    void ShowBurst(Logic::ProjectileKind kind, const Vec3& at) const;
    void SoundNear(float reach, const char* id, const Vec3& at, float volume, const FloatRange& pitch) const;

    std::array<Thrown, Most> _thrown;
    int _launched = 0;
    FireLights _lights;
    std::array<Ended, 8> _ended;
    size_t _nextEnded = 0;
};

}
