#pragma once

#include "frame/Instance.h"

#include <filesystem>

class FastClock;
class HartChannel;
struct DeviceFaults;

/// Opens each user interface of the connected instance, walks through its pages, and saves a picture of every one as a
/// PNG file: "Online parameters/02 Process values.png". Returns how many there are.
///
/// For the comparison, the second test runs with a sticking valve.
int SavePictures(const Instance& instance, const HartChannel& channel, FastClock& clock, DeviceFaults& faults,
                 const std::filesystem::path& folder);
