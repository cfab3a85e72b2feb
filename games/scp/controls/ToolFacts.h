#pragma once

#include "games/scp/controls/ScpLocalControls.h"
#include "platform/ui/GameFacts.h"

namespace Zuvo::Games::Scp
{

using Platform::IconId;

/// A tool as players know it: its button, its key, and what is said of both.
struct ToolFacts
{
    ScpTools Flag;                      ///< `None`: everybody has it.
    const char* Id;                     ///< Its button's.
    const char* Word;
    IconId Icon;
    std::string_view Key;               ///< As for `GuideControl::Pressed`.
    void (ScpLocalControls::*Use)();    ///< None: it works while its button is held.
    const char* KeyHelp = nullptr;      ///< What the keys do in a game with this tool. None: the game has a text of its own.
    int SiteSpec::*Stock = nullptr;     ///< How many of them everybody gets, if they run out.

    bool IsIn(const ScpGame& game) const { return Flag == ScpTools::None || game.Offers(Flag); }
    /// Some anomalies call it by a word of their own.
    std::string_view WordIn(const ScpGame& game) const
    {
        if (Flag == ScpTools::Smash && game.Kind == AnomalyKind::Breeder)
            return "scp3199.touch.crush";
        return Flag == ScpTools::Smash && game.Kind == AnomalyKind::Vase ? "scp019.touch.swat" : Word;
    }
};

/// In the order of their buttons.
inline constexpr ToolFacts AllTools[] = {
    {ScpTools::None, "light", "scp.touch.light", IconId::Flashlight, "F", &ScpLocalControls::ToggleFlashlight},
    {ScpTools::Blink, "blink", "scp.touch.blink", IconId::Blink, "B", &ScpLocalControls::Blink, "scp.help_keys_blink"},
    {ScpTools::NightVision, "nvg", "scp.touch.nvg", IconId::Goggles, "N", &ScpLocalControls::ToggleNightVision, "scp.help_keys_nvg"},
    {ScpTools::Extinguisher, "spray", "scp.touch.spray", IconId::Spray, Platform::GuideControls::HoldClick, nullptr, "scp.help_keys_spray"},
    {ScpTools::Specs, "nvg", "scp.touch.specs", IconId::Glasses, "N", &ScpLocalControls::ToggleNightVision, "scp.help_keys_specs"},
    {ScpTools::Scream, "scream", "scp.touch.scream", IconId::Scream, "Q", &ScpLocalControls::Scream, "scp.help_keys_scream"},
    {ScpTools::Acid, "acid", "scp.touch.acid", IconId::Acid, "E", &ScpLocalControls::PressAcid, "scp.help_keys_acid"},
    {ScpTools::Smash, "smash", "scp.touch.smash", IconId::Smash, "E", &ScpLocalControls::Smash, "scp.help_keys_smash"},
    {ScpTools::Hide, "hide", "scp.touch.hide", IconId::Hide, "E", &ScpLocalControls::ToggleHide, "scp.help_keys_hide"},
    {ScpTools::Case, "seal", "scp035.touch.seal", IconId::Seal, "E", &ScpLocalControls::Seal, "scp.help_keys_case"},
    {ScpTools::Leds, "led", "scp087.touch.led", IconId::Led, "L", &ScpLocalControls::PlaceLed, "scp.help_keys_led", &SiteSpec::Leds},
    {ScpTools::Phone, "phone", "scp1471.touch.phone_on", IconId::Phone, "P", &ScpLocalControls::TogglePhone},
    {ScpTools::Answer, "answer", "scp066.touch.answer", IconId::Answer, "E", &ScpLocalControls::Answer},
    {ScpTools::Chalk, "chalk", "scp432.touch.chalk", IconId::Chalk, "C", &ScpLocalControls::DrawChalk, nullptr, &SiteSpec::Chalk},
    {ScpTools::Flare, "flare", "scp244.touch.flare", IconId::Flare, "G", &ScpLocalControls::LightFlare, nullptr, &SiteSpec::Flares},
};
/// Those used on something in the site, which can be tapped instead.
inline constexpr ScpTools ToolsForThings = ScpTools::Acid | ScpTools::Smash | ScpTools::Hide | ScpTools::Case | ScpTools::Answer;

}
