#pragma once

namespace Zuvo::LinkClock
{

/// Seconds that links live by, and ENet too: the machine's own, so that a clock which is set ahead ends no connection. While a test
/// holds the clock they pass with it, though never more than a moment at once.
double Now();
/// The machine's own in any case.
double Steady();

/// Takes and passes on what is due on all artificial networks, whose own threads rest while a test holds the clock.
void StepBadNetworks();

}
