#pragma once

#include <cstdint>

/// Describes the state of an instance, from its creation to its end.
enum class DtmState : std::int32_t
{
    Up,
    NewCreated,
    NewEnabled,
    ExistingCreated,
    Running,
    Configured,
    GoingOffline,
    Online,
    GoingOnline,
    Destroyed,
    CommunicationSet,
    Zombie,
};

/// Returns whether the instance has a channel to its device, connected or not.
constexpr bool IsCommunicationSetState(DtmState state)
{
    return state == DtmState::GoingOffline || state == DtmState::Online || state == DtmState::GoingOnline ||
           state == DtmState::CommunicationSet;
}
