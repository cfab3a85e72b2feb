#pragma once

#include <string>
#include <string_view>

namespace Zuvo::Platform
{
class Loc;
}

/// The way out of a game or a space.
namespace Zuvo::Platform::Leaving
{

/// Leads back into the private room the player is in; empty elsewhere. Whoever asks before leaving tells it.
inline std::string RoomCode;
/// In a line; none without a code.
std::string RoomLine(const Loc& loc);

void Now();
/// For games that go on, or are lost, without the player: one tap beside the chat's button must not end them.
void Ask(std::string_view body = "session.leave_body");

}
