#pragma once

#include <array>
#include <limits>
#include <string>
#include <vector>

#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// How long a new player needs to open each gate of the valley: plays one farm alone through a real room, sensibly but without
/// skill, in a second or two. Run it after any change of prices, speeds, incomes or guardians.
class ProgressSim
{
public:
    struct Settings
    {
        uint64_t Seed = 1;
        int Plot = 0;
        double MaxSeconds = 40 * 3600.0;
        bool Log = false;
        bool TiersByGate = false;    ///< hold the last upgrades back until the hill is next
        bool Graveyard = false;      ///< farm only the dimension's first biome
    };

    struct Report
    {
        static constexpr double Never = std::numeric_limits<double>::quiet_NaN();

        std::array<double, ValleyLayout::BiomeCount> GateSeconds;    ///< when each biome opened
        double Seconds = 0.0;
        int Runs = 0;    ///< to nests
        int Caught = 0;
        int Hatched = 0;
        int Sold = 0;
        int Bought = 0;
        int Traps = 0;
        double TrainedSeconds = 0.0;
        int Crystals = 0;
        int FrogFeeds = 0;
        int ChestsOpened = 0;
        int GraveyardEggs = 0;
        int Candy = 0;
        int PortalTrips = 0;
        double SakuraAt = Never;
        FarmState Farm;
        std::vector<std::string> Log;

        /// One line.
        std::string ToString() const;
    };

    static Report Run(const Settings& settings) { return ProgressSim(settings).Play(); }

    explicit ProgressSim(const Settings& settings);
    Report Play();

private:
    enum class Mode { Idle, ToNest, AtNest, ToGate, ToHome, Train, Wait, ToCrystal, ToFrog };

    void ReadEvents();
    void NoteGates();
    template <typename... Args>
    void Note(const char* text, const Args&... args);

    // What to do next
    void Decide();
    bool RunToNest();
    int BestNest() const;
    double WorthOf(const NestState& nest) const;
    bool Outruns(const NestState& nest) const;
    bool RunToCrystal();
    void StartTraining();
    void Tend();
    void BuyCheapest();
    bool IsUseful(BuyItem item) const;

    // Doing it
    void Act(float dt);
    void GrabWhenSafe();
    void DropTrapIfChased();
    bool Go(const Vec3& to, float dt, float arrive);
    bool MoveTo(const Vec3& to, float dt, float arrive);
    Vec3 Clamp(const Vec3& p) const;

    FarmState& Farm() const { return _me.Farm; }
    bool AtHome() const { return ValleyLayout::PlotAt(_me.Position) == _me.Plot; }
    bool HasFreeSlot() const { return _room.Incubators.FreeSlot(_me) >= 0; }
    bool Chased() const;
    float RunningSpeed() const;
    float Metres(const Vec3& from, const Vec3& to) const;
    double SecondsToReady() const;
    double SecondsToNextGate() const;
    bool LateTrain() const;
    bool Rushing() const;
    int Top(int early, int late) const;

    const Settings _settings;
    EggSim _room;
    SimPlayer& _me;
    const PlotSpec& _home;
    const Vec3 _gateFront;
    Report _report;
    double _t = 0.0;
    Mode _mode = Mode::Idle;
    double _until = 0.0;      ///< of a wait
    double _trainFrom = 0.0;
    int _nest = -1;
    const Crystal* _crystal = nullptr;
    std::vector<double> _avoidUntil;    ///< nests that were never safe
};

}
