#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <vector>

#include "base/Event.h"
#include "base/Pace.h"
#include "games/creative/session/BuildResult.h"
#include "platform/logic/MapScale.h"
#include "platform/logic/Predictions.h"
#include "platform/ui/session/LocalPlayer.h"

namespace Zuvo
{
struct Ray;
}

namespace Zuvo::Games::Creative
{

class BuildGhost;
class CreativeAgent;
class CreativeRunner;
class CreativeWorld;

/// The hands of the player at this device: aims at a cell, places, removes and turns, by key, button or a tap on the ground. A block
/// that the server will surely accept shows at once.
class CreativeLocalControls final : public Platform::LocalControls
{
public:
    static constexpr float AimDistance = 14.0f;                          ///< Metres from the camera.
    static constexpr float TapDistance = Platform::Logic::MapScale::M(60);

    CreativeLocalControls();
    ~CreativeLocalControls() override;

    CreativeAgent* Agent() const { return _agent.Get(); }

    /// The kind of the next block, by its place in PlotRules::Kinds.
    int Slot() const { return _slot; }
    void SelectSlot(int slot);
    /// Quarter turns of the next block.
    int Rot() const { return _rot; }

    /// What the middle of the screen points at.
    struct Target
    {
        Int3 PlaceCell{0, 0, 0};    ///< Where a new block would go; may lie outside the plot.
        Int3 Support{0, 0, 0};      ///< The cell that it would lean on; may lie outside the plot too.
        int AimBlock = 0;           ///< The one pointed at; 0 for none, and for guesses.
        bool PlaceAllowed = false;
    };
    const std::optional<Target>& Aimed() const { return _aim; }
    /// For a photo: this frame goes without the ghost.
    void HideGhost();

    void Destroyed() override;

private:
    void Begin(Platform::App& app) override;
    void Play(Platform::App& app) override;

    enum class PlaceCheck
    {
        Ok,
        NotNow,
        OutOfBounds,
        Spawn,
        Occupied,
        Limit,
        TooFar
    };
    /// A request without an answer so far.
    struct Sent
    {
        int Key;      ///< The guess that was made with it, or −1.
        double At;
    };

    void AimCamera() const;
    void ChooseKind();
    void UseHands();
    std::optional<Target> TargetOf(const Ray& ray, float distance) const;
    PlaceCheck Placeable(const CreativeRunner& runner, const Int3& cell) const;
    void PlaceHere();
    /// A held button draws: a block into each free cell that the view comes across.
    void GoOnPlacing();
    /// Where a held button would place: what is aimed at, or under players who look down and jump.
    std::optional<Int3> HeldCell() const;
    void RemoveHere();
    void TurnHere();
    void PlaceAtTap(const CreativeRunner& runner, const Vec2& tap);
    void Place(const Int3& cell, bool predict);

    // Guesses
    int Predict(const Int3& cell);
    void Track(int key = -1);
    void OnResult(BuildResult result);
    void SettleGuesses();
    void ForgetGuesses();

    void Hint(std::string_view key, bool danger);

    Ref<CreativeAgent> _agent;
    Platform::App* _app = nullptr;
    Ref<Platform::ThirdPersonCamera> _camera;
    Ref<CreativeWorld> _world;
    Subscription _answers;
    std::unique_ptr<BuildGhost> _ghost;
    bool _withoutGhost = false;

    int _slot = 0;
    int _rot = 0;
    std::optional<Target> _aim;
    std::vector<Int3> _drawn;     ///< Cells filled since the button went down.
    Pace _draws{0.2};             ///< The server takes 6 requests a second.
    double _inWayAt = 0.0;        ///< When last somebody stood where the held button would place.

    Platform::Logic::Predictions<int> _guesses;    ///< Their ids in the world, by cell.
    std::deque<Sent> _sent;              ///< Oldest first: answers come in that order.
    Pace _hint{1.5};
};

}
