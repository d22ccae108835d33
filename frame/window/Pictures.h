#pragma once

#include "frame/Instance.h"

#include <filesystem>

class FastClock;
class HartChannel;

/// Opens each user interface of the connected instance, walks through its pages, and saves a picture of every one as a
/// PNG file: "Online parameters/02 Process values.png". Returns how many there are.
int SavePictures(const Instance& instance, const HartChannel& channel, FastClock& clock,
                 const std::filesystem::path& folder);
