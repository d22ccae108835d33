#pragma once

#include <cstdint>

/// Where an instance stands in its life.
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

/// Whether the instance has a channel to its device, connected or not.
constexpr bool IsCommunicationSetState(DtmState state)
{
    return state == DtmState::GoingOffline || state == DtmState::Online || state == DtmState::GoingOnline ||
           state == DtmState::CommunicationSet;
}
