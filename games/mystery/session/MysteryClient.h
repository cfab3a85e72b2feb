#pragma once

#include <string>
#include <vector>

#include "base/Event.h"
#include "engine/graphics/Light.h"
#include "engine/world/Component.h"
#include "games/mystery/logic/StationPlan.h"
#include "games/mystery/session/MysteryWire.h"
#include "platform/net/session/WorldSlot.h"

namespace Zuvo::Games::Mystery
{

class MysteryAgent;
class MysteryRunner;
class MysteryWorld;

/// All that this device knows of the match. Messages of the server end here, and become state, light and sound; HUD, controls and
/// bots read it, and nothing else.
class MysteryClient final : public Component
{
public:
    static constexpr size_t ChatHistory = 80;

    struct ChatEntry
    {
        ChatChannel Channel;
        int Seat;
        std::string Text;
        int Meeting;    ///< Which one it was said in or after.
    };

    explicit MysteryClient(MysteryRunner& runner) : Runner(runner) {}
    /// The client of the session this device is in, or none.
    static MysteryClient* Instance() { return Platform::WorldSlot<MysteryClient>::Current(); }

    MysteryRunner& Runner;

    /// The newest; meaningless until there is one.
    const MysteryViewNet& View() const { return _view; }
    bool HasView() const { return _viewVersion > 0; }
    /// Counts them.
    int ViewVersion() const { return _viewVersion; }
    /// Lines of both channels, oldest first.
    const std::vector<ChatEntry>& Chat() const { return _chat; }
    /// How many there have been.
    int Meetings() const { return _meetings; }
    /// The living sit still in meetings.
    bool CanMove() const;
    /// "?" for a seat that nobody has.
    std::string NameOf(int seat) const;

    Event<MysteryEventKind, int, int> EventReceived;    ///< With subject and value.
    Event<ChatChannel> ChatReceived;
    Event<MysteryAction, MysteryResult> ActionResult;

    // From the runner
    void OnWorldBuilt(const StationPlan& plan);
    void OnView(const MysteryViewNet& view);
    void OnEvent(MysteryEventKind kind, int subject, int value);
    void OnChat(ChatChannel channel, int seat, std::string text);
    void OnLobbyFailed();

    /// Spirits glow, as far as this player knows them.
    void ApplyLook(const MysteryAgent& agent) const;

    void Created() override;
    void LateUpdate() override;
    void Destroyed() override;

private:
    void ApplyAtmosphere();
    void ApplyDarkness();
    void LightTorch();
    void PlaySound(MysteryEventKind kind, int value) const;
    void MoveHands();

    MysteryViewNet _view;
    int _viewVersion = 0;
    std::vector<ChatEntry> _chat;
    int _meetings = 0;
    double _nextStroke = 0.0;

    // Light
    Ref<MysteryWorld> _world;
    const StationLook* _look = nullptr;
    Ref<Light> _moon;
    Ref<Light> _torch;    ///< On the player's body.
    bool _dark = false;
};

}
