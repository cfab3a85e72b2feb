#pragma once

#include <memory>

#include "engine/audio/AudioSource.h"
#include "games/gloamforge/views/IslandView.h"

namespace Zuvo::Games::Gloamforge
{

class Hearts;
class Sleepers;

/// Brings the scene's island to life where somebody looks: its sky and weather, everything with a model, a light or a sound of its
/// own, and what happens on the stage. Each of these is an `IslandDetail`.
///
/// It joins the island's own object, waits until an island is taken into use, and then follows the session. Pictures without a
/// session set `Look`.
class CraftWorldView final : public Component
{
public:
    // For pictures, set before the island is taken into use
    bool AllCrystalsAwake = false;
    std::optional<Vec3> LightFocus;    ///< Where lights are needed, instead of around the camera.
    StageLook Look;                    ///< How things stand where there is no session.

    /// Builds a stage's island here and now, and uses it: for pictures.
    const Logic::StageWorld& BuildForClient(int stage);
    bool Built() const { return _view != nullptr; }

    // For the HUD
    int AwakeCrystals() const;
    /// On the ground, whatever their height.
    int AwakeCrystalsWithin(const Vec3& at, float reach) const;
    /// All that are left, awake or not.
    std::span<const Logic::Cell> Crystals() const;
    /// The heartbeat that is heard; none until there was one.
    const AudioSource* HeartBeatLoop() const;
    /// 0..1 within it, as long as it is heard.
    std::optional<float> HeartPhase() const;

    void Created() override;
    /// After the session has said how things stand.
    void LateUpdate() override;
    int LateOrder() const override { return 10; }

private:
    void UseWorld();
    void MakeDetails();
    template <typename Detail, typename... Args>
    Detail& Make(Args&&... args)
    {
        auto detail = std::make_unique<Detail>(*_view, std::forward<Args>(args)...);
        Detail& made = *detail;
        _details.push_back(std::move(detail));
        return made;
    }

    void OnChanged(const Logic::Cell& cell, Logic::Block before, Logic::Block now);
    void Follow(CraftRunner* runner);
    void ReadMoment();

    Ref<IslandBlocks> _island;
    std::unique_ptr<IslandView> _view;
    std::vector<std::unique_ptr<IslandDetail>> _details;
    Sleepers* _sleepers = nullptr;     // among the details, as is the next
    Hearts* _hearts = nullptr;
    Ref<CraftRunner> _runner;
    Subscription _used, _changed, _events, _launches;
};

}
