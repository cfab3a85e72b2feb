#pragma once

#include "engine/graphics/Light.h"
#include "games/gloamforge/views/CraftSounds.h"
#include "games/gloamforge/views/IslandView.h"

namespace Zuvo::Games::Gloamforge
{

/// Hearts that beat at night. In the deep the nearest throbs and creaks. On the far isles all are bound to the Elder: they beat faster
/// the nearer it is to a player, and shine with each beat.
class Hearts final : public IslandDetail
{
public:
    explicit Hearts(IslandView& view);

    void Happens(const StageEventNet& event) override;
    void Update() override;

    /// None until one was heard.
    const AudioSource* BeatLoop() const { return _beat.Source(); }
    /// 0..1 within a beat of the far isles.
    float Phase() const { return _phase; }

    /// How strong a beat is at that share of its time: one stroke and a softer one behind it.
    static float Pulse(float phase);
    /// Beats a minute with the Elder this many metres from a player.
    static float TempoAt(float distance);

private:
    void Throb(const std::optional<Logic::Cell>& heart);
    void BeatForElder(bool awake);
    float Tempo() const;
    std::optional<Logic::Cell> Dug() const;
    void ShowHalos(bool shown);

    const bool _isles;
    Light& _light;
    NearLoop _beat;
    float _tempo = TempoAt(1e9f), _phase = 0.0f;
    std::optional<Logic::Cell> _beating;
    bool _isDug = false;
    ParticleSystem* _halos = nullptr;
    std::vector<Logic::Cell> _haloed;
    Every _creak, _listen;
};

}
