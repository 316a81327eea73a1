#pragma once

// The commands of the game server: the number that a request carries and its reply names. The spelling is the
// protocol's own. Each feature has its numbers in net/cmd/, so that a new one makes few sources compile anew.
namespace Cmd {

enum Number : int;

}  // namespace Cmd
