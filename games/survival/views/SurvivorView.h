#pragma once

#include <array>

#include "engine/graphics/Light.h"
#include "engine/graphics/Renderer.h"
#include "games/survival/session/SurvivorAgent.h"
#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Games::Survival
{

/// What tells a survivor from any other player: lantern, wood and weapon on the back, rod in hand. On the player's object.
class SurvivorView final : public Component
{
public:
    static constexpr int PackMax = 6;    ///< Logs that are seen of a load.

    void PlayFish(bool caught);
    void PlayStrike();

    void Started() override;
    /// Once the figure is posed.
    void LateUpdate() override;
    void Destroyed() override;

private:
    void Listen();
    void ShowLantern(bool lit);
    void ShowPack();
    void ShowWeapon();
    void ShowWork();
    void Flinch();
    void ShowFishing();
    void MakeRod();
    const PondSpec* Pond();

    Ref<SurvivorAgent> _agent;
    Ref<Platform::NetPlayer> _player;
    std::vector<Subscription> _listening;
    Ref<Light> _light;
    Ref<Object> _lantern;
    Ref<Object> _pack, _weapon;
    int _shownLogs = 0;
    ItemId _shownWeapon = ItemId::None;
    float _flinch = 0;               ///< 1 when struck, then falling to 0.
    double _nextBlow = 0;            ///< When work's next blow falls, on the world's clock.

    // Fishing. These hang on no body
    std::vector<PondSpec> _ponds;
    Ref<Object> _rod;                ///< But this one does.
    Ref<Object> _gear;               ///< Holds all others.
    Ref<Object> _float, _hole, _splash;
    Ref<LineRenderer> _line;
    float _splashLeft = 0;           ///< Seconds.
};

}
