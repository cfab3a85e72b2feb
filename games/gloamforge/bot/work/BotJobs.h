#pragma once

#include "games/gloamforge/bot/work/BotTask.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// Decides what the bot does, and does a frame of it. A job goes on until it ends, takes too long, or something more urgent comes up.
class BotJobs
{
public:
    explicit BotJobs(BotMind& bot) : _bot(bot) {}

    void Choose(const Moment& m);
    void Work(const Moment& m);
    void ChooseNow() { _nextChoose = 0.0; }
    /// Crystals that this bot is still to bring to the beacon.
    int Missing() const { return _missing; }

private:
    struct Choice
    {
        Job What = Job::None;
        std::optional<Cell> Target{};
        uint16_t Prey = 0;

        explicit operator bool() const { return What != Job::None; }
    };
    static Choice On(Job job, const std::optional<Cell>& target) { return target ? Choice{job, target} : Choice{}; }
    static Choice After(Job job, const std::optional<uint16_t>& prey) { return prey ? Choice{job, {}, *prey} : Choice{}; }

    // Choosing
    bool GoesHome(const Moment& m) const;
    bool HasEnded(const Moment& m);
    bool TookTooLong(const Moment& m);
    bool Reconsider(const Moment& m);
    bool MoveToAwakeCrystal(const Moment& m);
    bool LetsBe(const Moment& m, const Choice& choice);
    void Begin(const Moment& m, const Choice& choice);

    Choice Urgent(const Moment& m);
    Choice FeedFurnace(const Moment& m);
    Choice Best(const Moment& m);
    Choice Gather(const Moment& m);
    Choice FetchCrystal(const Moment& m);

    // Working
    void Deliver(const Moment& m);
    void GoToStation(const Moment& m);
    void Rest(const Moment& m);
    void WorkAt(const Moment& m, const Cell& target);
    bool NearBeacon(const Vec3& feet, float reach) const;

    BotMind& _bot;
    int _missing = 1;
    double _nextChoose = 0.0, _nextRethink = 0.0, _nextDeposit = 0.0, _nextWorkTorch = 0.0;
};

}
