#pragma once

#include "engine/net/NetList.h"
#include "engine/net/NetVar.h"
#include "games/social/session/SocialSpaceRunner.h"
#include "platform/records/HouseRecords.h"

namespace Zuvo::Games::Social
{

class HouseWorld;

/// A piece of decor on its way to the visitors.
struct HouseItemNet
{
    FixedText<32> Item;
    uint8_t X = 0, Z = 0;    ///< The tile of least x and z.
    uint8_t Rot = 0;         ///< Quarter turns.

    bool operator==(const HouseItemNet&) const = default;
    void Serialize(NetStream& s) { s.Fields(Item, X, Z, Rot); }
};

/// A visit to somebody's house. The server asks the backend how it is furnished, and again when somebody comes; all build the same room
/// from it.
class HouseRunner final : public SocialSpaceRunner
{
public:
    static constexpr std::string_view Scene = "House";
    static constexpr int MostItems = 60;

    // Written by the server. The order is part of the protocol
    NetList<HouseItemNet> Items{*this, "Items"};
    NetVar<FixedText<32>> Theme{*this, "Theme", "cabin"};
    NetVar<FixedText<64>> OwnerName{*this, "OwnerName"};
    NetVar<bool> Loaded{*this, "Loaded"};    ///< Whatever came of it.

    std::string GameId() const override;
    std::string Title() const override;
    bool IsRoom() const override { return true; }
    std::vector<std::string_view> Tips() const override;
    const std::vector<SeatSpot>& Seats() const override { return _seats; }
    void ServerBegin(const Platform::SessionAssignment& assignment) override;
    void ServerPlayerJoined(const Platform::PlayerIdentity& player) override;

    void LateUpdate() override;

protected:
    Vec3 SpawnPoint(int index) const override;
    void BuildWorld() override;
    bool VoiceWithinParty() const override { return false; }

private:
    static Task<> Load(Ref<HouseRunner> runner, std::string sessionId);
    void Read(const Platform::HouseDto& house);
    void Furnish(const std::vector<HouseItemNet>& items);
    void Rebuild();

    std::vector<SeatSpot> _seats;
    Ref<HouseWorld> _world;
    bool _changed = false;    ///< Since the room was built.
    std::vector<Subscription> _changes;
};

}
