#pragma once

#include "games/scp/session/SiteNet.h"
#include "games/scp/site/looks/SiteShell.h"
#include "games/scp/views/SiteAir.h"

namespace Zuvo::Games::Scp
{

/// A site as it is seen: built once from its map, then told what has changed. It knows no session, so that still pictures can be
/// taken of it too; `SiteFollower` tells it of the one that is played. Metres of its object, as in the map.
class SiteView final : public Component
{
public:
    SiteView();
    ~SiteView() override;

    /// Once; later calls do nothing. The map must outlive it, and may change as a match changes it. `spread`: what is far from
    /// the start comes within the next seconds.
    void Build(const SiteMap& map, bool spread);
    bool Built() const { return _parts != nullptr; }
    /// None before it is built.
    const SiteMap* Map() const;
    SiteShell& Shell() const;
    /// Everything stands.
    bool CellsBuilt() const;

    /// Lights and fog are those around this point, instead of the camera's. For pictures from afar.
    std::optional<Vec3> LightFocus;
    /// Its lamps are out, whatever the clock says: an anomaly's doing.
    int DarkCell = -1;
    SiteEyes Eyes;

    // How things stand. Times are the match's seconds
    void SetDoor(int id, DoorState state);
    /// No door is on its way any more.
    void SnapDoors();
    void SetClock(const SiteClockReading& reading, bool victory);
    void SetGate(int delivered, int needed, bool open);
    void SetItems(std::span<const ItemNet> items);
    void SetFires(std::span<const uint16_t> tiles);
    void SetAcid(std::span<const AcidNet> acid, float elapsed);
    void SetCameras(std::span<const CameraNet> cameras, float elapsed);
    void SetTeslas(std::span<const TeslaNet> teslas, float elapsed);
    void SetLeds(std::span<const uint16_t> landings);
    /// By cell, 0..255.
    void SetFog(std::span<const uint8_t> fog, std::span<const FlareNet> flares, float elapsed);
    void BreakMirror(int id);
    /// Shows the glass of cells that are marked with it by now.
    void SetGlass();
    void AddChalk(int tile, uint8_t direction);
    void RingBell();

    // For pictures
    Object& MakeItem(ItemKind kind, const Vec3& at);
    Object& MakeFlare(const Vec3& at);
    void ShowFog(float level);
    /// Cells that are switched off come back for a picture taken there.
    void ShowAround(const Vec3& at, float radius);
    void EndShowAround();

    /// The player wants less flashing.
    static bool Calm();

    void LateUpdate() override;
    int LateOrder() const override { return 20; }
    void Destroyed() override;

private:
    struct Parts;

    std::unique_ptr<Parts> _parts;
    std::optional<SiteClockReading> _clock;
    bool _victory = false;
    double _nextPick = 0.0;
};

}
