#pragma once

#include <memory>
#include <optional>

#include <boost/describe/enum.hpp>

#include "engine/net/NetList.h"
#include "engine/net/NetVar.h"
#include "games/creative/logic/ChallengePhase.h"
#include "games/creative/session/BlockNet.h"
#include "platform/logic/MapIds.h"
#include "platform/net/GameRunner.h"

namespace Zuvo::Games::Creative
{

using Logic::ChallengePhase;

class CreativeRoom;
class CreativeWorld;

enum class CreativeMode : uint8_t
{
    Loading,
    Plot,
    Challenge
};

/// How far the plot's edits are stored.
enum class SaveState : uint8_t
{
    Saved,
    Saving,
    Unsaved,
    Failed    ///< And tried again soon.
};
BOOST_DESCRIBE_ENUM(SaveState, Saved, Saving, Unsaved, Failed)

enum class CreativeRole : uint8_t
{
    Visitor,
    Editor,
    Owner,
    Builder    ///< Everybody in a challenge.
};

/// One building session: somebody's own island, which the backend keeps, or a challenge against the clock on an empty one. Here all
/// read what stands, and how things are; the server decides every edit, in a `CreativeRoom`.
class CreativeRunner final : public Platform::GameRunner
{
public:
    static constexpr std::string_view Scene = "BuildIsland";
    static constexpr std::string_view PlayerTemplate = "Zuvo/Prefabs/Builder";
    static constexpr std::string_view PlotMapPrefix = Platform::Logic::MapIds::Plot;    ///< Maps that are somebody's; all others are challenges.

    /// The session of the scene now loaded, or none.
    static CreativeRunner* Instance() { return dynamic_cast<CreativeRunner*>(Active()); }

    // Written by the server. The order is part of the protocol
    NetList<BlockNet> Blocks{*this, "Blocks"};                ///< In no order.
    NetList<FixedText<64>> Editors{*this, "Editors"};         ///< Whom the owner lets build, by user id.
    NetVar<CreativeMode> Mode{*this, "Mode"};
    NetVar<FixedText<64>> OwnerId{*this, "OwnerId"};          ///< Empty in a challenge.
    NetVar<FixedText<64>> OwnerName{*this, "OwnerName"};      ///< Empty in a challenge.
    NetVar<ChallengePhase> Phase{*this, "Phase"};
    NetVar<double> PhaseEndsAt{*this, "PhaseEndsAt"};         ///< Server time; 0 while nobody knows.
    NetVar<FixedText<32>> Theme{*this, "Theme"};
    NetVar<SaveState> Save{*this, "Save"};

    // Everywhere
    bool IsChallenge() const { return Mode == CreativeMode::Challenge; }
    int BlockCount() const { return Blocks.Count(); }
    CreativeRole RoleOf(std::string_view userId) const;
    /// Whether it makes sense for them to try.
    bool CanBuildNow(std::string_view userId) const;
    /// Seconds; 0 while the phase has no end.
    float PhaseSecondsLeft() const;

    /// The session at its server. None on clients, and none before it begins.
    CreativeRoom* Room() const { return _room.get(); }

    CreativeRunner();
    ~CreativeRunner() override;

    // GameRunner
    std::string GameId() const override;
    void ServerBegin(const Platform::SessionAssignment& assignment) override;
    Platform::GameRoom* ServerRoom() const override;
    bool ClientWorldReady() const override { return Mode != CreativeMode::Loading; }

    void Spawned() override;
    void LateUpdate() override;

private:
    friend class CreativeRoom;

    void OnBlockChanged(const ListChange<BlockNet>& change);

    std::unique_ptr<CreativeRoom> _room;
    Ref<CreativeWorld> _world;
    Subscription _blocksChanged;
    bool _worldDirty = false;
    double _nextWorldCheck = 0.0;
};

}
