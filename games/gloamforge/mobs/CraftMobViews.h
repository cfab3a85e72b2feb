#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "games/gloamforge/mobs/MobView.h"
#include "games/gloamforge/mobs/PlayerMarks.h"
#include "games/gloamforge/mobs/PumpkinHeads.h"
#include "games/gloamforge/mobs/RealmSounds.h"
#include "games/gloamforge/mobs/SpiritLights.h"

namespace Zuvo::Games::Gloamforge
{

class CraftRunner;

/// Shows every creature of the stage to the player here, and what the creatures do to players. It keeps a view for each that the
/// server tells of, and for a moment longer: they crumble, sink or fall out of the world. Nothing happens where nobody looks.
class CraftMobViews final : public Component
{
public:
    /// Where the Silent Head stands, as long as there is one.
    inline static std::optional<Vec3> SilentAt;
    /// 0..1 within the heartbeat that the player hears, set by whoever makes it. The Elder's veins follow it.
    inline static std::optional<float> HeartPhase;

    const MobView* Find(uint16_t mob) const;
    size_t Count() const { return _views.size(); }
    size_t CountShown() const;

    void Created() override;
    void Update() override;
    void LateUpdate() override;
    /// After the figures of the players are posed.
    int LateOrder() const override { return LateOrderAnimator + 10; }
    void Destroyed() override;

private:
    /// How far creatures are seen in this frame.
    struct Sight
    {
        float Reach;          ///< From the eye.
        float FogDepth;       ///< Along the view.
        float CornerCos;
        Vec3 Ahead;
    };

    void Bind(CraftRunner& runner);
    void LookAround(const CraftRunner& runner);
    Sight FindSight() const;

    void Follow(const CraftRunner& runner, const Sight& sight);
    void Animate(MobView& view, const Sight& sight);
    bool IsUnseen(const MobView& view, const Sight& sight) const;
    void HideInFog(MobView& view, const Sight& sight) const;

    void OnEvent(const StageEventNet& event);
    void OnLaunch(const LaunchNet& launch);
    void TellListeners(const StageEventNet& event);
    MobView* NearestOf(MobKind kind, const Vec3& muzzle, float within) const;
    Vec3 AgentAt(uint64_t who, const Vec3& otherwise) const;

    std::unique_ptr<Surroundings> _around;
    std::unordered_map<uint16_t, std::unique_ptr<MobView>> _views;
    std::vector<MobView*> _alive;              ///< This frame's, in no order.
    std::vector<uint16_t> _seen;               ///< The server's, sorted.
    PlayerMarks _marks;
    PumpkinHeads _pumpkins;
    SpiritLights _lights;
    RealmSounds _sounds;

    struct Launch
    {
        uint16_t Id = 0;
        double When = -100.0;
    };
    std::array<Launch, 12> _orbs;              ///< Orbs turn on their way, and are told of again each time.
    size_t _nextOrb = 0;

    Ref<CraftRunner> _runner;
    std::vector<Subscription> _listening;
    Subscription _edits;
};

}
